/*
 * Builds the procurement services over one database and one ledger, and hands them out as a single
 * object whose type is derived from this function.
 */
import type { PrintRunner } from '#main/documents/index.ts'
import type { Db } from '#main/runtime/index.ts'
import { PurchasePrintingService } from './document/purchase-printing-service.ts'
import type { ProcurementLedger } from './ledger.ts'
import { PurchaseService } from './purchases/purchase-service.ts'
import { ProcurementReportService } from './report/report-service.ts'
import { SupplierService } from './suppliers/supplier-service.ts'

export interface ProcurementOptions {
  readonly ledger: ProcurementLedger
}

export type ProcurementServices = ReturnType<typeof createProcurementServices>

export function createProcurementServices(db: Db, runner: PrintRunner, { ledger }: ProcurementOptions) {
  // It is kept in a constant because printing works on the same instance that callers receive as
  // purchase.
  const purchase = new PurchaseService(db, ledger)
  return {
    supplier: new SupplierService(db, ledger),
    purchase,
    printing: new PurchasePrintingService(db, purchase, runner),
    report: new ProcurementReportService(db, ledger),
  }
}
