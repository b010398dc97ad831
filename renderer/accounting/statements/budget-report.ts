/*
 * Sets the budget of each account beside its actual amount and the variance, all as the report
 * gives them. The footer compares the two profits in a single row.
 */
import type { BudgetReport } from '#contract/accounting-statements.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import { codeAndName, type Translate } from '../names.ts'
import { amounts, columnsOf, type Statement } from './statement.ts'

export function budgetReport(report: BudgetReport, asked: Filter, t: Translate): Statement {
  const { budgetYear, budgetMonth } = asked
  // Stands alone when no month is chosen. For month 3 of 2026 the subtitle has the year with 2026,
  // a dash, and the month with 3.
  const year = `${t(accounting.year)} ${budgetYear}`
  // The footer's label names both profits, in the order of their columns; its last cell is null
  // because no variance of the profits is given.
  return {
    title: t(accounting.repBudget),
    subtitle: budgetMonth ? `${year} — ${t(accounting.month)} ${budgetMonth}` : year,
    fileName: 'budget-vs-actual',
    sheets: [
      {
        columns: columnsOf(
          t,
          [accounting.account],
          [accounting.budget, accounting.actual, accounting.variance],
        ),
        rows: report.rows.map(row => ({
          cells: [codeAndName(row, t), ...amounts(row.budgetCents, row.actualCents, row.varianceCents)],
        })),
        footer: [
          `${t(accounting.budgetProfit)} / ${t(accounting.actualProfit)}`,
          ...amounts(report.budgetProfitCents, report.actualProfitCents),
          null,
        ],
      },
    ],
  }
}
