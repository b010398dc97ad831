/*
 * Books a year's profit or loss to retained earnings, locks the books through its end and
 * remembers the year as closed. The sums come from outside the transaction, along with the highest
 * sequence number of the entries, which later shows whether they are still current. Amounts are
 * debits less credits until the closing lines reverse them, which brings each revenue and expense
 * account to zero. The entry, lock, closed year and audit record share one transaction.
 */
import { and, asc, between, eq, gt, inArray, max, ne, sql } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CloseYearInput } from '#contract/accounting-periods.ts'
import type { YearCloseOutcome } from '#contract/accounting-results.ts'
import { refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { recordChange, storedUserId } from '#main/access/index.ts'
import {
  type Db,
  isoNow,
  keepAnswer,
  prepared,
  type Reader,
  type Slot,
  updateRow,
} from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { monthEnd, monthStart } from '../calendar.ts'
import { seedChart } from '../chart/seed-chart.ts'
import { accountIdOf, requireEnabled, systemAccounts } from '../journal/books.ts'
import { insertEntry } from '../journal/write-entry.ts'
import { accountingSettings, accounts, journalEntries, journalLines } from '../tables.ts'
import { setLock } from './lock-period.ts'

/**
 * Moves the year's profit into retained earnings, and closes its months that are still open. The sums are read apart,
 * because the till would have to wait for them; only when the year got another entry meanwhile are they read again.
 */
export async function closeYear(
  db: Db,
  { year }: CloseYearInput,
  actor: AuthenticatedUser,
): Promise<YearCloseOutcome> {
  const end = monthEnd(year, 12)
  const [sumsBefore, [last]] = await db.readApart(
    selectSums(db, year),
    db.select({ seq: max(journalEntries.seq) }).from(journalEntries),
  )
  return db.transaction(tx => {
    // Checked only here, since the settings could have changed while the sums were awaited.
    const { lockedThrough, closedYear } = requireEnabled(tx)
    if (end > isoNow()) throw refusal(accountingMessages.yearUnfinished)
    if (closedYear !== null && year <= closedYear) throw refusal(accountingMessages.yearClosedAlready)

    // An entry dated after the year's end leaves the sums valid. If the journal was empty, 0 makes
    // every entry count as newer.
    const isNewer = selectDatesAfter.all(tx, last?.seq ?? 0).some(({ entryDate }) => entryDate <= end)
    const sums = isNewer ? selectSums(tx, year).all() : sumsBefore
    // Revenue is negative in these sums: -10000 of sales with 3500 of expenses and returns gives a
    // profit of 6500.
    const profitCents = sumOf(sums, ({ cents }) => -cents)
    seedChart(tx)
    const retained = { accountId: accountIdOf(systemAccounts(tx), 'retained_earnings'), cents: profitCents }
    // A positive amount is credited and a negative one debited, so sales of -10000 become a debit
    // of 10000. Only retained earnings can be zero here, when the profit is.
    const lines = [...sums, retained]
      .filter(({ cents }) => cents !== 0)
      .map(({ accountId, cents }) => ({
        accountId,
        debitCents: Math.max(-cents, 0),
        creditCents: Math.max(cents, 0),
        memo: `Close ${year}`,
      }))
    if (lines.length > 0)
      insertEntry(tx, {
        date: end,
        description: `Year-end closing ${year}`,
        lines,
        userId: storedUserId(actor),
        sourceType: 'year_close',
        sourceId: String(year),
        isSettlement: true,
      })
    // The lock never moves back: if February of the next year is closed already, it stays there.
    if (lockedThrough === null || lockedThrough < end) setLock(tx, end)
    // Set even when no entry was posted, as nothing else would show that such a year is closed.
    updateRow(tx, accountingSettings, ONLY_ROW, { closedYear: year })
    const outcome = { year, profitCents, entryPosted: lines.length > 0 }
    recordChange(tx, {
      actor,
      action: 'accounting.year.close',
      entity: 'Accounting',
      entityId: String(year),
      newValue: outcome,
    })
    return keepAnswer(tx, outcome)
  })
}

/** What each revenue and expense account holds of the year, as debits less credits. */
function selectSums(db: Reader, year: number) {
  const { accountId, entryDate, debitCents, creditCents } = journalLines
  const cents = sql<number>`sum(${debitCents}) - sum(${creditCents})`
  // Accounts that come out even are left out, as they need no closing line.
  return db
    .select({ accountId, cents })
    .from(journalLines)
    .innerJoin(accounts, eq(accounts.id, accountId))
    .where(
      and(
        inArray(accounts.type, ['revenue', 'expense']),
        between(entryDate, monthStart(year, 1), monthEnd(year, 12)),
      ),
    )
    .groupBy(accountId)
    .having(ne(cents, 0))
    .orderBy(asc(accounts.code))
}

const selectDatesAfter = prepared((db, seq: Slot<number>) =>
  db.select({ entryDate: journalEntries.entryDate }).from(journalEntries).where(gt(journalEntries.seq, seq)),
)
