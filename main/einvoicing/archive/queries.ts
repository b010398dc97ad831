// The archive's queries. A paged one takes the sort key of the previous page's last row, then its upper bound.
import { and, eq, getTableColumns, gt, lte, sql } from 'drizzle-orm'
import { prepared, type Slot } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { zatcaSubmissions as attempts, zatcaInvoices as invoices, zatcaAuditLogs } from '../tables.ts'

/**
 * Shared by the three paged queries. It bounds how many rows one step of the export holds.
 */
export const PAGE = 100

/**
 * Compares the three columns as one key, from left to right: after a row with icv 7 and seq 12,
 * one with the same time and icv but seq 13 still follows. The comparison and the sort must name
 * the same columns in the same order, or pages would skip or repeat rows. The upper bound is
 * inclusive.
 */
export const selectRecords = prepared(
  (db, issuedAt: Slot<string>, icv: Slot<number>, seq: Slot<number>, until: Slot<string>) =>
    db
      .select({ issuedAt: invoices.issuedAt, icv: invoices.icv, seq: invoices.seq })
      .from(invoices)
      .where(
        and(
          sql`(${invoices.issuedAt}, ${invoices.icv}, ${invoices.seq}) > (${issuedAt}, ${icv}, ${seq})`,
          lte(invoices.issuedAt, until),
        ),
      )
      .orderBy(invoices.issuedAt, invoices.icv, invoices.seq)
      .limit(PAGE),
)

/**
 * Apart from the paged query, so that a page carries sort keys and not the documents' Base64 text.
 */
export const selectDocuments = prepared((db, seq: Slot<number>) =>
  db
    .select({ xmlBase64: invoices.xmlBase64, clearedXmlBase64: invoices.clearedXmlBase64 })
    .from(invoices)
    .where(eq(invoices.seq, seq)),
)

/**
 * Oldest first, so the last element is the latest attempt.
 */
export const selectAttempts = prepared((db, invoiceId: Slot<string>) =>
  db
    .select({ seq: attempts.seq, submittedAt: attempts.submittedAt, outcome: attempts.outcome })
    .from(attempts)
    .where(eq(attempts.zatcaInvoiceId, invoiceId))
    .orderBy(attempts.submittedAt, attempts.attemptNumber),
)

/**
 * The left join keeps a response whose sale is not found, with a null invoice number.
 */
export const selectResponses = prepared(
  (db, time: Slot<string>, attempt: Slot<number>, seq: Slot<number>, until: Slot<string>) =>
    db
      .select({
        ...getTableColumns(attempts),
        uuid: invoices.uuid,
        issuedAt: invoices.issuedAt,
        invoiceNumber: sales.invoiceNumber,
      })
      .from(attempts)
      .innerJoin(invoices, eq(invoices.id, attempts.zatcaInvoiceId))
      .leftJoin(sales, eq(sales.id, invoices.saleId))
      .where(
        and(
          sql`(${attempts.submittedAt}, ${attempts.attemptNumber}, ${attempts.seq}) > (${time}, ${attempt}, ${seq})`,
          lte(attempts.submittedAt, until),
        ),
      )
      .orderBy(attempts.submittedAt, attempts.attemptNumber, attempts.seq)
      .limit(PAGE),
)

/**
 * Bounded by id at both ends, not by time. An entry whose sale has no invoice stays in, with a
 * null record.
 */
export const selectJournal = prepared((db, after: Slot<number>, until: Slot<number>) =>
  db
    .select({
      ...getTableColumns(zatcaAuditLogs),
      record: { seq: invoices.seq, issuedAt: invoices.issuedAt },
    })
    .from(zatcaAuditLogs)
    .leftJoin(invoices, eq(invoices.saleId, zatcaAuditLogs.saleId))
    .where(and(gt(zatcaAuditLogs.id, after), lte(zatcaAuditLogs.id, until)))
    .orderBy(zatcaAuditLogs.id)
    .limit(PAGE),
)
