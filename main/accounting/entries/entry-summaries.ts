/*
 * Builds the summaries of journal entries in two queries, one for the heads and one for the lines,
 * and joins them in memory. selectHeads returns an unfinished query, so a caller can narrow, sort
 * and page it before running it. The rows it yields then go both to selectLinesOf, which takes
 * their ids, and to withLines, which keeps their order.
 */
import { asc, eq, inArray } from 'drizzle-orm'
import { alias } from 'drizzle-orm/sqlite-core'
import { sumOf } from '#common/sum-of.ts'
import type { JournalEntrySummary, JournalLineSummary } from '#contract/accounting-results.ts'
import { mustExist, type Reader } from '#main/runtime/index.ts'
import { accounts, journalAttachments, journalEntries, journalLines } from '../tables.ts'
import { type ReversalState, whyNotReversed } from './why-not-reversed.ts'

type EntryHead = Omit<JournalEntrySummary, 'totalCents' | 'lines' | 'canBeReversed'> & ReversalState

/**
 * The journal joined to itself, so that a head carries the source type of the entry it reverses.
 * The left join leaves null when it reverses none.
 */
const reversed = alias(journalEntries, 'reversed')

/** Entries without their lines. */
export function selectHeads(db: Reader) {
  const { id, number, entryDate, description, sourceType, sourceId } = journalEntries
  const { reversesId, reversedById, reference } = journalEntries
  const { entryId, fileName, mimeType, sizeBytes } = journalAttachments
  return db
    .select({
      id,
      number,
      entryDate,
      description,
      sourceType,
      sourceId,
      reversesId,
      reversedById,
      reversedSource: reversed.sourceType,
      reference,
      attachment: { fileName, mimeType, sizeBytes },
    })
    .from(journalEntries)
    .leftJoin(journalAttachments, eq(entryId, id))
    .leftJoin(reversed, eq(reversed.id, reversesId))
}

export function selectLinesOf(db: Reader, heads: readonly EntryHead[]) {
  const { entryId, accountId, debitCents, creditCents, memo, partyType, partyId, seq } = journalLines
  return db
    .select({
      entryId,
      accountId,
      debitCents,
      creditCents,
      memo,
      partyType,
      partyId,
      accountCode: accounts.code,
      accountNameAr: accounts.nameAr,
      accountNameEn: accounts.nameEn,
    })
    .from(journalLines)
    .innerJoin(accounts, eq(accounts.id, accountId))
    .where(
      inArray(
        entryId,
        heads.map(head => head.id),
      ),
    )
    .orderBy(asc(seq))
}

export function withLines(
  heads: readonly EntryHead[],
  lines: readonly (JournalLineSummary & { entryId: string })[],
): JournalEntrySummary[] {
  // Grouping keeps the order of seq within each entry.
  const linesOf = Map.groupBy(lines, line => line.entryId)
  // reversedSource is split off because it only decides canBeReversed and isn't part of the
  // answer. The total adds up debits alone: a debit of 1150 against credits of 1000 and 150 gives
  // 1150, not 2300.
  return heads.map(({ reversedSource, ...head }) => {
    const own = linesOf.get(head.id) ?? []
    return {
      ...head,
      canBeReversed: whyNotReversed({ ...head, reversedSource }) === undefined,
      totalCents: sumOf(own, line => line.debitCents),
      lines: own.map(({ entryId: _, ...line }) => line),
    }
  })
}

/**
 * Runs both queries synchronously on the reader it is given, so within a transaction it sees rows
 * just written there.
 */
export function entrySummary(db: Reader, entryId: string): JournalEntrySummary {
  const heads = selectHeads(db).where(eq(journalEntries.id, entryId)).all()
  return mustExist(withLines(heads, selectLinesOf(db, heads).all())[0])
}
