import type { EntrySource } from '#contract/accounting-results.ts'
import type { Tx } from '#main/runtime/index.ts'
import { PNL_KEYS } from '../chart/system-keys.ts'
import { type AccountIds, accountIdOf, readAccountingSettings } from './books.ts'
import type { JournalDraft } from './draft.ts'
import { insertEntry } from './write-entry.ts'

export interface PostingSource {
  readonly sourceType: EntrySource
  readonly sourceId: string
  readonly date: string
}

/** Writes an automatic posting. One that falls into a closed period is dated to the first moment after it. */
export function postDraft(
  tx: Tx,
  accounts: AccountIds,
  draft: JournalDraft | null,
  { sourceType, sourceId, date }: PostingSource,
): void {
  if (!draft) return
  const { lockedThrough, defaultCostCenterId } = readAccountingSettings(tx)
  insertEntry(tx, {
    ...{ sourceType, sourceId, description: draft.description },
    date: lockedThrough !== null && date <= lockedThrough ? momentAfter(lockedThrough) : date,
    lines: draft.lines.map(({ key, debit, credit, memo, partyType, partyId }) => ({
      ...{ accountId: accountIdOf(accounts, key), debitCents: debit, creditCents: credit },
      ...{ memo, partyType, partyId, costCenterId: PNL_KEYS.has(key) ? defaultCostCenterId : null },
    })),
  })
}

export const momentAfter = (time: string): string => new Date(Date.parse(time) + 1).toISOString()
