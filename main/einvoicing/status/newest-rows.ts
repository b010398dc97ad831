import { setImmediate } from 'node:timers/promises'
import { desc, eq, lt } from 'drizzle-orm'
import type { ZatcaInvoiceRow, ZatcaQueueRow } from '#contract/zatca-status.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { zatcaInvoices, zatcaQueue } from '../tables.ts'

const NEWEST = 50

const selectBefore = prepared((db, seq: Slot<number>) =>
  db.select().from(zatcaInvoices).where(lt(zatcaInvoices.seq, seq)).orderBy(desc(zatcaInvoices.seq)).limit(1),
)

/** Whole rows with their documents, which may have to come from the disk: other requests run after each. */
export async function newestInvoices(db: Reader): Promise<ZatcaInvoiceRow[]> {
  const rows: ZatcaInvoiceRow[] = []
  let before = Number.MAX_SAFE_INTEGER
  while (rows.length < NEWEST) {
    const row = selectBefore.get(db, before)
    if (!row) break
    rows.push(row)
    before = row.seq
    await setImmediate()
  }
  return rows
}

export const newestQueueRows = (db: Reader): ZatcaQueueRow[] =>
  db
    .select({ row: zatcaQueue, invoice: zatcaInvoices })
    .from(zatcaQueue)
    .leftJoin(zatcaInvoices, eq(zatcaInvoices.id, zatcaQueue.invoiceId))
    .orderBy(desc(zatcaQueue.createdAt), desc(zatcaQueue.seq))
    .limit(NEWEST)
    .all()
    .map(({ row, invoice }) => ({ ...row, invoice }))
