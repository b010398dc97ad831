/*
 * Reads the newest e-invoices and queue rows of all devices for the portal's lists. Both queries
 * share one choice of columns, which leaves out the documents and snapshots.
 */
import { desc, eq } from 'drizzle-orm'
import type { ZatcaInvoiceRow, ZatcaQueueRow } from '#contract/zatca-status.ts'
import type { Reader } from '#main/runtime/index.ts'
import { zatcaInvoices, zatcaQueue } from '../tables.ts'

const NEWEST = 50

// with their documents, 50 rows are a megabyte or more, and a scan waits behind that answer
const { id, saleId, deviceId, uuid, icv, pih, invoiceType, invoiceSubtype } = zatcaInvoices
const { status, issuedAt, createdAt, xmlHash, qrBase64 } = zatcaInvoices
const listed = {
  id,
  saleId,
  deviceId,
  uuid,
  icv,
  pih,
  invoiceType,
  invoiceSubtype,
  status,
  issuedAt,
  createdAt,
  xmlHash,
  qrBase64,
}

export const newestInvoices = (db: Reader): ZatcaInvoiceRow[] =>
  db.select(listed).from(zatcaInvoices).orderBy(desc(zatcaInvoices.seq)).limit(NEWEST).all()

/**
 * The left join keeps a queue row whose e-invoice isn't found; its `invoice` is then null. Rows
 * created at the same time are ordered by `seq`, the later one first.
 */
export const newestQueueRows = (db: Reader): ZatcaQueueRow[] =>
  db
    .select({ row: zatcaQueue, invoice: listed })
    .from(zatcaQueue)
    .leftJoin(zatcaInvoices, eq(zatcaInvoices.id, zatcaQueue.invoiceId))
    .orderBy(desc(zatcaQueue.createdAt), desc(zatcaQueue.seq))
    .limit(NEWEST)
    .all()
    .map(({ row, invoice }) => ({ ...row, invoice }))
