export type { LedgerEntry, LedgerSourceType, ProcurementLedger } from './ledger.ts'
