/*
 * Lays out the income statement from sales down to net profit. The rows of the answer are split by
 * type and system key into sales, other income and expenses, and each group keeps its order.
 * Subtotals and the net profit are taken from the answer, so a row in the wrong group would leave
 * the sums as they are but stand in the wrong place.
 */
import type { IncomeRow, IncomeStatement } from '#contract/accounting-statements.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import { accountName, type Translate } from '../names.ts'
import { periodText } from '../period.ts'
import { amounts, columnsOf, type Statement, type StatementRow } from './statement.ts'

/**
 * Returns belong with sales, above the revenue total; other revenue stands below the gross profit.
 */
const isSales = ({ systemKey }: IncomeRow): boolean =>
  systemKey === 'sales_revenue' || systemKey === 'sales_returns'

/** Sales, costs and other income stand above what they add up to; costs are negative. */
export function incomeStatement(income: IncomeStatement, asked: Filter, t: Translate): Statement {
  const total = (name: string, cents: number): StatementRow => ({
    cells: [name, ...amounts(cents)],
    look: 'total',
  })
  // An expense of 12500 cents shows as -12500. Subtracting from 0 keeps a zero plain, where a
  // minus sign in front would give -0.
  const cost = (name: string, cents: number): StatementRow => ({
    cells: [name, ...amounts(0 - cents)],
    look: 'cost',
  })
  const earned = (row: IncomeRow): StatementRow => ({
    cells: [accountName(row, t), ...amounts(row.amountCents)],
  })
  const revenue = income.rows.filter(({ type }) => type === 'revenue')
  // The cost of goods sold is left out because it has its own line above the gross profit;
  // otherwise it would show twice.
  const expenses = income.rows.filter(({ type, systemKey }) => type === 'expense' && systemKey !== 'cogs')
  return {
    title: t(accounting.repIncome),
    subtitle: periodText(asked, t),
    fileName: 'income-statement',
    sheets: [
      {
        columns: columnsOf(t, [accounting.account], [common.amount]),
        rows: [
          ...revenue.filter(isSales).map(earned),
          total(t(common.revenue), income.salesRevenueCents),
          cost(t(accounting.cogs), income.cogsCents),
          total(t(accounting.grossProfit), income.grossProfitCents),
          ...revenue.filter(row => !isSales(row)).map(earned),
          ...expenses.map(row => cost(accountName(row, t), row.amountCents)),
        ],
        footer: [t(accounting.netProfit), ...amounts(income.netProfitCents)],
      },
    ],
  }
}
