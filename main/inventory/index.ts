export { inventoryHandlers } from './handlers.ts'
export {
  issuePurchaseReturnLinesTx,
  type PurchaseReceiptLine,
  type PurchaseReturnLine,
  receivePurchaseLinesTx,
} from './purchase-lines.ts'
export { createPhase6Services, type Phase6Services } from './services.ts'
export { purchaseInvoiceSequences } from './tables.ts'
