/*
 * Shows the ledger of one account: a choice of account and period above, a table of movements
 * below. The chosen account and the days live in the shared filter, from which ask builds the
 * request. The answer runs through ledgerLines, which the export uses too, so the screen and the
 * exported table hold the same lines in the same order. Opening and closing balances are ordinary
 * lines without a date, and the columns tell them apart by that.
 */
import { BookOpen } from 'lucide-react'
import { useMemo } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AccountLedger } from '#contract/accounting-statements.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { formatDate } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { Select } from '#renderer/ui/select.tsx'
import { accounting } from '../accounting-labels.ts'
import { codeAndName, type Translate } from '../names.ts'
import { rangeOf } from '../period.ts'
import { PeriodFilter } from '../period-filter.tsx'
import { moneyOf, moneyOrBlank } from '../riyals.ts'
import { type ContentProps, type ControlsProps, view } from '../view.tsx'
import { type LedgerLine, ledgerExport, ledgerLines } from './ledger-export.ts'

/** All movements of one account in the period. */
export const accountLedger = view<AccountLedger | undefined>({
  // With no account chosen the id is empty, and undefined is returned instead of a request;
  // LedgerTable then gets no ledger and shows the prompt.
  ask: filter =>
    filter.ledgerAccountId
      ? ipcClient.accounting.ledger({ accountId: filter.ledgerAccountId, ...rangeOf(filter) })
      : undefined,
  Controls: LedgerControls,
  Content: LedgerTable,
  table: ledgerExport,
})

/**
 * Only postable accounts are offered. The first option has an empty value, so choosing it leads
 * back to the prompt.
 */
function LedgerControls({ books }: ControlsProps) {
  const t = useT()
  const { accounts, filter, setFilter } = books
  return (
    <>
      <Select
        aria-label={t(accounting.account)}
        className="min-w-56"
        options={[
          { value: '', text: t(accounting.chooseAccount) },
          ...accounts
            .filter(({ isPostable }) => isPostable)
            .map(account => ({ value: account.id, text: codeAndName(account, t) })),
        ]}
        value={filter.ledgerAccountId}
        onValueChange={ledgerAccountId => setFilter({ ledgerAccountId })}
      />
      <PeriodFilter books={books} />
    </>
  )
}

/**
 * One fixed height for all rows, handed to the table along with them.
 */
const ROW_HEIGHT = 38

/** A busy account has 150,000 movements a year, so only the rows in view are rendered. */
function LedgerTable({ answer: ledger }: ContentProps<AccountLedger | undefined>) {
  const t = useT()
  // Kept between renders, so the table gets the same column objects until the language function
  // changes.
  const columns = useMemo(() => columnsOf(t), [t])
  // The opening and closing lines have no id of their own, so the position serves as one. That
  // works because the list is rebuilt as a whole and isn't sorted or filtered here.
  const rows = useMemo(
    () => ledger && ledgerLines(ledger, t).map((line, index) => ({ ...line, id: String(index) })),
    [ledger, t],
  )
  // Means that no account is chosen, not that there are no movements: a ledger without any still
  // gives two lines, opening and closing.
  if (!rows) return <EmptyState icon={<BookOpen />} title={t(accounting.chooseAccount)} />
  return <RecordTable rowHeight={ROW_HEIGHT} minWidth={740} rows={rows} columns={columns} />
}

const columnsOf = (t: Translate): Column<LedgerLine>[] => [
  { title: t(common.date), kind: 'date', width: 104, cell: ({ date }) => date && formatDate(date) },
  { title: t(accounting.number), kind: 'numeric', width: 84, cell: ({ entryNumber }) => entryNumber },
  {
    title: t(accounting.description_),
    // Bold marks a line without a date, which is the opening or closing balance.
    cell: ({ date, description }) => (date ? description : <strong>{description}</strong>),
  },
  {
    title: t(accounting.debit),
    kind: 'money',
    width: 128,
    // Blank for zero and also for a missing amount, as on the opening and closing lines.
    cell: ({ debitCents }) => moneyOrBlank(debitCents),
  },
  {
    title: t(accounting.credit),
    kind: 'money',
    width: 128,
    cell: ({ creditCents }) => moneyOrBlank(creditCents),
  },
  {
    title: t(common.balance),
    kind: 'money',
    width: 140,
    // Uses moneyOf, since a balance of zero is a fact worth showing and must not turn blank.
    cell: ({ date, runningCents }) =>
      date ? moneyOf(runningCents) : <strong>{moneyOf(runningCents)}</strong>,
  },
]
