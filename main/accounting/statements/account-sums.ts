import { and, eq, gte, lte, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import type { AccountType } from '#contract/accounting-results.ts'
import type { NamedAccount } from '#contract/accounting-statements.ts'
import { localDayText, type Reader } from '#main/runtime/index.ts'
import { type Period, startOf } from '../calendar.ts'
import type { SystemKey } from '../chart/default-chart.ts'
import { NORMAL_SIDE } from '../chart/system-keys.ts'
import { readAccountingSettings } from '../journal/books.ts'
import { accounts, journalLines } from '../tables.ts'

export interface AccountSums {
  readonly account: NamedAccount
  readonly type: AccountType
  readonly systemKey: string | null
  readonly debitCents: number
  readonly creditCents: number
}

const { id, code, nameAr, nameEn, type, systemKey } = accounts
const { accountId, entryDate, debitCents, creditCents } = journalLines

export const inPeriod = ({ from, to }: Period): SQL | undefined =>
  and(from ? gte(entryDate, from) : undefined, to ? lte(entryDate, to) : undefined)

/** The entries that closed a year or settled VAT of other periods, and those that reversed one of them. */
const SETTLEMENTS = sql`(SELECT "id" FROM "JournalEntry" WHERE "isSettlement" = 1)`

/** Of these, the ones that closed a year: a fine that was paid with the VAT is an expense like any other. */
export const YEAR_CLOSINGS = sql`(
  SELECT "id" FROM "JournalEntry" WHERE "isSettlement" = 1 AND NOT EXISTS (
    SELECT 1 FROM "JournalLine" JOIN "Account" ON "Account"."id" = "accountId"
    WHERE "entryId" = "JournalEntry"."id" AND "systemKey" IN ('vat_output', 'vat_input')))`

const total = (cents: SQLiteColumn) => sql<number>`ifnull(sum(${cents}), 0)`

/**
 * The entries by hand for the days before the books began, and those that reversed one of them. Such an entry names a day
 * and no time, so all of the first day belongs to the books.
 */
function enteredForBefore(db: Reader): SQL {
  const { cutoverAt } = readAccountingSettings(db)
  const firstDay = cutoverAt && startOf(localDayText(cutoverAt))
  // without the hint, SQLite reads all entries
  const before = sql`"JournalEntry" INDEXED BY "JournalEntry_entryDate_idx" WHERE "entryDate" < ${firstDay}`
  return sql`(
    SELECT "id" FROM ${before} UNION SELECT "reversedById" FROM ${before} AND "reversedById" IS NOT NULL)`
}

/** The index hint has SQLite find these few lines by their entries, and not search the whole account for them. */
const totalOf = (entries: SQL, cents: SQLiteColumn, period: Period) => sql<number>`
  (SELECT ${total(cents)} FROM "JournalLine" INDEXED BY "JournalLine_entryId_idx"
   WHERE ${and(sql`"entryId" IN ${entries}`, eq(accountId, id), inPeriod(period))})`

const ofAccount = { account: { accountId: id, code, nameAr, nameEn }, type, systemKey }

const select = (db: Reader, period: Period, sums: Record<'debitCents' | 'creditCents', SQL<number>>) =>
  db
    .select({ ...ofAccount, ...sums })
    .from(accounts)
    .leftJoin(journalLines, and(eq(accountId, id), inPeriod(period)))
    .groupBy(code)
    .orderBy(code)

/** The debits and the credits of every account in the period, by its code. */
export const accountSums = (db: Reader, period: Period) =>
  select(db, period, { debitCents: total(debitCents), creditCents: total(creditCents) })

const sumsWithout = (entries: SQL, db: Reader, period: Period) =>
  select(db, period, {
    debitCents: sql<number>`${total(debitCents)} - ${totalOf(entries, debitCents, period)}`,
    creditCents: sql<number>`${total(creditCents)} - ${totalOf(entries, creditCents, period)}`,
  })

/** Without what would hide the VAT that the period owes. */
export const sumsWithoutSettlements = (db: Reader, period: Period) => sumsWithout(SETTLEMENTS, db, period)

/** Without what would hide what the period earned and spent. */
export const sumsWithoutClosings = (db: Reader, period: Period) => sumsWithout(YEAR_CLOSINGS, db, period)

/** What was entered by hand for the days before the books, unless it settles VAT. */
export function sumsEnteredForBefore(db: Reader, period: Period) {
  const entries = sql`(SELECT * FROM ${enteredForBefore(db)} EXCEPT SELECT * FROM ${SETTLEMENTS})`
  return db
    .select({
      ...ofAccount,
      debitCents: totalOf(entries, debitCents, period),
      creditCents: totalOf(entries, creditCents, period),
    })
    .from(accounts)
}

const union = (some: SQL, others: SQL) => sql`(SELECT * FROM ${some} UNION SELECT * FROM ${others})`

/** For the reports, which have the days before the books from the shop's documents. */
export const sumsForVatReport = (db: Reader, period: Period) =>
  sumsWithout(union(SETTLEMENTS, enteredForBefore(db)), db, period)
export const sumsForProfitReport = (db: Reader, period: Period) =>
  sumsWithout(union(YEAR_CLOSINGS, enteredForBefore(db)), db, period)

// An account that doesn't exist has no movements.
type Movements = Pick<AccountSums, 'debitCents' | 'creditCents'>
export const netDebit = (sums?: Movements): number => (sums?.debitCents ?? 0) - (sums?.creditCents ?? 0)
export const netCredit = (sums?: Movements): number => (sums?.creditCents ?? 0) - (sums?.debitCents ?? 0)

export const withSystemKey = (sums: readonly AccountSums[], key: SystemKey): AccountSums | undefined =>
  sums.find(({ systemKey }) => systemKey === key)

/** Positive on the side where accounts of its type stand, so sales returns and owner drawings are negative. */
export const balanceOf = (sums: AccountSums): number =>
  NORMAL_SIDE[sums.type] === 'debit' ? netDebit(sums) : netCredit(sums)
