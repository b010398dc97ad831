/*
 * Builds the SQL that splits a period's completed sale documents into cash, card and unpaid money;
 * running it is left to the caller.
 */
import { sql } from 'drizzle-orm'
import { appliedTenderCents, documentSign } from '#main/cashdesk/index.ts'
import { payments, sales } from '#main/sales/tables.ts'
import { type Period, saleRangeWhere } from '../period.ts'

/**
 * Without ifnull, a document lacking one tender would have a null remainder, which sum skips. A
 * sale of 11.50 with 5.00 in cash gives 5.00, 0 and 6.50 on credit.
 */
const kept = (method: 'cash' | 'card') => sql`
  ${documentSign} * ifnull((
    SELECT sum(${appliedTenderCents}) FROM ${payments}
    WHERE ${payments.saleId} = ${sales.id} AND ${payments.method} = ${method}), 0)`

/** What the shop kept of each tender, without the change; what nobody has paid is credit. */
export const takings = (period: Period) => sql<{
  readonly cashCents: number
  readonly cardCents: number
  readonly creditCents: number
}>`
  SELECT ifnull(sum("cash"), 0) AS "cashCents", ifnull(sum("card"), 0) AS "cardCents",
    ifnull(sum("total" - "cash" - "card"), 0) AS "creditCents"
  FROM (
    SELECT ${documentSign} * ${sales.totalCents} AS "total", ${kept('cash')} AS "cash", ${kept('card')} AS "card"
    FROM ${sales} WHERE ${saleRangeWhere(period)}
  )`
