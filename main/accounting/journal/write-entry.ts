/*
 * Stores a journal entry and its lines within the caller's transaction. The entry is checked first
 * against its own sums and then against the lock in the accounting settings, and a refusal is
 * thrown before any row is written. The number is taken from the highest one stored. Whether a
 * source already has an entry can be asked separately; inserting doesn't ask it.
 */
import { and, eq, max } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import type { EntrySource, PartyType } from '#contract/accounting-results.ts'
import { refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { insertRow, newId, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { journalEntries, journalLines } from '../tables.ts'
import { readAccountingSettings } from './books.ts'

export interface EntryLine {
  readonly accountId: string
  readonly debitCents: number
  readonly creditCents: number
  readonly memo?: string | null
  readonly partyType?: PartyType | null
  readonly partyId?: string | null
  readonly costCenterId?: string | null
}

export interface NewEntry {
  readonly date: string
  readonly description: string
  readonly sourceType: EntrySource
  readonly sourceId: string | null
  readonly reversesId?: string
  /** Null for an automatic posting. */
  readonly userId?: string | null
  readonly reference?: string | null
  readonly isSettlement?: boolean
  readonly lines: readonly EntryLine[]
}

const selectLastNumber = prepared(db =>
  db.select({ number: max(journalEntries.number) }).from(journalEntries),
)
const selectBySource = prepared((db, sourceType: Slot<string>, sourceId: Slot<string>) =>
  db
    .select({ id: journalEntries.id })
    .from(journalEntries)
    .where(and(eq(journalEntries.sourceType, sourceType), eq(journalEntries.sourceId, sourceId))),
)

/**
 * With no entries yet, max yields null and the first number is 1. Reading and inserting belong in
 * one transaction, or two entries could take the same number.
 */
export const nextEntryNumber = (db: Reader): number => (selectLastNumber.get(db)?.number ?? 0) + 1

export const hasEntry = (db: Reader, sourceType: EntrySource, sourceId: string): boolean =>
  selectBySource.get(db, sourceType, sourceId) !== undefined

/**
 * Writes a journal entry with its lines, and returns its id. It must balance, and its date must not be locked, unless it
 * closes the year of the locked months.
 */
export function insertEntry(tx: Tx, entry: NewEntry): string {
  const {
    date: entryDate,
    description,
    sourceType,
    sourceId,
    reversesId,
    userId,
    reference,
    isSettlement,
    lines,
  } = entry
  const debits = sumOf(lines, line => line.debitCents)
  const credits = sumOf(lines, line => line.creditCents)
  // Lines that are all zero balance as well, but are refused because the debits must be above 0.
  if (debits !== credits || debits <= 0)
    throw refusal(accountingMessages.notBalanced, { detail: `${debits} vs ${credits}` })
  const { lockedThrough } = readAccountingSettings(tx)
  // Text comparison follows time only while both are ISO strings of the same form in UTC. The
  // locked moment itself still counts as locked.
  const isLocked = lockedThrough !== null && entryDate <= lockedThrough
  if (isLocked && sourceType !== 'year_close') throw refusal(accountingMessages.periodLocked)

  const id = newId()
  insertRow(tx, journalEntries, {
    id,
    number: nextEntryNumber(tx),
    entryDate,
    description,
    sourceType,
    sourceId,
    reversesId,
    createdByUserId: userId,
    reference,
    isSettlement,
  })
  // The date is repeated on each line, so that a year can be summed from the lines without joining
  // their entries.
  for (const line of lines) insertRow(tx, journalLines, { ...line, entryId: id, entryDate })
  return id
}
