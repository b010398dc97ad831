import { sql } from 'drizzle-orm'
import { payments, sales } from '#main/sales/tables.ts'

// SQL fragments, so that a query can apply these rules to many sales without loading them.

/** Totals and payments are stored positive for all kinds of document; a return counts against the others. */
export const documentSign = sql<1 | -1>`iif(${sales.kind} = 'return', -1, 1)`

const tenderedEarlier = sql`(
  SELECT ifnull(sum(max("earlier"."amountCents", 0)), 0) FROM ${payments} AS "earlier"
  WHERE "earlier"."saleId" = ${payments.saleId} AND "earlier"."seq" < ${payments.seq}
    AND "earlier"."method" <> 'credit')`

/**
 * The part of a payment row that the shop keeps, in a query that joins `payments` with `sales`. Tenders count in
 * the order recorded, each up to what is still owed; the rest is change. A "credit" row pays nothing.
 */
export const appliedTenderCents = sql<number>`iif(${payments.method} = 'credit', 0,
  max(min(${payments.amountCents}, ${sales.totalCents} - ${tenderedEarlier}), 0))`
