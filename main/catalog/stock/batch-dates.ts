import { batchDateFaults } from '#contract/messages/batch-date-messages.ts'
import { localDay, now, storableDate } from '#main/runtime/index.ts'

// ISO dates only: "01/02/2027" could be January or February
const DAY_OR_MOMENT = /^(\d{4})-(\d{2})-(\d{2})(T.+)?$/
const LONGEST_BATCH_NUMBER = 60

interface BatchDateTexts {
  readonly producedAt?: string | null
  readonly expiresAt?: string | null
  readonly batchNumber?: string | null
}

interface CheckOptions {
  readonly trackExpiry: boolean
  /** Named in the refusal, where a request holds several products. */
  readonly productName?: string
}

export interface BatchDates {
  readonly producedAt: Date | null
  readonly expiresAt: Date | null
  readonly batchNumber: string | null
}

type BatchDatesResult =
  { readonly ok: true; readonly value: BatchDates } | { readonly ok: false; readonly error: string }

/** A date without a time means the start or the end of that day in the shop's time zone. */
function parseBatchDay(value: string | null | undefined, endOfDay: boolean): Date | null {
  const match = DAY_OR_MOMENT.exec(value?.trim() ?? '')
  if (!match) return null
  const [text, year, month, day, time] = match
  const date = localDay(Number(year), Number(month), Number(day), endOfDay)
  return date && time ? storableDate(new Date(text)) : date
}

/** Returns the error message instead of throwing: the caller chooses the kind of error. */
export function checkBatchDates(
  texts: BatchDateTexts,
  { trackExpiry, productName }: CheckOptions,
): BatchDatesResult {
  const producedAt = parseBatchDay(texts.producedAt, false)
  const expiresAt = parseBatchDay(texts.expiresAt, true)
  const refuse = (fault: keyof typeof batchDateFaults): BatchDatesResult => ({
    ok: false,
    error: `${batchDateFaults[fault].en}${productName ? ` (${productName})` : ''}.`,
  })
  if (texts.producedAt?.trim() && !producedAt) return refuse('producedAt')
  if (texts.expiresAt?.trim() && !expiresAt) return refuse('expiresAt')
  if (trackExpiry && !expiresAt) return refuse('expiryMissing')
  if (producedAt && producedAt > now()) return refuse('producedLater')
  if (producedAt && expiresAt && expiresAt <= producedAt) return refuse('expiresBefore')
  const batchNumber = texts.batchNumber?.trim().slice(0, LONGEST_BATCH_NUMBER) || null
  return { ok: true, value: { producedAt, expiresAt, batchNumber } }
}
