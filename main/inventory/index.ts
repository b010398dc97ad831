export { inventoryHandlers } from './handlers.ts'
export { createPhase6Services, type Phase6Services } from './services.ts'
export { purchaseInvoiceSequences } from './tables.ts'
