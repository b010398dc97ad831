// The two views on the e-invoice records: the monitor and the archive.
import { z } from 'zod'
import { pageFields } from './building-blocks.ts'

export const ZATCA_MONITOR_FILTERS = ['all', 'accepted', 'warnings', 'pending', 'rejected', 'failed'] as const
export type ZatcaMonitorFilter = (typeof ZATCA_MONITOR_FILTERS)[number]

export const zatcaMonitorQuerySchema = z.object({
  filter: z.enum(ZATCA_MONITOR_FILTERS).default('all'),
  /** A part of an invoice number. */
  search: z.string().max(60, 'نص البحث 60 حرفًا على الأكثر.').default(''),
  page: z.int().min(1).max(100_000).default(1),
  pageSize: pageFields.pageSize,
})
export type ZatcaMonitorQuery = z.infer<typeof zatcaMonitorQuerySchema>

export const zatcaRecordReferenceSchema = z.object({ id: z.string().min(1).max(64) })

export type ZatcaMonitorRow = {
  readonly id: string
  readonly saleId: string
  readonly invoiceNumber: string | null
  readonly kind: 'sale' | 'return' | 'debit'
  /** "388" invoice, "381" credit note, "383" debit note. */
  readonly invoiceType: string
  /** "0100000" standard, "0200000" simplified. */
  readonly invoiceSubtype: string
  readonly icv: number
  /** "submitted": signed, and waiting for the tax authority. "failed": it could not be signed. */
  readonly status: 'submitted' | 'accepted' | 'rejected' | 'failed'
  /** It waits, but the keys of its device are no longer on this computer. */
  readonly undeliverable: boolean
  readonly issuedAt: string
  readonly totalCents: number | null
  readonly attempts: number
  readonly lastAttemptAt: string | null
  /** Both count the messages of the last answer only. */
  readonly warnings: number
  readonly errors: number
}

/** The number of records under each filter, whatever is searched for. */
export type ZatcaMonitorCounts = Readonly<Record<ZatcaMonitorFilter, number>>

export type ZatcaMonitorPage = {
  readonly rows: readonly ZatcaMonitorRow[]
  readonly total: number
  readonly counts: ZatcaMonitorCounts
}

export type ZatcaAnswerMessage = { readonly code: string | null; readonly message: string }

/** What the gateway answered to one attempt; for an invoice that could not be signed, only `error`. */
export type ZatcaAnswer = {
  /** 0 when the gateway wasn't reached. */
  readonly httpStatus: number | null
  readonly zatcaStatus: string | null
  readonly validationStatus: string | null
  readonly error: string | null
  readonly errors: readonly ZatcaAnswerMessage[]
  readonly warnings: readonly ZatcaAnswerMessage[]
}

export type ZatcaMonitorResponse = ZatcaAnswer & {
  readonly attempt: number
  readonly at: string
  readonly outcome: 'accepted' | 'rejected' | 'failed'
}

export type ZatcaMonitorDetail = ZatcaMonitorRow & {
  readonly uuid: string
  readonly xmlHash: string
  readonly pih: string
  /** Whether the tax authority's cleared XML is stored. */
  readonly cleared: boolean
  readonly originalInvoiceNumber: string | null
  readonly reason: string | null
  readonly responses: readonly ZatcaMonitorResponse[]
}

/** Days of the Saudi calendar, both included. Without one, that side is open. */
export const zatcaArchiveRangeSchema = z.object({ from: z.iso.date().nullish(), to: z.iso.date().nullish() })
export type ZatcaArchiveRange = z.infer<typeof zatcaArchiveRangeSchema>

export type ZatcaArchive = {
  /** The full path of the archive's own folder. */
  readonly folder: string
  readonly invoices: number
  readonly signed: number
  readonly cleared: number
  readonly failed: number
  /** With the manifest. */
  readonly files: number
}

/** Not saved: the user chose no folder. */
export type ZatcaArchiveExport = { readonly saved: false } | ({ readonly saved: true } & ZatcaArchive)
