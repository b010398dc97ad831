import { plainText } from '#common/plain-text.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import { type AskedDay, meantDay } from './meant-day.ts'
import { monthNames } from './month-names.ts'

/** So that a year of the Hijri calendar, such as 1448, is refused. */
export const FIRST_DAY = '1900-01-01'
/** The expiry date of what never expires. */
export const LAST_DAY = '9999-12-31'

const WITHOUT_SEPARATORS = /^(\d\d)(\d\d)(\d{4}|\d\d)?$/
const SEPARATORS = /[^\p{L}\d]+/u
/** Seconds are pasted from lists, and don't count. */
const TIME = /(?:[\s,]+|(?<=\d)t)([01]?\d|2[0-3]):([0-5]\d)(?::[0-5]\d)?$/i

/**
 * The day (`2026-03-05`) that a person means by 5/3/2026, 5.3.26, 05032026, 5 Mar or ٥/٣/٢٠٢٦: always the day first, unless
 * the year is. Undefined for everything else, such as 31/2/2026. A month or year that is left out is that of `held`, or
 * the one that is likely for the day that is asked for.
 */
export function typedDay(text: string, held: string, asked?: AskedDay): string | undefined {
  const plain = plainText(text).replace(TIME, '')
  const parts = WITHOUT_SEPARATORS.exec(plain)?.slice(1) ?? plain.split(SEPARATORS)
  if (parts.length > 3) return undefined
  const [day = '', month, year] = parts[0]?.length === 4 ? parts.toReversed() : parts
  const dayIn = (period: string) => dateOf(day, month ?? period.slice(5, 7), year ?? period.slice(0, 4))
  return asked && year === undefined ? meantDay(dayIn, month === undefined, held, asked) : dayIn(held)
}

function dateOf(day: string, month: string, year: string): string | undefined {
  if (!/^\d\d?$/.test(day) || !/^(\d\d)?\d\d$/.test(year)) return undefined
  const fullYear = year.length === 2 ? `20${year}` : year
  const date = `${fullYear}-${String(monthNumber(month)).padStart(2, '0')}-${day.padStart(2, '0')}`
  return isDay(date) && date >= FIRST_DAY ? date : undefined
}

/** As `typedDay`, with a time (`2026-03-05T14:30`); `timeOfDay` is that of a day without one. */
export function typedMoment(text: string, held: string, timeOfDay: string): string | undefined {
  const plain = toAsciiDigits(text).trim()
  const time = TIME.exec(plain)
  const day = typedDay(plain.slice(0, time?.index), held)
  return day && `${day}T${time ? `${time[1]?.padStart(2, '0')}:${time[2]}` : timeOfDay}`
}

/** 0 for what is no month. The first three letters of its name are enough. */
function monthNumber(text: string): number {
  if (/^\d\d?$/.test(text)) return Number(text)
  if (text.length < 3) return 0
  return 1 + monthNames.findIndex(name => [name.en, name.ar].some(full => plainText(full).startsWith(text)))
}

/** `Date` takes 31 February for 3 March. */
function isDay(date: string): boolean {
  const time = new Date(`${date}T00:00Z`)
  return !Number.isNaN(time.getTime()) && time.toISOString().startsWith(date)
}
