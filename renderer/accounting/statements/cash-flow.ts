/*
 * Lays out the cash flow from the opening to the closing balance. Between them stands a block for
 * each category, with its net amount first and its sources below, and then the net change. Each
 * row has four cells, where a source fills inflow and outflow and a sum fills only the last. The
 * sums come from the answer.
 */
import type { CashFlow } from '#contract/accounting-statements.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import { sourceName, type Translate } from '../names.ts'
import { periodText } from '../period.ts'
import { amounts, amountsOrBlank, columnsOf, type Statement, type StatementRow } from './statement.ts'

/**
 * Pairs a category with the field of its net amount. The first word is used twice, to find the
 * rows and to find the label, so it must match both.
 */
const CATEGORIES = [
  ['operating', 'operatingCents'],
  ['investing', 'investingCents'],
  ['financing', 'financingCents'],
] as const

export function cashFlow(flow: CashFlow, asked: Filter, t: Translate): Statement {
  // The two nulls skip inflow and outflow, which puts the amount under the total.
  const sum = (name: string, cents: number) => [name, null, null, ...amounts(cents)]
  // A category without rows still shows its net amount. A row whose category isn't in CATEGORIES
  // would not appear.
  const category = ([id, net]: (typeof CATEGORIES)[number]): StatementRow[] => [
    { cells: sum(t(accounting[id]), flow[net]), look: 'group' },
    ...flow.rows
      .filter(({ category }) => category === id)
      .map(
        ({ sourceType, inflowCents, outflowCents }): StatementRow => ({
          cells: [sourceName(sourceType, t), ...amountsOrBlank(inflowCents, outflowCents), null],
          look: 'detail',
        }),
      ),
  ]
  return {
    title: t(accounting.repCashFlow),
    subtitle: periodText(asked, t),
    fileName: 'cash-flow',
    isBalanced: flow.reconciles,
    sheets: [
      {
        columns: columnsOf(t, [accounting.source], [accounting.inflow, accounting.outflow, common.total]),
        rows: [
          { cells: sum(t(accounting.opening_), flow.openingCents), look: 'total' },
          ...CATEGORIES.flatMap(category),
          { cells: sum(t(accounting.netChange), flow.netChangeCents), look: 'total' },
        ],
        footer: sum(t(accounting.closingCash), flow.closingCents),
      },
    ],
  }
}
