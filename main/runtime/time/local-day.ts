import { localDayOf } from '#common/local-day-of.ts'

const LAST_STORABLE_MS = Date.parse('9999-12-31T23:59:59.999Z')

/** The first or the last millisecond of a day in the shop's time zone; null if there is no such day. */
export function localDay(year: number, month: number, day: number, endOfDay: boolean): Date | null {
  const date = endOfDay ? new Date(year, month - 1, day, 23, 59, 59, 999) : new Date(year, month - 1, day)
  // `Date` would roll 30 February over into March, and read the year 25 as 1925
  if (date.getFullYear() !== year || date.getMonth() !== month - 1) return null
  // west of Greenwich, 9999-12-31 ("never expires") ends in the year 10000
  return new Date(Math.min(date.getTime(), LAST_STORABLE_MS))
}

/** Null for an invalid date, and for one after the year 9999, where ISO strings no longer sort by time. */
export const storableDate = (date: Date): Date | null =>
  Number.isNaN(date.getTime()) || date.toISOString().length !== 24 ? null : date

/** The day of a stored time in the shop's time zone, as YYYY-MM-DD. */
export const localDayText = (iso: string): string => localDayOf(new Date(iso))
