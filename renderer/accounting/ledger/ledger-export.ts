/*
 * Puts a ledger into lines and those lines into an export table. ledgerLines frames the movements
 * with the opening and closing balances, and the ledger on the screen is built from it as well.
 * ledgerExport turns each line into cells and splits off the last one as the footer, so it depends
 * on the order that ledgerLines gives.
 */
import type { AccountLedger } from '#contract/accounting-statements.ts'
import type { Cell, ExportTable } from '#contract/table-export.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDate } from '#renderer/ui/format-date.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import { accountName, entryText, type Translate } from '../names.ts'
import { periodText } from '../period.ts'
import { amounts, amountsOrBlank } from '../statements/statement.ts'

/** A movement; or, without a date, the balance at one end of the period. */
export interface LedgerLine {
  readonly date?: string
  readonly entryNumber?: number
  readonly description: string
  readonly debitCents?: number
  readonly creditCents?: number
  /**
   * The only amount that each line has: the balance after a movement, or the opening or closing
   * balance itself.
   */
  readonly runningCents: number
}

/**
 * Keep the closing balance last, as ledgerExport takes the last line for its footer.
 */
export const ledgerLines = (
  { openingCents, rows, closingCents }: AccountLedger,
  t: Translate,
): LedgerLine[] => [
  { description: t(accounting.opening), runningCents: openingCents },
  ...rows.map(row => ({ ...row, description: entryText(row, t) })),
  { description: t(accounting.closing), runningCents: closingCents },
]

/**
 * Gives the cells in the order of the columns in ledgerExport; change both together. A missing
 * debit or credit counts as zero.
 */
const cellsOf = (line: LedgerLine): Cell[] => [
  line.date === undefined ? null : formatDate(line.date),
  line.entryNumber ?? null,
  line.description,
  ...amountsOrBlank(line.debitCents ?? 0, line.creditCents ?? 0),
  ...amounts(line.runningCents),
]

export function ledgerExport(ledger: AccountLedger, asked: Filter, t: Translate): ExportTable {
  const { account } = ledger
  // Three movements make five lines: the opening and the movements become four rows, and the
  // closing balance becomes the footer.
  const rows = ledgerLines(ledger, t).map(cellsOf)
  return {
    title: `${t(accounting.tabLedger)} — ${account.code} ${accountName(account, t)}`,
    subtitle: periodText(asked, t),
    fileName: `ledger-${account.code}`,
    sections: [
      {
        columns: [
          { label: t(common.date), kind: 'date' },
          { label: t(accounting.number), kind: 'number' },
          { label: t(accounting.description_) },
          { label: t(accounting.debit), kind: 'money' },
          { label: t(accounting.credit), kind: 'money' },
          { label: t(common.balance), kind: 'money' },
        ],
        rows: rows.slice(0, -1),
        footer: rows.at(-1),
      },
    ],
  }
}
