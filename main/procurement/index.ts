export { procurementHandlers } from './handlers.ts'
export type { LedgerEntry, LedgerSourceType, ProcurementLedger } from './ledger.ts'
export { createProcurementServices, type ProcurementOptions } from './services.ts'
export { selectSupplierFigures } from './suppliers/supplier-report.ts'
