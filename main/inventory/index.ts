export { inventoryHandlers } from './handlers.ts'
export { selectMovementPage } from './movement-summaries.ts'
export { correctOpenCounts } from './open-counts.ts'
export {
  issuePurchaseReturnLinesTx,
  type PurchaseReceiptLine,
  receivePurchaseLinesTx,
} from './purchase-lines.ts'
export { createPhase6Services } from './services.ts'
