/*
 * Builds a customer's statement of account for a phone. The query joins payments and sales
 * documents, sums their changes of the debt in order of time, and only then cuts the list, so that
 * the oldest entry shown still includes what came before it. A document that isn't completed is
 * listed but changes nothing.
 */
import { eq, sql } from 'drizzle-orm'
import type { Db } from '#main/runtime/index.ts'
import { debtChangeCents } from '#main/sales/index.ts'
import { customerPayments, customers, sales } from '#main/sales/tables.ts'
import type { PosSyncCustomerAccount, PosSyncStatementEntry } from '../shop-views.ts'
import { selectCustomers, toCustomer } from './customers.ts'

/**
 * Counted separately for each kind, so many payments can't push the sales out before the lists are
 * merged.
 */
const LISTED_PAYMENTS = 50
const LISTED_SALES = 20
/**
 * For both kinds together: of 50 payments and 20 sales, the 20 oldest entries drop out.
 */
const LISTED_ENTRIES = 50

/** The last payments and documents in the customer's name, newest first, each with what was owed after it. */
const lastEntries = (id: string) => sql<PosSyncStatementEntry>`
  SELECT "id", "date", "kind", ifnull(nullif("reference", ''), substr("id", 1, 6)) AS "reference", "amountCents",
    "balanceAfterCents"
  FROM (
    SELECT *, sum("changeCents") OVER (ORDER BY "date", "kind" DESC, "seq") AS "balanceAfterCents",
      row_number() OVER (PARTITION BY "kind" ORDER BY "date" DESC, "seq" DESC) AS "age"
    FROM (
      SELECT ${customerPayments.seq}, ${customerPayments.id}, ${customerPayments.createdAt} AS "date",
        'payment' AS "kind", ${customerPayments.reference}, ${customerPayments.amountCents},
        -${customerPayments.amountCents} AS "changeCents"
      FROM ${customerPayments} WHERE ${eq(customerPayments.customerId, id)}
      UNION ALL
      SELECT ${sales.seq}, ${sales.id}, ifnull(${sales.completedAt}, ${sales.createdAt}), 'sale',
        ${sales.invoiceNumber}, ${sales.totalCents}, iif(${sales.completedAt} IS NULL, 0, ${debtChangeCents})
      FROM ${sales} WHERE ${eq(sales.customerId, id)}
    )
  )
  WHERE "age" <= iif("kind" = 'payment', ${LISTED_PAYMENTS}, ${LISTED_SALES})
  ORDER BY "date" DESC, "kind", "seq" DESC
  LIMIT ${LISTED_ENTRIES}`

/** A customer, also a disabled one. */
export async function fetchCustomer(db: Db, id: string): Promise<PosSyncCustomerAccount | null> {
  const [[customer], statement] = await db.readApart(
    selectCustomers(db).where(eq(customers.id, id)),
    lastEntries(id),
  )
  // The customer's row decides: without it the answer is null rather than an empty statement.
  return customer ? { customer: toCustomer(customer), statement } : null
}
