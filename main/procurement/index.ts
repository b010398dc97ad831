export { procurementHandlers } from './handlers.ts'
export type { LedgerEntry, LedgerSourceType, ProcurementLedger } from './ledger.ts'
export {
  createProcurementServices,
  createProcurementServices as createPhase7Services,
  type ProcurementOptions,
} from './services.ts'
export { selectPaidCents } from './suppliers/settlement.ts'
export { selectSupplierFigures } from './suppliers/supplier-report.ts'
