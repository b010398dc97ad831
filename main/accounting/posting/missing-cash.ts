import { shifts } from '#main/cashdesk/tables.ts'
import { findRow, isoNow, type Tx } from '#main/runtime/index.ts'
import { readAccountingSettings, systemAccounts } from '../journal/books.ts'
import { missingCashDraft } from '../journal/money-drafts.ts'
import { postDraft } from '../journal/post-draft.ts'
import { hasEntry } from '../journal/write-entry.ts'
import { pendingPostings } from '../tables.ts'
import { overOrShort } from './over-or-short.ts'

interface MissingCash {
  /** Of what was handed over without it. */
  readonly id: string
  readonly cents: number
  /** A sale whose payment was cash, and is card by now. */
  readonly saleId?: string | undefined
  /** A shift that was counted with the cash, and by how much its difference has changed without it. */
  readonly counted?: { readonly shiftId: string; readonly cents: number } | undefined
}

/** Corrects what the books have of cash that was never taken. What still waits for its entry is posted right by itself. */
export function postMissingCash(tx: Tx, { id, cents, saleId, counted }: MissingCash): void {
  const isSalePosted = saleId !== undefined && hasEntry(tx, 'sale', saleId)
  const correctCents = counted && isCountPosted(tx, counted.shiftId) ? overOrShort(tx, counted.shiftId) : null
  const draft = missingCashDraft({
    byCardCents: isSalePosted ? cents : 0,
    ...(counted && correctCents !== null && { correctCents, postedCents: correctCents - counted.cents }),
  })
  postDraft(tx, systemAccounts(tx), draft, { sourceType: 'cash_tx', sourceId: id, date: isoNow() })
}

/** Also where the count had nothing to post. */
function isCountPosted(tx: Tx, shiftId: string): boolean {
  const { enabled, cutoverAt } = readAccountingSettings(tx)
  const closedAt = findRow(tx, shifts, shiftId)?.closedAt ?? ''
  return enabled && closedAt >= (cutoverAt ?? '') && !findRow(tx, pendingPostings, shiftId)
}
