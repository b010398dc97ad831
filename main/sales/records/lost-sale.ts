import { eq } from 'drizzle-orm'
import { users } from '#main/access/tables.ts'
import { copyGivenRows, countRows, isoNow, newId, type Tx } from '#main/runtime/index.ts'
import { sales } from '../tables.ts'

/**
 * Keeps the number and the amounts of a sale that a restored backup doesn't have, because its e-invoice is still to be
 * sent. The sale is cancelled, so that nothing counts it. Returns its id.
 */
export function insertLostSale(tx: Tx, lost: typeof sales.$inferSelect): string {
  // a ticket that the backup still has may be sold again
  const id = countRows(tx, sales, eq(sales.id, lost.id)) > 0 ? newId() : lost.id
  const isNumberTaken = countRows(tx, sales, eq(sales.invoiceNumber, lost.invoiceNumber ?? '')) > 0
  const { cashierUserId } = lost
  const isCashierKnown = countRows(tx, users, eq(users.id, cashierUserId)) > 0
  copyGivenRows(tx, sales, [
    {
      ...lost,
      id,
      invoiceNumber: isNumberTaken ? null : lost.invoiceNumber,
      cashierUserId: isCashierKnown ? cashierUserId : tx.select({ id: users.id }).from(users).get()?.id,
      status: 'cancelled',
      completedAt: null,
      cancelledAt: isoNow(),
      platformOrderId: null,
      shiftId: null,
      customerId: null,
      originalSaleId: null,
    },
  ])
  return id
}
