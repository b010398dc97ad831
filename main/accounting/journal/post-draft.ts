import type { EntrySource } from '#contract/accounting-results.ts'
import type { Tx } from '#main/runtime/index.ts'
import { PNL_KEYS } from '../chart/system-keys.ts'
import { type AccountIds, type AccountingSettings, accountIdOf, readAccountingSettings } from './books.ts'
import type { JournalDraft } from './draft.ts'
import { insertEntry } from './write-entry.ts'

interface PostingSource {
  readonly sourceType: EntrySource
  readonly sourceId: string
  readonly date: string
}

/** Writes an automatic posting, if there is something to post. */
export function postDraft(
  tx: Tx,
  accounts: AccountIds,
  draft: JournalDraft | null,
  { sourceType, sourceId, date }: PostingSource,
): boolean {
  if (!draft) return false
  const settings = readAccountingSettings(tx)
  insertEntry(tx, {
    sourceType,
    sourceId,
    description: draft.description,
    date: openDate(date, settings),
    lines: draft.lines.map(({ key, debit, credit, memo, partyType, partyId }) => ({
      accountId: accountIdOf(accounts, key),
      debitCents: debit,
      creditCents: credit,
      memo,
      partyType,
      partyId,
      costCenterId: PNL_KEYS.has(key) ? settings.defaultCostCenterId : null,
    })),
  })
  return true
}

/**
 * What is posted came after the opening entry, whatever a clock that was set back says. One that falls into a closed
 * period is dated to the first moment after it.
 */
function openDate(date: string, { cutoverAt, lockedThrough }: AccountingSettings): string {
  const known = cutoverAt !== null && date < cutoverAt ? cutoverAt : date
  return lockedThrough !== null && known <= lockedThrough ? momentAfter(lockedThrough) : known
}

export const momentAfter = (time: string): string => new Date(Date.parse(time) + 1).toISOString()
