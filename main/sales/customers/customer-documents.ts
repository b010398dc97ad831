import { and, eq, isNotNull, type SQL, sql } from 'drizzle-orm'
import { payments, sales } from '../tables.ts'

/** The customer's completed documents. Only they have a completion time, so the customer's index is enough. */
export const isDocumentOf = (customerId: string): SQL | undefined =>
  and(eq(sales.customerId, customerId), isNotNull(sales.completedAt))

/** What a document left on the account: its total less the cash and card tenders. A return leaves nothing. */
export const onAccountCents = sql<number>`iif(${sales.kind} = 'return', 0, max(0, ${sales.totalCents} - (
  SELECT ifnull(sum(${payments.amountCents}), 0) FROM ${payments}
  WHERE ${payments.saleId} = ${sales.id} AND ${payments.method} <> 'credit'
)))`
