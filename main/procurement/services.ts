import type { Db } from '#main/runtime/index.ts'
import type { ProcurementLedger } from './ledger.ts'
import { PurchaseService } from './purchases/purchase-service.ts'
import { SupplierService } from './suppliers/supplier-service.ts'

export interface ProcurementOptions {
  /** Absent: nothing is posted, and no document has an entry. */
  readonly ledger?: ProcurementLedger
}

export type Phase7Services = ReturnType<typeof createPhase7Services>

export function createPhase7Services(db: Db, { ledger }: ProcurementOptions) {
  return {
    supplier: new SupplierService(db, ledger),
    purchase: new PurchaseService(db, ledger),
  }
}
