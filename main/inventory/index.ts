export { inventoryHandlers } from './handlers.ts'
export { selectMovementPage } from './movement-summaries.ts'
export { correctOpenCounts } from './open-counts.ts'
export {
  issuePurchaseReturnLinesTx,
  type PurchaseReceiptLine,
  type PurchaseReturnLine,
  receivePurchaseLinesTx,
} from './purchase-lines.ts'
export { createPhase6Services, type Phase6Services } from './services.ts'
