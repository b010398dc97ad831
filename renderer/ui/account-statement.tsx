/*
 * Shows an account statement as three figure cards above a table of its entries, or a message when
 * there are none. The totals and balances arrive ready in `statement`; nothing is added up here.
 * `entryColumns` turns an entry into translated and formatted cells, and depends on the language
 * through `t` alone.
 */
import { useMemo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import { labelAmong } from '#contract/messages/label-among.ts'
import { entryDescriptions, statementLabels } from './account-statement-labels.ts'
import { common } from './common-labels.ts'
import { EmptyState } from './empty-state.tsx'
import { FigureCard } from './figure-card.tsx'
import { formatDateTime } from './format-date.ts'
import { type Label, useT } from './language.ts'
import { ListCard } from './page.tsx'
import { type Column, RecordTable } from './record-table.tsx'

interface StatementEntry {
  readonly id: string
  readonly date: string
  readonly description: string
  readonly debit: number
  readonly credit: number
  /** After this entry. */
  readonly balance: number
}

interface AccountStatementProps {
  readonly statement: {
    readonly entries: readonly StatementEntry[]
    readonly totalDebits: number
    readonly totalCredits: number
    readonly closingBalance: number
  }
}

const ROW_HEIGHT = 40

/** The totals and entries of an account. It fills the height of the flex column that it stands in. */
export function AccountStatement({ statement }: AccountStatementProps) {
  const t = useT()
  // The same column array is handed to the table until `t` changes. `entryColumns` is defined
  // further down, which works because it is called on render, after the module has been evaluated.
  const columns = useMemo(() => entryColumns(t), [t])
  return (
    <>
      <div className="grid grid-cols-3 gap-3">
        {(['totalDebits', 'totalCredits', 'closingBalance'] as const).map(total => (
          <FigureCard key={total} label={t(statementLabels[total])} value={formatMoney(statement[total])} />
        ))}
      </div>
      <ListCard>
        {statement.entries.length > 0 ? (
          <RecordTable rowHeight={ROW_HEIGHT} rows={statement.entries} columns={columns} />
        ) : (
          <EmptyState title={t(statementLabels.noEntries)} />
        )}
      </ListCard>
    </>
  )
}

/**
 * An entry with a debit of 250 and a credit of 0 shows an amount in one column and a dash in the
 * other. The balance doesn't go through this, so a balance of zero appears as an amount.
 */
const moneyOrDash = (amount: number): string => (amount === 0 ? '—' : formatMoney(amount))

const entryColumns = (t: (label: Label) => string): Column<StatementEntry>[] => [
  { title: t(common.date), kind: 'date', width: 164, cell: ({ date }) => formatDateTime(date) },
  {
    title: t(common.description),
    // The description is a plain text, so `labelAmong` has to find a label for it before `t` can
    // choose the language.
    cell: ({ description }) => t(labelAmong(entryDescriptions, description)),
  },
  { title: t(statementLabels.debit), kind: 'money', width: 112, cell: ({ debit }) => moneyOrDash(debit) },
  {
    title: t(statementLabels.creditEntry),
    kind: 'money',
    width: 112,
    cell: ({ credit }) => moneyOrDash(credit),
  },
  { title: t(common.balance), kind: 'money', width: 112, cell: ({ balance }) => formatMoney(balance) },
]
