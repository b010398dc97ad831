export { catalogHandlers } from './handlers.ts'
export { createPlainProduct } from './products/plain-product.ts'
export {
  productContains,
  productIsNamed,
  productMentions,
  productsContaining,
} from './products/product-search.ts'
export { reasonForNoVat } from './products/vat-of-shop.ts'
export { usableUnitId } from './references/usable-unit.ts'
export { createCatalogServices, createCatalogServices as createPhase3Services } from './services.ts'
export { alignCostQuantities } from './stock/align-cost-quantities.ts'
export { balanceOf } from './stock/balance.ts'
export { isPastExpiry } from './stock/batch.ts'
export { type BatchDates, checkBatchDates } from './stock/batch-dates.ts'
export {
  batchShareTx,
  consumeAnyBatchesTx,
  consumeBatchesTx,
  consumeForSaleTx,
  createBatch,
  type Goods,
  restoreFromReturnTx,
} from './stock/batches.ts'
export { changeStock } from './stock/change-stock.ts'
export { LEDGER_CURSOR } from './stock/cost-baseline.ts'
export { syncInventoryCostsTx } from './stock/cost-walk.ts'
export { reconcileBatchesOnce } from './stock/reconcile-batches.ts'
export type { NewMovement, RecordedMovement } from './stock/record-movement.ts'
export { applyVatToAllProducts, syncProductVat } from './uniform-rate.ts'
