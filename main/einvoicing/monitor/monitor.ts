/*
 * Answers the monitor's two questions: a page of e-invoices with counts for each filter, and one
 * e-invoice with its attempts. For a page, a search or a filter first finds the seq of each
 * record, and toRow then builds the rows from the record, its latest attempt and the number of
 * attempts. The detail starts from the same row and adds the documents' hashes and the decoded
 * answers. Nothing here writes to the database.
 */
import { count, desc, eq, sql } from 'drizzle-orm'
import {
  ZATCA_MONITOR_FILTERS,
  type ZatcaMonitorDetail,
  type ZatcaMonitorPage,
  type ZatcaMonitorQuery,
  type ZatcaMonitorResponse,
  type ZatcaMonitorRow,
} from '#contract/zatca-monitor.ts'
import { inSlices, prepared, type Reader, rowsOfPage, type Slot } from '#main/runtime/index.ts'
import type { ZatcaManager } from '../devices/manager.ts'
import { zatcaInvoices, zatcaSubmissions } from '../tables.ts'
import { decodeResponse } from './decode-response.ts'
import { findByFilter, findByNumber } from './find-records.ts'
import { type InvoiceRecord, readRecord } from './invoice-record.ts'

/**
 * Each row takes at least three queries, so a slice is some 75 of them.
 */
const ROWS_AT_ONCE = 25

/** One page of the e-invoices, newest first, and how many there are under each filter. */
export async function zatcaMonitor(
  db: Reader,
  manager: ZatcaManager,
  query: ZatcaMonitorQuery,
): Promise<ZatcaMonitorPage> {
  const search = query.search.trim()
  const counts = { all: 0, accepted: 0, warnings: 0, pending: 0, rejected: 0, failed: 0 }
  // A search of nothing but spaces is empty after trimming and gives the plain list.
  const found = await (search ? findByNumber(db, query.filter, search) : findByFilter(db, query.filter))
  const rows: ZatcaMonitorRow[] = []
  for await (const slice of inSlices(found.page(rowsOfPage(query)), ROWS_AT_ONCE))
    rows.push(...slice.map(seq => toRow(db, manager, readRecord(db, seq))))
  // The total just found is used again for the chosen filter, which saves counting it twice. With
  // a search it covers the matches only, so all filters are then counted in full.
  for (const filter of ZATCA_MONITOR_FILTERS)
    counts[filter] = filter === query.filter && !search ? found.total : (await findByFilter(db, filter)).total
  return { rows, total: found.total, counts }
}

/** One e-invoice with every answer of the gateway, oldest first. */
export function zatcaMonitorDetail(db: Reader, manager: ZatcaManager, id: string): ZatcaMonitorDetail | null {
  const found = selectById.get(db, id)
  if (!found) return null
  const record = readRecord(db, found.seq)
  const { uuid, xmlHash, pih, originalInvoiceNumber, reason } = record
  // The query gives the newest attempt first, and reversing it puts the oldest first.
  return {
    ...toRow(db, manager, record),
    uuid,
    xmlHash,
    pih,
    cleared: Boolean(found.cleared),
    originalInvoiceNumber,
    reason,
    responses: selectLatestAttempts.all(db, id).reverse().map(toResponse),
  }
}

function toRow(db: Reader, manager: ZatcaManager, record: InvoiceRecord): ZatcaMonitorRow {
  const { id, saleId, invoiceNumber, invoiceType, invoiceSubtype, icv, status, issuedAt, totalCents } = record
  // The query is sorted from the newest, so its first row is the last attempt. An e-invoice
  // without attempts has none, and then shows no errors or warnings.
  const last = selectLatestAttempts.get(db, id)
  const { error, errors, warnings } = decodeResponse(last?.responseBody)
  return {
    id,
    saleId,
    invoiceNumber,
    invoiceType,
    invoiceSubtype,
    icv,
    status,
    undeliverable: status === 'submitted' && manager.keyProblemOf(record.deviceId) === 'lost',
    issuedAt,
    totalCents,
    kind: record.kind ?? 'sale',
    attempts: countAttempts.get(db, id)?.attempts ?? 0,
    lastAttemptAt: last?.submittedAt ?? null,
    warnings: warnings.length,
    // a 409 comes with an error text, but means that the gateway has the invoice
    errors: errors.length + (error && status !== 'accepted' ? 1 : 0),
  }
}

function toResponse(attempt: typeof zatcaSubmissions.$inferSelect): ZatcaMonitorResponse {
  const { attemptNumber, submittedAt, outcome, responseStatus, responseBody } = attempt
  const answer = decodeResponse(responseBody)
  // The status in the body comes first, then the attempt's column. That column is text, so "0"
  // counts as filled and becomes 0, while null stays null.
  const httpStatus = answer.httpStatus ?? (responseStatus ? Number(responseStatus) : null)
  // httpStatus has to follow the spread answer, or the null in there would replace the value from
  // the column.
  return { attempt: attemptNumber, at: submittedAt, outcome, ...answer, httpStatus }
}

/**
 * The database tests for the cleared invoice itself, so the large text isn't read. SQLite returns
 * 1 or 0, which the detail turns into a boolean.
 */
const selectById = prepared((db, id: Slot<string>) =>
  db
    .select({ seq: zatcaInvoices.seq, cleared: sql<number>`${zatcaInvoices.clearedXmlBase64} IS NOT NULL` })
    .from(zatcaInvoices)
    .where(eq(zatcaInvoices.id, id)),
)

const { zatcaInvoiceId, submittedAt, attemptNumber, seq } = zatcaSubmissions

/**
 * Attempts of the same moment are ordered by number and then by seq, so the row and the detail
 * agree on which is the last.
 */
const selectLatestAttempts = prepared((db, id: Slot<string>) =>
  db
    .select()
    .from(zatcaSubmissions)
    .where(eq(zatcaInvoiceId, id))
    .orderBy(desc(submittedAt), desc(attemptNumber), desc(seq)),
)

const countAttempts = prepared((db, id: Slot<string>) =>
  db.select({ attempts: count() }).from(zatcaSubmissions).where(eq(zatcaInvoiceId, id)),
)
