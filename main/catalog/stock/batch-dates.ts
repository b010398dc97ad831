const CALENDAR_DAY = /^(\d{4})-(\d{2})-(\d{2})$/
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
  readonly now?: Date
}

export interface BatchDates {
  readonly producedAt: Date | null
  readonly expiresAt: Date | null
  readonly batchNumber: string | null
}

export type BatchDatesResult =
  { readonly ok: true; readonly value: BatchDates } | { readonly ok: false; readonly error: string }

/** A plain day is the shop's own: its first moment, or its last. */
export function parseBatchDay(value: string | null | undefined, endOfDay: boolean): Date | null {
  const text = value?.trim()
  if (!text) return null
  const day = CALENDAR_DAY.exec(text)
  return day ? localDay(Number(day[1]), Number(day[2]), Number(day[3]), endOfDay) : readable(new Date(text))
}

/** Says what is wrong with the dates, in place of failing: the caller knows which error it is. */
export function checkBatchDates(
  texts: BatchDateTexts,
  { trackExpiry, productName, now = new Date() }: CheckOptions,
): BatchDatesResult {
  const producedAt = parseBatchDay(texts.producedAt, false)
  const expiresAt = parseBatchDay(texts.expiresAt, true)
  const refuse = (reason: string): BatchDatesResult => ({
    ok: false,
    error: `${reason}${productName ? ` (${productName})` : ''}.`,
  })
  if (texts.producedAt?.trim() && !producedAt) return refuse('Invalid production date')
  if (texts.expiresAt?.trim() && !expiresAt) return refuse('Invalid expiry date')
  if (trackExpiry && !expiresAt) return refuse('Expiry date is required for this product')
  if (producedAt && producedAt > now) return refuse('Production date cannot be in the future')
  if (producedAt && expiresAt && expiresAt <= producedAt)
    return refuse('Expiry date must be after the production date')
  const batchNumber = texts.batchNumber?.trim().slice(0, LONGEST_BATCH_NUMBER) || null
  return { ok: true, value: { producedAt, expiresAt, batchNumber } }
}

function localDay(year: number, month: number, day: number, endOfDay: boolean): Date | null {
  const date = endOfDay ? new Date(year, month - 1, day, 23, 59, 59, 999) : new Date(year, month - 1, day)
  // 30 February would be a day in March
  return date.getMonth() === month - 1 && date.getDate() === day ? date : null
}

const readable = (date: Date): Date | null => (Number.isNaN(date.getTime()) ? null : date)
