import { toAsciiDigits } from '#common/unicode-text.ts'
import { refusal } from '#contract/domain-error.ts'
import { backupMessages } from '#contract/messages/backup-messages.ts'
import { nowMs } from '#main/runtime/index.ts'

const DAY_MS = 86_400_000
/** More than the busiest shop gives. */
const INVOICES_A_DAY = 2000
const SMALLEST_GAP = 10_000
/** A typed number still further above is a slip of the finger. */
const FURTHEST_GAPS = 10

export interface KnownInvoice {
  readonly number: number
  /** As it stands on the paper. */
  readonly text: string
  /** When it was the last one. */
  readonly at: string
  /** How many gaps the shop may have left after this number already; each is as wide as the next. */
  readonly gapsLeft?: number
}

/**
 * The number above which a shop goes on that lost its own counter. `typed` is what somebody read off the last invoice;
 * null if nobody knows it, which leaves a gap that no shop fills in the time since.
 */
export function lastInvoiceAfter(known: KnownInvoice, typed: string | null): number {
  const days = Math.ceil((nowMs() - Date.parse(known.at)) / DAY_MS)
  const gap = Math.max(SMALLEST_GAP, days * INVOICES_A_DAY)
  if (typed === null) return known.number + gap * (1 + (known.gapsLeft ?? 0))

  const about = { detail: known.text, field: 'lastInvoiceNumber' } as const
  const digits = /(\d+)\D*$/.exec(toAsciiDigits(typed).replace(/[,\u066c]/g, ''))?.[1]
  if (!digits) throw refusal(backupMessages.lastInvoiceNeeded, about)
  const number = Number(digits)
  if (number < known.number) throw refusal(backupMessages.lastInvoiceTooLow, about)
  if (number > known.number + gap * FURTHEST_GAPS) throw refusal(backupMessages.lastInvoiceTooHigh, about)
  return number
}
