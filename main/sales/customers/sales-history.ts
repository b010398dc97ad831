/*
 * Reads what a customer bought: a count with the latest date for the customer's details, and the
 * documents page by page. Both use `isDocumentOf`, so the count and the history cover the same
 * documents.
 */
import { count, desc, max } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { CustomerSalesHistoryQuery, CustomerSalesHistoryResult } from '#contract/customers.ts'
import { countRows, mustExist, type Reader, rowsOfPage } from '#main/runtime/index.ts'
import { sales } from '../tables.ts'
import { debtChangeCents, isDocumentOf } from './customer-documents.ts'
import { existingCustomer } from './customer-record.ts'

/** Returns and debit notes count like sales. */
export const salesActivity = (db: Reader, customerId: string) =>
  mustExist(
    db
      .select({ saleCount: count(), lastSaleAt: max(sales.completedAt) })
      .from(sales)
      .where(isDocumentOf(customerId))
      .get(),
  )

/** A page of the customer's documents of every kind, newest first. */
export function salesHistory(
  db: Reader,
  { customerId, page, pageSize }: CustomerSalesHistoryQuery,
): CustomerSalesHistoryResult {
  // Called for its refusal: an unknown id would otherwise look like a customer without documents.
  existingCustomer(db, customerId)
  const { id, invoiceNumber, saleType, totalCents, amountPaidCents, completedAt, seq } = sales
  const { limit, offset } = rowsOfPage({ page, pageSize })
  // `seq` orders documents of the same moment, so that pages neither overlap nor skip. A return
  // that took 1150 cents off the account has a change of -1150 and shows 0 due.
  const items = db
    .select({ id, invoiceNumber, saleType, totalCents, amountPaidCents, debtChangeCents, completedAt })
    .from(sales)
    .where(isDocumentOf(customerId))
    .orderBy(desc(completedAt), desc(seq))
    .limit(limit)
    .offset(offset)
    .all()
    .map(({ totalCents, amountPaidCents, debtChangeCents, ...item }) => ({
      ...item,
      total: fromCents(totalCents),
      amountPaid: fromCents(amountPaidCents),
      balanceDue: fromCents(Math.max(0, debtChangeCents)),
    }))
  return { items, total: countRows(db, sales, isDocumentOf(customerId)), page, pageSize }
}
