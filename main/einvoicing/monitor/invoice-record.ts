/*
 * Reads one e-invoice by its seq, joined with its sale and, for a note, the sale that it corrects.
 * The type is derived from the query, so a column added there reaches the callers by itself.
 */
import { eq } from 'drizzle-orm'
import { alias } from 'drizzle-orm/sqlite-core'
import { ProgrammingError, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { zatcaInvoices } from '../tables.ts'

/**
 * The sales table is joined twice in one query, so the second use needs a name of its own.
 */
const originals = alias(sales, 'Original')

/**
 * Both joins are left joins: the e-invoice is found even without a matching sale, and the fields
 * of the missing side are then null.
 */
const selectRecord = prepared((db, seq: Slot<number>) =>
  db
    .select({
      id: zatcaInvoices.id,
      saleId: zatcaInvoices.saleId,
      deviceId: zatcaInvoices.deviceId,
      uuid: zatcaInvoices.uuid,
      icv: zatcaInvoices.icv,
      pih: zatcaInvoices.pih,
      invoiceType: zatcaInvoices.invoiceType,
      invoiceSubtype: zatcaInvoices.invoiceSubtype,
      status: zatcaInvoices.status,
      issuedAt: zatcaInvoices.issuedAt,
      xmlHash: zatcaInvoices.xmlHash,
      invoiceNumber: sales.invoiceNumber,
      kind: sales.kind,
      totalCents: sales.totalCents,
      taxCents: sales.taxCents,
      reason: sales.returnReason,
      originalInvoiceNumber: originals.invoiceNumber,
    })
    .from(zatcaInvoices)
    .leftJoin(sales, eq(sales.id, zatcaInvoices.saleId))
    .leftJoin(originals, eq(originals.id, sales.originalSaleId))
    .where(eq(zatcaInvoices.seq, seq)),
)

export type InvoiceRecord = NonNullable<ReturnType<typeof selectRecord.get>>

/** An e-invoice with its sale, without the documents and snapshots that make it large. */
export function readRecord(db: Reader, seq: number): InvoiceRecord {
  const record = selectRecord.get(db, seq)
  if (!record) throw new ProgrammingError('E-invoices are never deleted')
  return record
}
