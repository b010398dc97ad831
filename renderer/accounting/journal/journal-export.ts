/*
 * Turns the journal of a period into one table for export. readEntries collects the entries page
 * by page through a function that the caller supplies, so it knows nothing of the period or the
 * request behind it. journalExport then flattens these entries into rows, one for each line, and
 * adds up both sides for the footer. The limit on rows is only looked at while reading;
 * journalExport writes whatever it is given.
 */
import { fromCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import type { JournalEntrySummary, JournalPage } from '#contract/accounting-results.ts'
import { type Cell, type ExportTable, MAX_ROWS } from '#contract/table-export.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDate } from '#renderer/ui/format-date.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import { codeAndName, entryText, type Translate } from '../names.ts'
import { periodText } from '../period.ts'
import { amountsOrBlank } from '../statements/statement.ts'

/** The largest that the request allows. */
const PAGE_SIZE = 200

/**
 * Pages count from 1. The caller binds the period into this function, and it has to stay the same
 * for all calls, or the pages wouldn't fit together.
 */
type ReadPage = (paging: { page: number; pageSize: number }) => Promise<JournalPage>

/** Reads all entries of a period, or more than an export holds. */
export async function readEntries(readPage: ReadPage): Promise<JournalEntrySummary[]> {
  // by id: a posting meanwhile pushes entries that were read already onto the next page
  const entries = new Map<string, JournalEntrySummary>()
  // No end condition here, as the total is known only from an answer; the return below ends the
  // loop.
  for (let page = 1; ; page++) {
    const { items, total, pageSize } = await readPage({ page, pageSize: PAGE_SIZE })
    for (const entry of items) entries.set(entry.id, entry)
    const read = [...entries.values()]
    // The size comes from the answer, not from PAGE_SIZE. With 450 entries and pages of 200, the
    // third page ends it, as 600 >= 450; with none, the first does. Lines are counted rather than
    // entries because each becomes a row, and nothing is cut off when the limit is passed.
    if (page * pageSize >= total || sumOf(read, ({ lines }) => lines.length) > MAX_ROWS) return read
  }
}

/** One row for each line; what the lines of an entry share stands in the first. */
export function journalExport(
  entries: readonly JournalEntrySummary[],
  asked: Filter,
  t: Translate,
): ExportTable {
  // An entry of three lines gives three rows, the last two beginning with four nulls, which keep
  // the account and the amounts under their columns. An entry without lines gives no row.
  const rows = entries.flatMap(entry =>
    entry.lines.map(
      ({ accountCode, accountNameAr, accountNameEn, debitCents, creditCents }, index): Cell[] => [
        ...(index === 0
          ? [entry.number, formatDate(entry.entryDate), entryText(entry, t), entry.reference]
          : [null, null, null, null]),
        codeAndName({ code: accountCode, nameAr: accountNameAr, nameEn: accountNameEn }, t),
        ...amountsOrBlank(debitCents, creditCents),
      ],
    ),
  )
  // Adds whole cents and converts once at the end, so no fractions add up on the way.
  const totalOf = (side: 'debitCents' | 'creditCents') =>
    fromCents(sumOf(entries, ({ lines }) => sumOf(lines, line => line[side])))
  return {
    title: t(accounting.tabJournal),
    subtitle: periodText(asked, t),
    fileName: 'journal',
    sections: [
      {
        columns: [
          { label: t(accounting.number), kind: 'number' },
          { label: t(common.date), kind: 'date' },
          { label: t(accounting.description_) },
          { label: t(accounting.ref) },
          { label: t(accounting.account) },
          { label: t(accounting.debit), kind: 'money' },
          { label: t(accounting.credit), kind: 'money' },
        ],
        rows,
        footer: [null, null, null, null, t(common.total), totalOf('debitCents'), totalOf('creditCents')],
      },
    ],
  }
}
