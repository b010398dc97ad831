import type { ProcurementReportQuery } from '#contract/purchase-documents.ts'
import type { TableExportInput } from '#contract/table-export.ts'
import type { Db } from '#main/runtime/index.ts'
import type { ProcurementLedger } from '../ledger.ts'
import { buildProcurementReport } from './procurement-report.ts'

export class ProcurementReportService {
  readonly #db: Db
  readonly #ledger: ProcurementLedger

  constructor(db: Db, ledger: ProcurementLedger) {
    this.#db = db
    this.#ledger = ledger
  }

  /** The shop trades on while the report is built, so it reads a snapshot: its sections must agree with each other. */
  async exportData(query: ProcurementReportQuery): Promise<Omit<TableExportInput, 'format'>> {
    await this.#ledger.postPending({ full: true })
    using snapshot = this.#db.openSnapshot()
    return await buildProcurementReport(snapshot, query, this.#ledger)
  }
}
