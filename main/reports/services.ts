/*
 * Gathers what the report handlers share into one object, built from the database, the print
 * runner and the accounting services.
 */
import type { ExportFileInput } from '#contract/table-export.ts'
import type { AccountingServices } from '#main/accounting/index.ts'
import type { PrintRunner } from '#main/documents/index.ts'
import type { Db } from '#main/runtime/index.ts'
import { saveDownload } from './save-download.ts'
import { type ExportFolders, TableExportService } from './table-export/table-export-service.ts'

export type ReportsOptions = ExportFolders

/**
 * Derived from the factory, so a new member there shows up here by itself.
 */
export type ReportsServices = ReturnType<typeof createReportsServices>

export const createReportsServices = (
  db: Db,
  runner: PrintRunner,
  accounting: AccountingServices,
  options: ReportsOptions,
) => ({
  db,
  accounting,
  tableExport: new TableExportService(db, runner, options),
  // Binds the runner, so callers pass just the file.
  saveDownload: (file: ExportFileInput) => saveDownload(runner, file),
})
