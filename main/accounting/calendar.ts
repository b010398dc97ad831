import type { RangeQuery } from '#contract/accounting.ts'
import { isoNow, localDayText } from '#main/runtime/index.ts'

// Months and years are the shop's own. Stored times are compared as text, so all of these are ISO texts.

/** A period of entry dates. Both ends are included, and an absent one leaves its side open. */
export interface Period {
  readonly from?: string
  readonly to?: string
}

const BARE_DAY = /^(\d{4})-(\d{2})-(\d{2})$/

/** A moment within the day that a request names, or the moment itself. */
function read(text: string, ...timeOfDay: [number, number, number, number]): string {
  const [, year, month, day] = BARE_DAY.exec(text) ?? []
  const date = year ? new Date(Number(year), Number(month) - 1, Number(day), ...timeOfDay) : new Date(text)
  return date.toISOString()
}
export const startOf = (text: string): string => read(text, 0, 0, 0, 0)
export const endOf = (text: string): string => read(text, 23, 59, 59, 999)

/** When something happened: a day means its noon, and today's noon means now while it is still to come. */
export function momentOf(text: string): string {
  const moment = read(text, 12, 0, 0, 0)
  const now = isoNow()
  return now < moment && moment === read(localDayText(now), 12, 0, 0, 0) ? now : moment
}

export const periodOf = ({ from, to }: RangeQuery): Period => ({
  from: from && startOf(from),
  to: to && endOf(to),
})

/** The last millisecond of a month, from 1 to 12. Months beyond them fall into the next years. */
export const monthEnd = (year: number, month: number): string =>
  new Date(year, month, 0, 23, 59, 59, 999).toISOString()

export const monthStart = (year: number, month: number): string => new Date(year, month - 1, 1).toISOString()
