import { isDeepStrictEqual } from 'node:util'
import { refusal } from '#contract/domain-error.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import { MAX_STOCK_LEVEL } from '#contract/products.ts'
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
  readonly quantity: number
  readonly actorUserId: string | null
}

export function createImported(tx: Tx, { fields, barcodes, quantity, actorUserId }: ImportedProduct): void {
  const { minStock, maxStock, purchasePriceCents } = fields
  // the product form applies these rules to new products only
  if (maxStock !== null && maxStock < minStock) throw refusal(importMessages.maxBelowMinStock)
  if (quantity > MAX_STOCK_LEVEL) throw refusal(importMessages.initialStock)

  const productId = insertProduct(tx, fields, primaryFirst(barcodes))
  changeBalance(tx, productId, quantity)
  recordInitialStockTx(tx, {
    productId,
    before: 0,
    after: quantity,
    unitCostCents: purchasePriceCents,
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
  const hasNewBarcodes = !isDeepStrictEqual(barcodes, stored.barcodes)
  const before = balanceOf(tx, productId)
  const after = quantity || before // 0 leaves the stock as it is
  if (after === before && !hasNewBarcodes && isDeepStrictEqual(fields, stored.fields)) return

  updateProduct(tx, productId, fields, hasNewBarcodes ? primaryFirst(barcodes) : undefined)
  correctOpenCounts(tx, productId, after - before)
  changeBalance(tx, productId, after - before)
  if (after < before) trimBatchesTx(tx, productId)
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
