import { desc, eq, inArray, sql } from 'drizzle-orm'
import type { Db } from '#main/runtime/index.ts'
import { customerPayments, customers, sales } from '#main/sales/tables.ts'
import type { PosSyncCustomerAccount } from '../shop-views.ts'
import { selectCustomers, toCustomer } from './customers.ts'

const LISTED_PAYMENTS = 50
const LISTED_SALES = 20
const LISTED_ENTRIES = 50

/** A customer, also a disabled one, with the last payments and documents in their name. */
export async function fetchCustomer(db: Db, id: string): Promise<PosSyncCustomerAccount | null> {
  // the index of a customer's sales holds their order of insertion, but not their times
  const lastSales = db
    .select({ seq: sales.seq })
    .from(sales)
    .where(eq(sales.customerId, id))
    .orderBy(desc(sales.seq))
    .limit(LISTED_SALES)
  const [[customer], paid, bought] = await db.readApart(
    selectCustomers(db).where(eq(customers.id, id)),
    db
      .select({
        id: customerPayments.id,
        date: customerPayments.createdAt,
        kind: sql<'payment'>`'payment'`,
        reference: customerPayments.reference,
        amountCents: customerPayments.amountCents,
      })
      .from(customerPayments)
      .where(eq(customerPayments.customerId, id))
      .orderBy(desc(customerPayments.createdAt), desc(customerPayments.seq))
      .limit(LISTED_PAYMENTS),
    db
      .select({
        id: sales.id,
        date: sales.createdAt,
        kind: sql<'sale'>`'sale'`,
        reference: sales.invoiceNumber,
        amountCents: sales.totalCents,
      })
      .from(sales)
      .where(inArray(sales.seq, lastSales))
      .orderBy(desc(sales.seq)),
  )
  if (!customer) return null
  const statement = [...paid, ...bought]
    // of the same moment, the payment stays first
    .sort((one, other) => Date.parse(other.date) - Date.parse(one.date))
    .slice(0, LISTED_ENTRIES)
    .map(entry => ({
      ...entry,
      reference: entry.reference || entry.id.slice(0, 6),
      balanceAfterCents: customer.balanceCents,
    }))
  return { customer: toCustomer(customer), statement }
}
