import type { ProcurementLedger } from './ledger.ts'

/** Books that do nothing but what the test scripts. */
export const scriptedLedger = (script: Partial<ProcurementLedger> = {}): ProcurementLedger => ({
  postProcurementTx: () => {},
  postSupplierPaymentTx: () => {},
  postPending: async () => {},
  entriesOf: () => [],
  payablesAccount: () => null,
  ...script,
})
