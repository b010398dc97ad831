import { count, sql } from 'drizzle-orm'
import type { Reader } from '#main/runtime/index.ts'
import { customers } from '../tables.ts'

/** How many customers there are, and what they owe. The balances of disabled customers aren't counted. */
export function selectCustomerFigures(db: Reader) {
  const { isActive, balanceCents } = customers
  return db
    .select({
      customerCount: count(),
      activeCount: sql<number>`count(*) FILTER (WHERE ${isActive})`,
      customersWithBalance: sql<number>`count(*) FILTER (WHERE ${isActive} AND ${balanceCents} > 0)`,
      outstandingCents: sql<number>`total(${balanceCents}) FILTER (WHERE ${isActive})`,
    })
    .from(customers)
}
