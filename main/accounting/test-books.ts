/*
 * Renders the journal as plain strings, so that a test can compare whole entries with expected
 * text. One query yields a row for each journal line, and the rows are then grouped by entry
 * number.
 */
import { asc, eq } from 'drizzle-orm'
import type { Db } from '#main/runtime/index.ts'
import { accounts, journalEntries, journalLines } from './tables.ts'

/** Every entry as one text, oldest first: `Sale INV-000001: cash 2300, sales_revenue -2000, vat_output -300`. */
export const entriesOf = (db: Db): string[] => {
  const { key, code } = { key: accounts.systemKey, code: accounts.code }
  const rows = db
    .select({
      number: journalEntries.number,
      description: journalEntries.description,
      key,
      code,
      debit: journalLines.debitCents,
      credit: journalLines.creditCents,
    })
    .from(journalLines)
    .innerJoin(journalEntries, eq(journalEntries.id, journalLines.entryId))
    .innerJoin(accounts, eq(accounts.id, journalLines.accountId))
    .orderBy(asc(journalEntries.number), asc(journalLines.seq))
    .all()
  // Debits come out positive and credits negative. An account without a system key is shown by its
  // code.
  const lineOf = ({ key, code, debit, credit }: (typeof rows)[number]) => `${key ?? code} ${debit - credit}`
  // The groups keep the order in which the query first yields their numbers.
  return [...Map.groupBy(rows, ({ number }) => number).values()].map(
    lines => `${lines[0]?.description}: ${lines.map(lineOf).join(', ')}`,
  )
}
