import { sql } from 'drizzle-orm'
import type { Db } from '#main/runtime/index.ts'

interface ValuedMove {
  readonly seq: number
  readonly productId: string
  readonly type: string
  readonly delta: number
  readonly cents: number
  readonly unitCost: number | null
  /** The sale or purchase that it belongs to, also where it is a return. */
  readonly original: string | null
}

interface Goods {
  readonly units: number
  readonly cents: number
}
const NONE: Goods = { units: 0, cents: 0 }
const isNear = (cents: number, expected: number) => Math.abs(cents - expected) <= 1

/**
 * The movements whose goods came back, or were found, at another cost than they should. `enteredPrices` holds the purchase
 * price that each movement has found on its product, if one was entered.
 */
export function costFaults(db: Db, enteredPrices: ReadonlyMap<number, number>): string[] {
  const stock = new Map<string, Goods>()
  const debts = new Map<string, number>()
  const shownCosts: ShownCost[] = []
  const ofDocument = new Map<string, Documents>()
  const faults: string[] = []
  for (const move of valuedMoves(db)) {
    const { productId, delta, cents, original } = move
    const shelf = stock.get(productId) ?? NONE
    const key = `${original} ${productId}`
    const document = ofDocument.get(key) ?? { unitsBefore: shelf.units, moved: NONE, returned: NONE }
    const isSound = move.type === 'purchase_return' ? isSentBackWell : isFoundWell
    const known = shownCosts.filter(
      shown => shown.productId === productId && !isUndone(ofDocument.get(shown.receipt)),
    )
    const costs = {
      last: known.at(-1)?.cents,
      entered: known.some(({ receipt }) => receipt) ? undefined : enteredPrices.get(move.seq),
    }
    if (!isSound(move, shelf, document, costs)) faults.push(JSON.stringify({ move, shelf, document, costs }))

    stock.set(productId, plus(shelf, move))
    const debt = debts.get(productId) ?? 0
    debts.set(productId, debtAfter(move, shelf, debt))
    if (delta < 0 || move.unitCost !== null)
      shownCosts.push({
        productId,
        cents: delta < 0 ? costOfLeaving(move, shelf, debt) : (move.unitCost ?? 0),
        receipt: /purchase|^receive/.test(move.type) ? key : '',
      })
    const part = move.type.endsWith('_return') ? 'returned' : 'moved'
    ofDocument.set(key, { ...document, [part]: plus(document[part], { delta, cents }) })
  }
  return faults
}

interface Documents extends Readonly<Record<'moved' | 'returned', Goods>> {
  readonly unitsBefore: number
}

/** What a unit cost when it came or left. */
interface ShownCost {
  readonly productId: string
  readonly cents: number
  /** The key of the receipt or purchase that came or went back; empty for all else. */
  readonly receipt: string
}

const isUndone = (receipt: Documents | undefined): boolean =>
  receipt !== undefined && receipt.moved.units + receipt.returned.units === 0

/** The most units that were missing since any were bought: their cost is what an oversold shelf is worth. */
function debtAfter({ delta, unitCost }: ValuedMove, shelf: Goods, debt: number): number {
  const missing = Math.max(0, -shelf.units - delta)
  const isNew = missing === 0 || shelf.cents === 0 || (delta > 0 && unitCost !== null)
  return isNew ? missing : Math.max(debt, missing)
}

/** Pieces that came back to oversold ones leave again for nothing, so there the others tell what one costs. */
const costOfLeaving = ({ delta, cents }: ValuedMove, shelf: Goods, debt: number): number =>
  debt > -shelf.units && shelf.cents < 0 ? Math.round(-shelf.cents / debt) : cents / delta

/** The last of a purchase takes along what is left of its cost; all else leaves at the average. */
function isSentBackWell({ delta, cents }: ValuedMove, shelf: Goods, { moved, returned }: Documents): boolean {
  const left = shelf.units + delta
  const average = (shelf.cents * left) / shelf.units
  const isAverage = isNear(shelf.cents + cents, average)
  const rest = shelf.cents - moved.cents - returned.cents
  if (moved.units + returned.units + delta !== 0 || left === 0 || rest <= 0) return isAverage
  const isExact = shelf.cents + cents === rest
  // a dearer rest may be too dear
  return isExact || (rest > average && isAverage)
}

/**
 * On an empty shelf, goods are worth what they were when they left it. Those that nobody brought back are worth the entered
 * purchase price instead, as long as the shop has received none.
 */
function isFoundWell(
  move: ValuedMove,
  shelf: Goods,
  { unitsBefore, moved, returned }: Documents,
  { last, entered }: { readonly last?: number; readonly entered?: number },
): boolean {
  const { type, delta, cents } = move
  const units = shelf.units + delta
  if (delta < 0 || move.unitCost !== null || shelf.units > 0) return true
  if (type !== 'sale_return' && entered && units > 0) return shelf.cents + cents === entered * units
  if (shelf.units < 0) return true
  if (type !== 'sale_return' || unitsBefore <= 0) return !last || isNear(cents, last * delta)
  const costOf = (units: number) => Math.round((moved.cents / moved.units) * units)
  return isNear(cents, costOf(returned.units + delta) - costOf(returned.units))
}

const plus = ({ units, cents }: Goods, move: Pick<ValuedMove, 'delta' | 'cents'>): Goods => ({
  units: units + move.delta,
  cents: cents + move.cents,
})

const valuedMoves = (db: Db): ValuedMove[] =>
  db.all(sql`
    SELECT "move"."seq", "productId", "type", "quantityDelta" AS "delta", "valueCents" AS "cents",
      "unitCostCents" AS "unitCost",
      coalesce("originalSaleId", "originalPurchaseId", "referenceId") AS "original"
    FROM "InventoryMovement" AS "move"
    LEFT JOIN "Sale" ON "Sale"."id" = "referenceId" LEFT JOIN "Purchase" ON "Purchase"."id" = "referenceId"
    ORDER BY "move"."seq"`)
