import { eq } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import type { BudgetReport } from '#contract/accounting-statements.ts'
import type { Db } from '#main/runtime/index.ts'
import { monthEnd, monthStart } from '../calendar.ts'
import { budgets } from '../tables.ts'
import { balanceOf } from './account-sums.ts'
import { profitAndLoss } from './income-statement.ts'

/** What was to be earned and spent in a month, or in the whole year (month 0), and what really was. */
export async function budgetVsActual(db: Db, year: number, month = 0): Promise<BudgetReport> {
  const period = { from: monthStart(year, month || 1), to: monthEnd(year, month || 12) }
  const [accounts, lines] = await db.readApart(
    profitAndLoss(db, period),
    db
      .select({ accountId: budgets.accountId, month: budgets.month, amountCents: budgets.amountCents })
      .from(budgets)
      .where(eq(budgets.year, year)),
  )
  const linesOf = Map.groupBy(lines, ({ accountId }) => accountId)
  const rows = accounts
    .map(sums => {
      const budgetCents = plannedCents(linesOf.get(sums.account.accountId) ?? [], month)
      const actualCents = balanceOf(sums)
      const { account, type } = sums
      return { ...account, type, budgetCents, actualCents, varianceCents: actualCents - budgetCents }
    })
    .filter(({ budgetCents, actualCents }) => budgetCents !== 0 || actualCents !== 0)
  const profitOf = (amount: 'budgetCents' | 'actualCents') =>
    sumOf(rows, row => (row.type === 'revenue' ? row[amount] : -row[amount]))
  return { rows, budgetProfitCents: profitOf('budgetCents'), actualProfitCents: profitOf('actualCents') }
}

/** The lines are those of one account in one year. The budget of a year goes before those of its months. */
function plannedCents(lines: readonly { month: number; amountCents: number }[], month: number): number {
  const planned = (ofMonth: number) => lines.find(line => line.month === ofMonth)?.amountCents
  if (month === 0) return planned(0) ?? sumOf(lines, ({ amountCents }) => amountCents)
  return planned(month) ?? Math.round((planned(0) ?? 0) / 12)
}
