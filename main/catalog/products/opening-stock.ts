/*
 * Sets up the stock of a product that has just been inserted, within the caller's transaction, so
 * that product and stock are stored together or not at all.
 */
import type { CreateProductInput } from '#contract/products.ts'
import type { Tx } from '#main/runtime/index.ts'
import { changeBalance } from '../stock/balance.ts'
import { checkBatchDates } from '../stock/batch-dates.ts'
import { createBatch } from '../stock/batches.ts'
import { recordInitialStockTx } from '../stock/initial-stock.ts'

type OpeningStock = Pick<CreateProductInput, 'initialStock' | 'expiryDate' | 'trackExpiry'> & {
  readonly unitCostCents: number
  readonly actorUserId: string
}

/** Writes a new product's balance, its opening movement and, if expiry is tracked, its first batch. */
export function openStock(tx: Tx, productId: string, stock: OpeningStock): void {
  const { initialStock = 0, unitCostCents, actorUserId } = stock
  // With 0 units there is nothing to put in a batch, so the dates are then checked as if expiry
  // weren't tracked.
  const isDated = stock.trackExpiry && initialStock > 0
  const dates = checkBatchDates({ expiresAt: stock.expiryDate }, { trackExpiry: isDated })

  changeBalance(tx, productId, initialStock)
  if (isDated)
    createBatch(tx, {
      productId,
      quantityOnHand: initialStock,
      unitCostCents,
      expiresAt: dates.expiresAt?.toISOString(),
    })
  // The product is new, hence 0 before; `after` is the same quantity that went into the balance
  // and the batch.
  recordInitialStockTx(tx, { productId, before: 0, after: initialStock, unitCostCents, actorUserId })
}
