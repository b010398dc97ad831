/*
 * Turns a loaded reconciliation into an export with two sections: the open lines and the past
 * statements. The account and day in the title and subtitle come from the filter, the balances
 * from the view. What is ticked or typed on the page is not included.
 */
import type { ReconciliationView } from '#contract/accounting-results.ts'
import type { ExportTable } from '#contract/table-export.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDate } from '#renderer/ui/format-date.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import { entryText, type Translate } from '../names.ts'
import { dayText } from '../period.ts'
import { moneyOf } from '../riyals.ts'
import { amounts } from '../statements/statement.ts'

export function reconciliationExport(
  view: ReconciliationView,
  { statementAccount, statementDate }: Filter,
  t: Translate,
): ExportTable {
  const account = statementAccount === 'bank' ? accounting.accountBank : accounting.accountCard
  // `as const` keeps each entry a pair of label and text. Without it the two types would merge,
  // and `t(label)` below would no longer be typed correctly.
  const figures = [
    [accounting.statementDate, dayText(statementDate)],
    [accounting.bookBalance, moneyOf(view.bookBalanceCents)],
    [accounting.clearedBalance, moneyOf(view.clearedBalanceCents)],
  ] as const
  // The three figures become one line, in the form "label: value · label: value · label: value".
  // In the history rows `statementDate` is that of the past statement and hides the filter's.
  // Cells follow the order of their section's columns, so a new column needs a cell at the same
  // place in each row.
  return {
    title: `${t(accounting.tabBank)} — ${t(account)}`,
    subtitle: figures.map(([label, value]) => `${t(label)}: ${value}`).join(' · '),
    fileName: 'bank-reconciliation',
    sections: [
      {
        heading: t(accounting.openItems),
        columns: [
          { label: t(common.date), kind: 'date' },
          { label: t(accounting.number), kind: 'number' },
          { label: t(accounting.description_) },
          { label: t(common.balance), kind: 'money' },
        ],
        rows: view.open.map(item => [
          formatDate(item.date),
          item.entryNumber,
          entryText(item, t),
          ...amounts(item.amountCents),
        ]),
      },
      {
        heading: t(accounting.history),
        columns: [
          { label: t(accounting.statementDate), kind: 'date' },
          { label: t(accounting.statementBalance), kind: 'money' },
        ],
        rows: view.history.map(({ statementDate, statementBalanceCents }) => [
          formatDate(statementDate),
          ...amounts(statementBalanceCents),
        ]),
      },
    ],
  }
}
