/*
 * Writes one imported row within the caller's transaction, either as a new product or over a
 * stored one. Both paths write the product first, then its balance and the stock record, and queue
 * the product event last.
 */
import { isDeepStrictEqual } from 'node:util'
import type { Tx } from '#main/runtime/index.ts'
import { enqueueProductEvent } from '../products/product-payload.ts'
import { insertProduct, type ProductFields, updateProduct } from '../products/write-product.ts'
import { balanceOf, changeBalance } from '../stock/balance.ts'
import { trimBatchesTx } from '../stock/batches.ts'
import { recordInitialStockTx } from '../stock/initial-stock.ts'
import { primaryFirst } from './imported-barcodes.ts'
import type { StoredProduct } from './stored-product.ts'

/** Tells the open stocktakes that a balance was corrected. Inventory hands it in. */
export type CorrectOpenCounts = (tx: Tx, productId: string, quantityDelta: number) => void

interface ImportedProduct {
  readonly fields: ProductFields
  /** The primary one first. */
  readonly barcodes: readonly string[]
  /** Undefined leaves an existing product's stock as it is. */
  readonly quantity: number | undefined
  readonly actorUserId: string | null
}

export function createImported(
  tx: Tx,
  { fields, barcodes, quantity = 0, actorUserId }: ImportedProduct,
): void {
  const productId = insertProduct(tx, fields, primaryFirst(barcodes))
  changeBalance(tx, productId, quantity)
  // An import without a quantity starts at 0, and this is still called, with 0 before and after.
  recordInitialStockTx(tx, {
    productId,
    before: 0,
    after: quantity,
    unitCostCents: fields.purchasePriceCents,
    actorUserId,
  })
  enqueueProductEvent(tx, productId, 'created')
}

/** Writes what differs from the stored product: most rows of an edited export are as they were. */
export function updateImported(
  tx: Tx,
  stored: StoredProduct,
  { fields, barcodes, quantity, actorUserId }: ImportedProduct,
  correctOpenCounts: CorrectOpenCounts,
): void {
  const { id: productId } = stored
  // Order counts: stored A, B against given B, A is a difference, because the first code is the
  // primary one.
  const hasNewBarcodes = !isDeepStrictEqual(barcodes, stored.barcodes)
  const before = balanceOf(tx, productId)
  // Only undefined keeps the balance; a quantity of 0 empties the stock. With 12 in stock and 9
  // given, the difference below is -3.
  const after = quantity ?? before
  // An unchanged row ends here, before any write, so it queues no event either.
  if (after === before && !hasNewBarcodes && isDeepStrictEqual(fields, stored.fields)) return

  updateProduct(tx, productId, fields, hasNewBarcodes ? primaryFirst(barcodes) : undefined)
  correctOpenCounts(tx, productId, after - before)
  const balance = changeBalance(tx, productId, after - before)
  // Batches are trimmed to the balance just returned, so this has to follow changeBalance.
  if (after < before) trimBatchesTx(tx, productId, balance)
  recordInitialStockTx(tx, {
    productId,
    before,
    after,
    unitCostCents: fields.purchasePriceCents,
    actorUserId,
    opening: false,
  })
  enqueueProductEvent(tx, productId, 'updated')
}
