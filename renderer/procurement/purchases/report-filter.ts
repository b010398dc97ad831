/*
 * Turns the filters as typed into the query that the report takes, starting from a period of this
 * month up to today.
 */
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { ProcurementReportQuery } from '#contract/purchase-documents.ts'
import { momentOf } from '#renderer/ui/moment-of.ts'

/** The filters of the procurement report as entered: local days, and an empty text for "all". */
export interface ReportFilter {
  readonly from: string
  readonly to: string
  readonly supplierId: string
  readonly productId: string
  readonly branchName: string
  readonly paymentStatus: ProcurementReportQuery['paymentStatus']
}

/**
 * Expects a day that ends in two digits: "2026-03-17" is cut to "2026-03-" and gives "2026-03-01".
 */
export const monthSoFar = (today: string): ReportFilter => ({
  from: `${today.slice(0, -2)}01`,
  to: today,
  supplierId: '',
  productId: '',
  branchName: '',
  paymentStatus: 'all',
})

/**
 * Both days count in full, from the first millisecond of one to the last of the other. Empty ids
 * become null, and a branch of spaces alone becomes undefined.
 */
export function reportQueryOf(filter: ReportFilter): ProcurementReportQuery {
  if (!filter.from || !filter.to) throw refusal(procurementMessages.periodMissing)
  return {
    from: momentOf(filter.from, '00:00:00.000'),
    to: momentOf(filter.to, '23:59:59.999'),
    supplierId: filter.supplierId || null,
    productId: filter.productId || null,
    branchName: filter.branchName.trim() || undefined,
    paymentStatus: filter.paymentStatus,
  }
}
