import { and, desc, eq, gte, isNull, or, sql } from 'drizzle-orm'
import { refusal } from '#contract/domain-error.ts'
import { stockMessages } from '#contract/messages/stock-messages.ts'
import { insertRow, isoNow, prepared, type Slot, type Tx } from '#main/runtime/index.ts'
import { balanceOf } from './balance.ts'
import { fefoOrder, isPastExpiry } from './batch.ts'
import { productBatches } from './tables.ts'

type StockedBatch = Pick<
  typeof productBatches.$inferSelect,
  'seq' | 'quantityOnHand' | 'condition' | 'expiresAt' | 'receivedAt'
>

/** The fields by which `consumeBatchesTx` filters batches. */
export type Goods = Pick<StockedBatch, 'condition' | 'expiresAt'>

interface NewBatch {
  /** Set when the movement refers to the batch. */
  readonly id?: string
  readonly productId: string
  readonly quantityOnHand: number
  readonly unitCostCents?: number
  readonly expiresAt?: string | null
  readonly producedAt?: string | null
  readonly batchNumber?: string | null
}

/** Units in no batch (opening stock, imports) count as good and undated. */
const LOOSE_UNITS: Goods = { condition: 'good', expiresAt: null }

const selectInStock = prepared((db, productId: Slot<string>) => {
  const { seq, quantityOnHand, condition, expiresAt, receivedAt } = productBatches
  return (
    db
      .select({ seq, quantityOnHand, condition, expiresAt, receivedAt })
      .from(productBatches)
      // a literal, because the partial index is chosen when the statement is prepared
      .where(and(eq(productBatches.productId, productId), sql`${quantityOnHand} > 0`))
      .orderBy(seq)
  )
})

const selectNewestFresh = prepared((db, productId: Slot<string>, now: Slot<string>) => {
  const { seq, condition, expiresAt, receivedAt } = productBatches
  const isFresh = and(eq(condition, 'good'), or(isNull(expiresAt), gte(expiresAt, now)))
  return db
    .select({ seq })
    .from(productBatches)
    .where(and(eq(productBatches.productId, productId), isFresh))
    .orderBy(desc(receivedAt), desc(seq))
})

const addToBatch = prepared((tx: Tx, seq: Slot<number>, delta: Slot<number>) =>
  tx
    .update(productBatches)
    .set({ quantityOnHand: sql`${productBatches.quantityOnHand} + ${delta}` })
    .where(eq(productBatches.seq, seq)),
)

/** Creates a batch in condition "good". */
export function createBatch(tx: Tx, batch: NewBatch): void {
  insertRow(tx, productBatches, batch)
}

/** How many of the received units go into their batch: those that cover negative stock don't. */
export const batchShareTx = (tx: Tx, productId: string, received: number): number =>
  Math.max(0, Math.min(received, balanceOf(tx, productId)))

/**
 * Takes units from the batches that pass the filter, first expired first. Call it after lowering the balance.
 * Refuses when too few units pass the filter.
 */
export function consumeBatchesTx(
  tx: Tx,
  productId: string,
  quantity: number,
  filter: (goods: Goods) => boolean,
): void {
  const batches = batchesInStock(tx, productId)
  const missing = takeFrom(tx, fefoOrder(batches.filter(filter)), quantity)
  if (missing === 0) return
  const loose = filter(LOOSE_UNITS) ? looseUnits(tx, productId, quantity, batches) : 0
  if (missing > loose) throw refusal(stockMessages.batchStockShort)
}

/** Takes units from batches of any condition. What the batches can't cover was loose stock. */
export function consumeAnyBatchesTx(tx: Tx, productId: string, quantity: number): void {
  takeFrom(tx, fefoOrder(batchesInStock(tx, productId)), quantity)
}

/**
 * Takes sold units from the batches: unexpired ones first, then expired ones, never damaged ones. Call it after
 * lowering the balance. A sale is never refused: a shortfall shows only as a negative balance.
 */
export function consumeForSaleTx(tx: Tx, productId: string, quantity: number, now = isoNow()): void {
  if (quantity <= 0) return
  const batches = batchesInStock(tx, productId)
  const isFresh = (batch: StockedBatch) => batch.condition === 'good' && !isPastExpiry(batch, now)
  const missing = takeFrom(tx, fefoOrder(batches.filter(isFresh)), quantity)
  if (missing === 0) return
  const stale = batches.filter(batch => batch.condition !== 'damaged' && !isFresh(batch))
  takeFrom(tx, fefoOrder(stale), missing - looseUnits(tx, productId, quantity, batches))
}

/**
 * Trims the batches to the balance, which they exceed when added units covered negative stock. Damaged batches stay
 * until they are written off.
 */
export function trimBatchesTx(tx: Tx, productId: string, balance: number): void {
  const batches = batchesInStock(tx, productId)
  const excess = unitsIn(batches) - Math.max(0, balance)
  takeFrom(tx, fefoOrder(batches.filter(({ condition }) => condition !== 'damaged')), excess)
}

/** Puts returned units into the newest good, unexpired batch, or a new one. Call it after raising the balance. */
export function restoreFromReturnTx(tx: Tx, productId: string, quantity: number, now = isoNow()): void {
  if (quantity <= 0) return
  const batch = selectNewestFresh.get(tx, productId, now)
  if (batch) addToBatch.run(tx, batch.seq, quantity)
  else createBatch(tx, { productId, quantityOnHand: quantity })
}

export const batchesInStock = (tx: Tx, productId: string): StockedBatch[] => selectInStock.all(tx, productId)

/** Takes up to `quantity` from the batches, in the order given; returns how many units are still missing. */
export function takeFrom(tx: Tx, batches: readonly StockedBatch[], quantity: number): number {
  let missing = quantity
  for (const { seq, quantityOnHand } of batches) {
    if (missing <= 0) break
    const taken = Math.min(quantityOnHand, missing)
    addToBatch.run(tx, seq, -taken)
    missing -= taken
  }
  return missing
}

/** The units that were in no batch before the balance was lowered. */
const looseUnits = (tx: Tx, productId: string, lowered: number, batches: readonly StockedBatch[]): number =>
  Math.max(0, balanceOf(tx, productId) + lowered - unitsIn(batches))

const unitsIn = (batches: readonly StockedBatch[]): number =>
  batches.reduce((sum, batch) => sum + batch.quantityOnHand, 0)
