/*
 * Closes months and opens them again by moving the single lock of the books, and keeps a history
 * of both. The lock decides what is closed; the history only records it, so a month can be locked
 * without a record of its own. Reopening works backwards from the lock, one month at a time, until
 * it meets a year's closing entry or the start of the books. Each change runs in one transaction
 * with its audit record.
 */
import { and, desc, eq, isNull, sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CloseMonthInput, ReopenMonthInput } from '#contract/accounting-periods.ts'
import type { AccountingStatus, MonthCloseSummary } from '#contract/accounting-results.ts'
import { refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { recordChange, storedUserId } from '#main/access/index.ts'
import { type Db, insertRow, isoNow, keepAnswer, type Reader, updateRow } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { monthEnd } from '../calendar.ts'
import { requireEnabled } from '../journal/books.ts'
import { readStatus } from '../status.ts'
import { accountingSettings, journalEntries, periodCloses } from '../tables.ts'
import { setLock } from './lock-period.ts'

const MAX_SHOWN = 60

/** Closes the month and all before it. The one in which the books began can be closed too. */
export function closeMonth(db: Db, input: CloseMonthInput, actor: AuthenticatedUser): AccountingStatus {
  const { year, month } = input
  const end = monthEnd(year, month)
  return db.transaction(tx => {
    const { cutoverAt, lockedThrough } = requireEnabled(tx)
    if (end > isoNow()) throw refusal(accountingMessages.monthUnfinished)
    // A month that began before the books did passes, as long as it ends on or after their start.
    if (cutoverAt && end < cutoverAt) throw refusal(accountingMessages.monthBeforeStart)
    if (lockedThrough && end <= lockedThrough) throw refusal(accountingMessages.monthClosedAlready)
    // Only the month asked for gets a record, even if the lock moves over several.
    insertRow(tx, periodCloses, { year, month, closedByUserId: storedUserId(actor) })
    setLock(tx, end)
    recordChange(tx, {
      actor,
      action: 'accounting.month.close',
      entity: 'Accounting',
      entityId: monthText(year, month),
      newValue: { year, month },
    })
    return keepAnswer(tx, readStatus(tx))
  })
}

/** Opens the last closed month again, however it was closed. A year with a closing entry stays closed. */
export function reopenMonth(
  db: Db,
  { reason }: ReopenMonthInput,
  actor: AuthenticatedUser,
): AccountingStatus {
  return db.transaction(tx => {
    const { cutoverAt, lockedThrough, closedYear } = requireEnabled(tx)
    if (!lockedThrough) throw refusal(accountingMessages.noMonthClosed)
    const lock = new Date(lockedThrough)
    // The month is read in local time: 2026-12-31T20:59:59.999Z is still December in Riyadh. A
    // lock in the middle of a month counts as that month.
    const [year, month] = [lock.getFullYear(), lock.getMonth() + 1]
    const closing = lastYearClosing(tx)
    // Only a closing entry blocks reopening, not the closed year in the settings.
    if (closing && lockedThrough <= closing.end)
      throw refusal(accountingMessages.yearOfMonthClosed, { detail: String(closing.year) })

    const reopening = { reopenedAt: isoNow(), reopenedByUserId: storedUserId(actor), reopenReason: reason }
    const closed = tx
      .select({ id: periodCloses.id })
      .from(periodCloses)
      .where(and(eq(periodCloses.year, year), eq(periodCloses.month, month), isNull(periodCloses.reopenedAt)))
      .get()
    // A month locked by a later month, a year or a date may have no open record, so one is added
    // that is closed and reopened at once, with the lock as its closing time.
    if (closed) updateRow(tx, periodCloses, closed.id, reopening)
    else insertRow(tx, periodCloses, { year, month, closedAt: lockedThrough, ...reopening })
    // In January this asks for month 0, which has to mean December of the year before.
    const endBefore = monthEnd(year, month - 1)
    const isBeforeBooks = cutoverAt !== null && endBefore < cutoverAt
    // For books begun on 2026-11-20, reopening November would leave a lock at the end of October,
    // before their start. It is removed instead, unless a closing entry still needs its own year
    // locked.
    setLock(tx, isBeforeBooks ? (closing?.end ?? null) : endBefore)
    // a year without profit or loss has no closing entry, and is open again with its month
    if (closedYear !== null && closedYear >= year)
      updateRow(tx, accountingSettings, ONLY_ROW, { closedYear: closing?.year ?? null })
    recordChange(tx, {
      actor,
      action: 'accounting.month.reopen',
      entity: 'Accounting',
      entityId: monthText(year, month),
      newValue: { reason },
    })
    return keepAnswer(tx, readStatus(tx))
  })
}

/** The last closing entry of a year, which may be one from before the books began. */
function lastYearClosing(db: Reader) {
  // A closing entry has its year as text in the source id. Sorting that as text gives the latest
  // year while all have four digits.
  const { sourceId, entryDate: end, sourceType } = journalEntries
  return db
    .select({ year: sql<number>`CAST(${sourceId} AS INTEGER)`, end })
    .from(journalEntries)
    .where(eq(sourceType, 'year_close'))
    .orderBy(desc(sourceId))
    .limit(1)
    .get()
}

/** The latest first. */
export function listMonthCloses(db: Reader): MonthCloseSummary[] {
  // Records with the same closing time are ordered by sequence, the last inserted first.
  const { id, year, month, closedAt, reopenedAt, reopenReason, seq } = periodCloses
  return db
    .select({ id, year, month, closedAt, reopenedAt, reopenReason })
    .from(periodCloses)
    .orderBy(desc(closedAt), desc(seq))
    .limit(MAX_SHOWN)
    .all()
}

const monthText = (year: number, month: number): string => `${year}-${String(month).padStart(2, '0')}`
