/*
 * Shows a page of journal entries as one table, or a notice naming the period when there are none.
 * Each entry becomes a block of its own: a heading row with the EntryStrip, then a row for each
 * line with its account, debit and credit. `books` is only passed through to the strip, where the
 * actions are.
 */
import { BookOpen } from 'lucide-react'
import type { JournalEntrySummary, JournalLineSummary, JournalPage } from '#contract/accounting-results.ts'
import { DataTable, DataTableCell, DataTableHead, TableArea } from '#renderer/ui/data-table.tsx'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useT } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import type { Books } from '../books.ts'
import { codeAndName, entryText } from '../names.ts'
import { periodText } from '../period.ts'
import { moneyOrBlank } from '../riyals.ts'
import type { ContentProps } from '../view.tsx'
import { EntryStrip } from './entry-strip.tsx'

/** One table for all entries, so that their amounts stand in the same columns. */
export function JournalEntries({ answer: { items }, asked, books }: ContentProps<JournalPage>) {
  const t = useT()
  // The hint is built from `asked`, the filter behind this answer, so it names the period that was
  // searched.
  if (items.length === 0)
    return <EmptyState icon={<BookOpen />} title={t(accounting.noRows)} hint={periodText(asked, t)} />
  return (
    <TableArea className="grow">
      <DataTable minWidth={640}>
        <thead>
          <tr>
            <DataTableHead>{t(accounting.account)}</DataTableHead>
            <DataTableHead kind="money" className="w-36">
              {t(accounting.debit)}
            </DataTableHead>
            <DataTableHead kind="money" className="w-36">
              {t(accounting.credit)}
            </DataTableHead>
          </tr>
        </thead>
        {items.map(entry => (
          <EntryBlock key={entry.id} entry={entry} books={books} />
        ))}
      </DataTable>
    </TableArea>
  )
}

interface EntryBlockProps {
  readonly entry: JournalEntrySummary
  readonly books: Books
}

/**
 * Each entry has its own tbody, of which a table may hold several. That is what `scope="rowgroup"`
 * relies on: the heading cell then applies to the lines of this entry alone. Its colSpan of 3 has
 * to match the number of columns in the table's head. The label repeats number and text, so that a
 * screen reader can name the group.
 */
function EntryBlock({ entry, books }: EntryBlockProps) {
  const t = useT()
  return (
    <tbody aria-label={`#${entry.number} ${entryText(entry, t)}`}>
      <tr>
        <th scope="rowgroup" colSpan={3} className="border-y bg-surface px-4 py-1 text-start font-normal">
          <EntryStrip entry={entry} books={books} />
        </th>
      </tr>
      {entry.lines.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the lines of an entry never change
        <LineRow key={index} line={line} />
      ))}
    </tbody>
  )
}

/**
 * One side of a posting. Both amounts go through moneyOrBlank, each in its own column, so debit
 * and credit stay aligned across entries.
 */
function LineRow({ line }: { readonly line: JournalLineSummary }) {
  const t = useT()
  // The fields are renamed to the names that codeAndName expects, so that a line can be passed to
  // it like an account. The text may mix a code with a name in either direction, hence the `bdi`
  // around it.
  const { accountCode: code, accountNameAr: nameAr, accountNameEn: nameEn, debitCents, creditCents } = line
  return (
    <tr className="*:border-b-0! *:py-1">
      <DataTableCell>
        <bdi>{codeAndName({ code, nameAr, nameEn }, t)}</bdi>
      </DataTableCell>
      <DataTableCell kind="money">{moneyOrBlank(debitCents)}</DataTableCell>
      <DataTableCell kind="money">{moneyOrBlank(creditCents)}</DataTableCell>
    </tr>
  )
}
