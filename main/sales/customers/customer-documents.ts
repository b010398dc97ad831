import { and, eq, isNotNull, ne, type SQL, sql } from 'drizzle-orm'
import { payments, sales } from '../tables.ts'

/** The customer's completed documents. Only they have a completion time, so the customer's index is enough. */
export const isDocumentOf = (customerId: string): SQL | undefined =>
  and(eq(sales.customerId, customerId), isNotNull(sales.completedAt))

const tenderedCents = (condition: SQL) => sql`(
  SELECT ifnull(sum(${payments.amountCents}), 0) FROM ${payments}
  WHERE ${payments.saleId} = ${sales.id} AND ${condition}
)`

/**
 * What a completed document added to the customer's debt: its total less the cash and card tenders. A return takes off
 * what it refunded to the account.
 */
export const debtChangeCents = sql<number>`iif(${sales.kind} = 'return',
  -${tenderedCents(eq(payments.method, 'credit'))},
  max(0, ${sales.totalCents} - ${tenderedCents(ne(payments.method, 'credit'))}))`
