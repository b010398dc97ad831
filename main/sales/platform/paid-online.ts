import { and, eq } from 'drizzle-orm'
import { shifts } from '#main/cashdesk/tables.ts'
import { findRow, type Tx, updateRow } from '#main/runtime/index.ts'
import { payments, sales } from '../tables.ts'

/** The sale of an online order was recorded as paid in cash, but its money came in on the platform. */
export function countAsPaidOnline(tx: Tx, saleId: string): void {
  const shiftId = findRow(tx, sales, saleId)?.shiftId
  tx.update(payments)
    .set({ method: 'card' })
    .where(and(eq(payments.saleId, saleId), eq(payments.method, 'cash')))
    .run()
  // what an ended shift has counted stays as it is
  if (shiftId && findRow(tx, shifts, shiftId)?.status === 'open')
    updateRow(tx, sales, saleId, { shiftId: null })
}
