export { inventoryHandlers } from './handlers.ts'
export { lineDifference } from './line-figures.ts'
export { selectMovementPage } from './movement-summaries.ts'
export { correctOpenCounts } from './open-counts.ts'
export {
  issuePurchaseReturnLinesTx,
  type PurchaseReceiptLine,
  receivePurchaseLinesTx,
} from './purchase-lines.ts'
export { createInventoryServices, createInventoryServices as createPhase6Services } from './services.ts'
