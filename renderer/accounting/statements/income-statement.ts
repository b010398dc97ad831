import type { IncomeRow, IncomeStatement } from '#contract/accounting-statements.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import { accountName, type Translate } from '../names.ts'
import { periodText } from '../period.ts'
import { amounts, columnsOf, type Statement, type StatementRow } from './statement.ts'

/** Costs are negative, so that the column adds up. */
export function incomeStatement(income: IncomeStatement, asked: Filter, t: Translate): Statement {
  const total = (name: string, cents: number): StatementRow => ({
    cells: [name, ...amounts(cents)],
    look: 'total',
  })
  const cost = (name: string, cents: number): StatementRow => ({
    cells: [name, ...amounts(0 - cents)],
    look: 'cost',
  })
  const revenue = income.rows.filter(({ type }) => type === 'revenue')
  const expenses = income.rows.filter(({ type, systemKey }) => type === 'expense' && systemKey !== 'cogs')
  return {
    title: t(accounting.repIncome),
    subtitle: periodText(asked, t),
    fileName: 'income-statement',
    sheets: [
      {
        columns: columnsOf(t, [accounting.account], [common.amount]),
        rows: [
          ...revenue.map((row: IncomeRow) => ({ cells: [accountName(row, t), ...amounts(row.amountCents)] })),
          total(t(common.revenue), income.revenueCents),
          cost(t(accounting.cogs), income.cogsCents),
          total(t(accounting.grossProfit), income.grossProfitCents),
          ...expenses.map(row => cost(accountName(row, t), row.amountCents)),
        ],
        footer: [t(accounting.netProfit), ...amounts(income.netProfitCents)],
      },
    ],
  }
}
