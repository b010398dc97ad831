import { sql } from 'drizzle-orm'
import { roundRatio } from '#common/round-ratio.ts'
import { SettingsRepository, type Tx } from '#main/runtime/index.ts'
import { firstCursor } from './cost-baseline.ts'
import { writeCostState } from './cost-state.ts'
import type { MovementType } from './movement-types.ts'
import { applyMovement, applyPurchase, type CostState, type ValuedState } from './moving-average.ts'

/** Says up to which movement everything is valued. */
const CURSOR = 'inventory.costCursor'

interface Unvalued {
  readonly seq: number
  readonly productId: string
  readonly type: MovementType
  readonly delta: number
  readonly unitCostCents: number | null
  readonly purchaseLineId: string | null
  readonly referenceId: string | null
  readonly quantity: number | null
  readonly valueCents: number | null
  readonly returnedUnits: number | null
  readonly purchasePriceCents: number
}

/** Gives every movement since the last walk its value, in the transaction that wrote the newest of them. */
export function syncInventoryCostsTx(tx: Tx, newMovementId?: string): void {
  const settings = new SettingsRepository(tx)
  const stored = settings.get(CURSOR)
  const start = stored === undefined ? firstCursor(tx, settings, newMovementId) : Number(stored)
  let cursor = start
  for (let next = movementAfter(tx, cursor); next; next = movementAfter(tx, cursor)) {
    valueMovement(tx, next)
    cursor = next.seq
  }
  if (stored === undefined || cursor !== start) settings.set(tx, CURSOR, String(cursor))
}

// CROSS JOIN keeps the order of the tables: SQLite would go through all products first once it has statistics
const movementAfter = (tx: Tx, cursor: number): Unvalued | undefined =>
  tx.get<Unvalued | undefined>(sql`
    SELECT "movement"."seq", "movement"."productId", "movement"."type", "movement"."quantityDelta" AS "delta",
      "movement"."unitCostCents", "movement"."purchaseLineId", "movement"."referenceId",
      "state"."quantity", "state"."valueCents", "state"."returnedUnits", "product"."purchasePriceCents"
    FROM "InventoryMovement" AS "movement"
    CROSS JOIN "Product" AS "product" ON "product"."id" = "movement"."productId"
    LEFT JOIN "ProductCostState" AS "state" ON "state"."productId" = "movement"."productId"
    WHERE "movement"."seq" > ${cursor} ORDER BY "movement"."seq" LIMIT 1`)

function valueMovement(tx: Tx, movement: Unvalued): void {
  const { seq, productId } = movement
  const state = {
    quantity: movement.quantity ?? 0,
    valueCents: movement.valueCents ?? 0,
    returnedUnits: movement.returnedUnits ?? 0,
  }
  const { movementValueCents, ...reached } = stateAfter(tx, state, movement)
  writeCostState(tx, productId, reached)
  tx.run(sql`UPDATE "InventoryMovement" SET "valueCents" = ${movementValueCents} WHERE "seq" = ${seq}`)
}

function stateAfter(tx: Tx, state: CostState, movement: Unvalued): ValuedState {
  const { delta, unitCostCents, purchasePriceCents } = movement
  const cost = delta > 0 ? purchaseCost(tx, movement) : null
  if (cost !== null) return applyPurchase(state, delta, cost)
  const isUnknown = state.quantity <= 0 && state.valueCents === 0
  return applyMovement(state, delta, unitCostCents ?? (isUnknown ? purchasePriceCents : null))
}

/** What a purchase line cost in all; where its line is missing, its price less its share of the discount. */
function purchaseCost(tx: Tx, movement: Unvalued): number | null {
  const { type, delta, unitCostCents, purchaseLineId, referenceId } = movement
  if (type !== 'purchase_receive') return null
  const line = tx.get<{ cost: number | null } | undefined>(
    sql`SELECT "inventoryCostCents" AS "cost" FROM "PurchaseLineItem" WHERE "id" = ${purchaseLineId}`,
  )
  if (line && line.cost !== null) return line.cost
  if (unitCostCents === null) return null
  const purchase = tx.get<{ subtotal: number; discount: number } | undefined>(sql`
    SELECT "subtotalCents" AS "subtotal", "discountCents" AS "discount" FROM "Purchase" WHERE "id" = ${referenceId}`)
  if (!purchase || purchase.subtotal <= 0) return null
  const { subtotal, discount } = purchase
  return roundRatio(roundRatio(unitCostCents, delta, 1), subtotal - discount, subtotal)
}
