/*
 * Reads one account's lines in a period, with the balance before them, after each of them and at
 * the end. The opening sum is a query of its own and also a part of the query for the lines, so
 * each running balance starts from it. Window and result are sorted alike, by date and then seq,
 * which makes the last row's balance the closing one.
 */
import { and, asc, eq, lt, sql } from 'drizzle-orm'
import type { AccountLedger } from '#contract/accounting-statements.ts'
import type { MayBePacked } from '#contract/channel.ts'
import { notFound } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { type Db, packed } from '#main/runtime/index.ts'
import type { Period } from '../calendar.ts'
import { accounts, journalEntries, journalLines } from '../tables.ts'
import { inPeriod } from './account-sums.ts'

const { seq, accountId, entryDate, debitCents, creditCents, memo } = journalLines
/**
 * A plain total for the opening, and a running one where OVER follows it. Debits count as positive
 * whatever the account's normal side: after an opening of 500, a debit of 200 and a credit of 50
 * give 700 and 650.
 */
const sumOfLines = sql`sum(${debitCents} - ${creditCents})`

/** The lines of one account. SQLite adds up the running balance: a year of the cash account has 150,000 lines. */
export async function accountLedger(db: Db, id: string, period: Period): Promise<MayBePacked<AccountLedger>> {
  // without a beginning, nothing is before it
  const opening = db
    .select({ cents: sql<number>`ifnull(${sumOfLines}, 0)` })
    .from(journalLines)
    .where(and(eq(accountId, id), lt(entryDate, period.from ?? '')))
  const { code, nameAr, nameEn, normalSide } = accounts
  const { number, description, sourceType } = journalEntries
  const [[account], [before], rows] = await db.readApart(
    db
      .select({ id: accounts.id, code, nameAr, nameEn, normalSide })
      .from(accounts)
      .where(eq(accounts.id, id)),
    opening,
    packed(
      db
        .select({
          entryNumber: number,
          date: entryDate,
          description,
          sourceType,
          memo,
          debitCents,
          creditCents,
          runningCents: sql<number>`${opening} + ${sumOfLines}
          OVER (ORDER BY ${entryDate}, ${seq} ROWS UNBOUNDED PRECEDING)`,
        })
        .from(journalLines)
        .innerJoin(journalEntries, eq(journalEntries.id, journalLines.entryId))
        .where(and(eq(accountId, id), inPeriod(period)))
        .orderBy(asc(entryDate), asc(seq)),
    ),
  )
  // An unknown id would otherwise look like an account with a zero balance and no lines.
  if (!account) throw notFound(accountingMessages.accountUnknown)
  const [last] = rows.slice(rows.length - 1, rows.length)
  const openingCents = before?.cents ?? 0
  // In a period without lines the account closes as it opened.
  return { account, openingCents, closingCents: last?.runningCents ?? openingCents, rows }
}
