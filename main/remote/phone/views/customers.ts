/*
 * Reads customers for the phone, both for the list and for a single account. The account adds its
 * own condition to selectCustomers and uses toCustomer as well, so a customer looks the same in
 * both places.
 */
import { desc, eq } from 'drizzle-orm'
import type { Db, Reader } from '#main/runtime/index.ts'
import { customers } from '#main/sales/tables.ts'
import type { PosSyncCustomer } from '../shop-views.ts'

const LISTED = 200

export const selectCustomers = (db: Reader) =>
  db
    .select({
      id: customers.id,
      name: customers.name,
      phone: customers.phone,
      balanceCents: customers.balanceCents,
      creditLimitCents: customers.creditLimitCents,
      lastTransactionAt: customers.updatedAt,
    })
    .from(customers)

/**
 * Derived from the query, so a column added there is known to toCustomer too.
 */
type CustomerRow = ReturnType<ReturnType<typeof selectCustomers>['all']>[number]

/**
 * A missing phone number turns from null into undefined, which JSON leaves out.
 */
export const toCustomer = (row: CustomerRow): PosSyncCustomer => ({
  ...row,
  phone: row.phone ?? undefined,
  salesCount: 0,
  totalPurchasesCents: 0,
})

/** The active ones, the last changed first. */
export async function fetchCustomers(db: Db): Promise<PosSyncCustomer[]> {
  // The seq settles the order of customers changed at the same moment, so the cut at the limit is
  // stable.
  const [rows] = await db.readApart(
    selectCustomers(db)
      .where(eq(customers.isActive, true))
      .orderBy(desc(customers.updatedAt), desc(customers.seq))
      .limit(LISTED),
  )
  return rows.map(toCustomer)
}
