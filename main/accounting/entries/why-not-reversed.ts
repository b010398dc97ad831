import type { EntrySource } from '#contract/accounting-results.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'

export interface ReversalState {
  readonly reversedById: string | null
  /** Of the entry that this one reverses, if it does. */
  readonly reversedSource: EntrySource | null
}

/**
 * The reversal of an automatic entry can be taken back: most of its accounts are closed to manual entries, so nobody could
 * enter that by hand. After that, the entry itself can be reversed again.
 */
export function whyNotReversed({ reversedById, reversedSource }: ReversalState) {
  if (reversedById) return accountingMessages.alreadyReversed
  if (reversedSource === 'manual' || reversedSource === 'reversal') return accountingMessages.reversalStays
  return undefined
}
