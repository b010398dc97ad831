/*
 * Connects the export request to the report service, under the right to read purchases.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { ProcurementReportService } from './report-service.ts'

export const procurementReportHandlers = (report: ProcurementReportService): readonly Handler[] => [
  handler('purchases:export-data', 'purchases.read', query => report.exportData(query)),
]
