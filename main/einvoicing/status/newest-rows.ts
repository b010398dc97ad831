import { desc, eq } from 'drizzle-orm'
import type { ZatcaInvoiceRow, ZatcaQueueRow } from '#contract/zatca-status.ts'
import type { Reader } from '#main/runtime/index.ts'
import { zatcaInvoices, zatcaQueue } from '../tables.ts'

const NEWEST = 50

export const newestInvoices = (db: Reader): ZatcaInvoiceRow[] =>
  db.select().from(zatcaInvoices).orderBy(desc(zatcaInvoices.seq)).limit(NEWEST).all()

export const newestQueueRows = (db: Reader): ZatcaQueueRow[] =>
  db
    .select({ row: zatcaQueue, invoice: zatcaInvoices })
    .from(zatcaQueue)
    .leftJoin(zatcaInvoices, eq(zatcaInvoices.id, zatcaQueue.invoiceId))
    .orderBy(desc(zatcaQueue.createdAt), desc(zatcaQueue.seq))
    .limit(NEWEST)
    .all()
    .map(({ row, invoice }) => ({ ...row, invoice }))
