import { sql } from 'drizzle-orm'
import { incomeStatementOf, profitAndLoss } from '#main/accounting/index.ts'
import { pendingPostings, postingFailures } from '#main/accounting/tables.ts'
import { changedRow, type Reader } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { type Period, saleRangeWhere } from '../period.ts'
import { type Books, beforeBooks } from './before-books.ts'
import { type OtherMoney, otherMoney } from './other-money.ts'

/** What the shop earned and spent other than by trading. */
export interface OtherResults {
  readonly incomeCents: number
  readonly expenseCents: number
  /** The gross profit by the books; null without books, and where they lack sales of the period. */
  readonly ledgerGrossCents: number | null
}

/**
 * Whether the books lack sales of the period: older ones, or one that was made since the last posting. A sale that could
 * not be posted isn't meant, because it has to show as a difference.
 */
const salesMissingInBooks = (books: Books, period: Period) => sql<{ areMissing: 0 | 1 }>`
  SELECT EXISTS (SELECT 1 FROM ${sales} WHERE ${saleRangeWhere(beforeBooks(books, period))}) OR EXISTS (
    SELECT 1 FROM ${pendingPostings}
    WHERE ${pendingPostings.step} = 1 AND ${pendingPostings.documentDate} BETWEEN ${period.from} AND ${period.to}
      AND ${pendingPostings.id} NOT IN (SELECT ${postingFailures.sourceId} FROM ${postingFailures})
  ) AS "areMissing"`

/** For `db.readApart`, together with the sales of the period. */
export const otherResultQueries = (db: Reader, books: Books, period: Period) =>
  [
    otherMoney(beforeBooks(books, period)),
    profitAndLoss(db, period),
    salesMissingInBooks(books, period),
  ] as const

export function otherResults(
  { enabled }: Books,
  [money]: readonly OtherMoney[],
  accounts: Parameters<typeof incomeStatementOf>[0],
  [missingSales]: readonly { readonly areMissing: 0 | 1 }[],
): OtherResults {
  const { incomeCents, expenseCents } = changedRow(money)
  if (!enabled) return { incomeCents, expenseCents, ledgerGrossCents: null }
  const ledger = incomeStatementOf(accounts)
  return {
    incomeCents: incomeCents + ledger.otherIncomeCents,
    expenseCents: expenseCents + ledger.expenseCents - ledger.cogsCents,
    ledgerGrossCents: changedRow(missingSales).areMissing ? null : ledger.grossProfitCents,
  }
}

/** With the gross profit of the books, where they have one, and else with that of the stock's records. */
export const netProfit = (
  grossCents: number,
  { ledgerGrossCents, incomeCents, expenseCents }: OtherResults,
) => (ledgerGrossCents ?? grossCents) + incomeCents - expenseCents
