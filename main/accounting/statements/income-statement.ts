/*
 * Reads the sums of revenue and expense accounts and turns them into an income statement. Reading
 * and calculating are kept apart: the two query builders differ only in where their sums come
 * from, and incomeStatementOf takes the result of either without touching the database.
 */
import { inArray } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import type { AccountType } from '#contract/accounting-results.ts'
import type { IncomeStatement } from '#contract/accounting-statements.ts'
import type { Db, Reader } from '#main/runtime/index.ts'
import type { Period } from '../calendar.ts'
import { accounts } from '../tables.ts'
import {
  type AccountSums,
  balanceOf,
  netCredit,
  netDebit,
  sumsForProfitReport,
  sumsWithoutClosings,
  withSystemKey,
} from './account-sums.ts'

const isRevenueOrExpense = inArray(accounts.type, ['revenue', 'expense'])

export const profitAndLoss = (db: Reader, period: Period) =>
  sumsWithoutClosings(db, period).where(isRevenueOrExpense)

/** For the reports, which have the days before the books from the shop's documents. */
export const reportedProfitAndLoss = (db: Reader, period: Period) =>
  sumsForProfitReport(db, period).where(isRevenueOrExpense)

export async function incomeStatement(db: Db, period: Period): Promise<IncomeStatement> {
  // A list of results comes back, one for each query, and the only one is taken out here.
  const [accounts] = await db.readApart(profitAndLoss(db, period))
  return incomeStatementOf(accounts)
}

/** From what one of these has read. */
export function incomeStatementOf(accounts: readonly AccountSums[]): IncomeStatement {
  // An account whose balance is zero gets no row. The totals below add up the rows, and lose
  // nothing by that.
  const rows = accounts
    .map(sums => {
      const { account, type, systemKey } = sums
      return { ...account, type, systemKey, amountCents: balanceOf(sums) }
    })
    .filter(({ amountCents }) => amountCents !== 0)
  const totalOf = (type: AccountType) =>
    sumOf(
      rows.filter(row => row.type === type),
      ({ amountCents }) => amountCents,
    )
  const revenueCents = totalOf('revenue')
  const expenseCents = totalOf('expense')
  // These two look into the accounts and not the rows, because netting needs the debit and credit
  // sums, which the rows no longer have.
  const cogsCents = netDebit(withSystemKey(accounts, 'cogs'))
  // Returns are debited, so their net credit is negative and adding it lowers the sales: 1200 +
  // (-100) = 1100.
  const salesRevenueCents =
    netCredit(withSystemKey(accounts, 'sales_revenue')) + netCredit(withSystemKey(accounts, 'sales_returns'))
  return {
    rows,
    revenueCents,
    expenseCents,
    cogsCents,
    salesRevenueCents,
    otherIncomeCents: revenueCents - salesRevenueCents,
    grossProfitCents: salesRevenueCents - cogsCents,
    netProfitCents: revenueCents - expenseCents,
  }
}
