import { sql } from 'drizzle-orm'
import { cashTransactions } from '#main/cashdesk/tables.ts'
import type { Period } from '../period.ts'

const { kind, amountCents, recoverableTaxCents, createdAt } = cashTransactions

export interface OtherMoney {
  readonly incomeCents: number
  /** Without the VAT that the shop gets back. */
  readonly expenseCents: number
}

/** What the shop earned and spent out of the drawer, other than by trading. */
export const otherMoney = ({ from, to }: Period) => sql<OtherMoney>`
  SELECT ifnull(sum(${amountCents}) FILTER (WHERE ${kind} = 'income'), 0) AS "incomeCents",
    ifnull(sum(${amountCents} - ${recoverableTaxCents}) FILTER (WHERE ${kind} = 'expense'), 0) AS "expenseCents"
  FROM ${cashTransactions} WHERE ${createdAt} BETWEEN ${from} AND ${to}`
