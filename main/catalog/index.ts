export { catalogHandlers } from './handlers.ts'
export { ProductRepository } from './products/product-repository.ts'
export type { ProductRow } from './products/product-row.ts'
export { createPhase3Services, type Phase3Services } from './services.ts'
export { balanceOf, changeBalance } from './stock/balance.ts'
export { type BatchCondition, fefoOrder, isPastExpiry } from './stock/batch.ts'
export { type BatchDates, checkBatchDates, parseBatchDay } from './stock/batch-dates.ts'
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
export { syncInventoryCostsTx } from './stock/cost-walk.ts'
export { recordInitialStockTx } from './stock/initial-stock.ts'
export { type MovementType, STOCK_OPS } from './stock/movement-types.ts'
export { reconcileBatchesOnce } from './stock/reconcile-batches.ts'
export type { NewMovement, RecordedMovement } from './stock/record-movement.ts'
export {
  inventoryMovements,
  productBatches,
  productCostStates,
  stockBalances,
} from './stock/tables.ts'
export { categories, products, units } from './tables.ts'
export { applyVatToAllProducts, syncProductVat } from './uniform-rate.ts'
