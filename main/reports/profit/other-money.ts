import { sql } from 'drizzle-orm'
import { cashTransactions } from '#main/cashdesk/tables.ts'
import type { Period } from '../period.ts'

const { kind, amountCents, recoverableTaxCents, createdAt } = cashTransactions

/** What the shop earned and spent out of the drawer, other than by trading. */
export const otherMoney = ({ from, to }: Period) => sql<{
  readonly incomeCents: number
  /** Without the VAT that the shop gets back. */
  readonly expenseCents: number
  readonly recoverableTaxCents: number
}>`
  SELECT ifnull(sum(${amountCents}) FILTER (WHERE ${kind} = 'income'), 0) AS "incomeCents",
    ifnull(sum(${amountCents} - ${recoverableTaxCents}) FILTER (WHERE ${kind} = 'expense'), 0) AS "expenseCents",
    ifnull(sum(${recoverableTaxCents}) FILTER (WHERE ${kind} = 'expense'), 0) AS "recoverableTaxCents"
  FROM ${cashTransactions} WHERE ${createdAt} BETWEEN ${from} AND ${to}`
