export { accountingHandlers } from './handlers.ts'
export { type AccountingOptions, type AccountingServices, createAccountingServices } from './services.ts'
