import { type AuthDomainError, refusal } from '#contract/domain-error.ts'
import { batchDateFaults } from '#contract/messages/batch-date-messages.ts'
import type { Detail } from '#contract/messages/message.ts'
import { localDay, now, storableDate } from '#main/runtime/index.ts'

// ISO dates only: "01/02/2027" could be January or February
const DAY_OR_MOMENT = /^(\d{4})-(\d{2})-(\d{2})(T.+)?$/
const MAX_BATCH_NUMBER_LENGTH = 60

interface BatchDateTexts {
  readonly producedAt?: string | null
  readonly expiresAt?: string | null
  readonly batchNumber?: string | null
}

interface CheckOptions {
  readonly trackExpiry: boolean
  /** Named in the refusal, where a request holds several products. */
  readonly productName?: Detail
}

export interface BatchDates {
  readonly producedAt: Date | null
  readonly expiresAt: Date | null
  readonly batchNumber: string | null
}

/** A date without a time means the start or the end of that day in the shop's time zone. */
function parseBatchDay(value: string | null | undefined, endOfDay: boolean): Date | null {
  const match = DAY_OR_MOMENT.exec(value?.trim() ?? '')
  if (!match) return null
  const [text, year, month, day, time] = match
  const date = localDay(Number(year), Number(month), Number(day), endOfDay)
  return date && time ? storableDate(new Date(text)) : date
}

/** The dates as they are stored; refuses those that can't be. */
export function checkBatchDates(
  texts: BatchDateTexts,
  { trackExpiry, productName }: CheckOptions,
): BatchDates {
  const producedAt = parseBatchDay(texts.producedAt, false)
  const expiresAt = parseBatchDay(texts.expiresAt, true)
  if (texts.producedAt?.trim() && !producedAt) throw dateRefusal('producedAt', productName)
  if (texts.expiresAt?.trim() && !expiresAt) throw dateRefusal('expiresAt', productName)
  if (trackExpiry && !expiresAt) throw dateRefusal('expiryMissing', productName)
  if (producedAt && producedAt > now()) throw dateRefusal('producedLater', productName)
  if (producedAt && expiresAt && expiresAt <= producedAt) throw dateRefusal('expiresBefore', productName)
  const batchNumber = texts.batchNumber?.trim().slice(0, MAX_BATCH_NUMBER_LENGTH) || null
  return { producedAt, expiresAt, batchNumber }
}

function dateRefusal(fault: keyof typeof batchDateFaults, productName: Detail | undefined): AuthDomainError {
  const { alone, ofProduct } = batchDateFaults[fault]
  return productName ? refusal(ofProduct, { detail: productName }) : refusal(alone)
}
