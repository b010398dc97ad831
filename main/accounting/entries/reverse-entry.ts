import { asc, eq } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { ReverseEntryInput } from '#contract/accounting-entries.ts'
import type { JournalEntrySummary } from '#contract/accounting-results.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { recordChange, storedUserId } from '#main/access/index.ts'
import { type Db, findRow, isoNow, keepAnswer, prepared, type Slot, updateRow } from '#main/runtime/index.ts'
import { hasEntry, insertEntry } from '../journal/write-entry.ts'
import { journalEntries, journalLines } from '../tables.ts'
import { entrySummary } from './entry-summaries.ts'
import { whyNotReversed } from './why-not-reversed.ts'

/** Debits and credits change places. */
const selectMirrored = prepared((db, entryId: Slot<string>) => {
  const { accountId, debitCents, creditCents, memo, partyType, partyId, costCenterId, seq } = journalLines
  return db
    .select({
      accountId,
      memo,
      partyType,
      partyId,
      costCenterId,
      debitCents: creditCents,
      creditCents: debitCents,
    })
    .from(journalLines)
    .where(eq(journalLines.entryId, entryId))
    .orderBy(asc(seq))
})

/**
 * Undoes an entry of whatever kind by its mirror image, dated now. Its document, asset or year stays as it is. When a
 * reversal is undone, the entry that it had reversed counts again.
 */
export function reverseEntry(
  db: Db,
  { entryId, reason }: ReverseEntryInput,
  actor: AuthenticatedUser,
): JournalEntrySummary {
  return db.transaction(tx => {
    const entry = findRow(tx, journalEntries, entryId)
    if (!entry) throw notFound(accountingMessages.entryUnknown)
    const reversed = entry.reversesId ? findRow(tx, journalEntries, entry.reversesId) : undefined
    const problem = whyNotReversed({ ...entry, reversedSource: reversed?.sourceType ?? null })
    if (problem) throw refusal(problem)

    const reversalId = insertEntry(tx, {
      date: isoNow(),
      description: `Reversal of #${entry.number}${reason && `: ${reason}`}`,
      sourceType: 'reversal',
      // a source has one entry of each type, and this one may have been reversed before
      sourceId: hasEntry(tx, 'reversal', entryId) ? null : entryId,
      reversesId: entryId,
      userId: storedUserId(actor),
      isSettlement: entry.isSettlement,
      lines: selectMirrored.all(tx, entryId),
    })
    updateRow(tx, journalEntries, entryId, { reversedById: reversalId })
    if (reversed) updateRow(tx, journalEntries, reversed.id, { reversedById: null })
    recordChange(tx, {
      actor,
      action: 'accounting.entry.reverse',
      entity: 'JournalEntry',
      entityId: entryId,
      newValue: { reversalId, reason },
    })
    return keepAnswer(tx, entrySummary(tx, reversalId))
  })
}
