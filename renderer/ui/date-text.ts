import type { Direction } from './language.ts'
import { monthNames } from './month-names.ts'

/** In English in three letters. */
export function monthText(month: number, direction: Direction): string {
  const name = monthNames[month - 1]
  return (direction === 'rtl' ? name?.ar : name?.en.slice(0, 3)) ?? ''
}

/**
 * A day (`2026-03-05`), or a time of it (`2026-03-05T14:30`), as its field shows it: 05 Mar 2026. With its name, nobody
 * takes the month for the day; and unlike the browser's date fields, it doesn't follow the region of the system.
 */
export function dateText(date: string, direction: Direction): string {
  const [day = '', time] = date.split('T')
  const [year, month, dayOfMonth] = day.split('-')
  const text = `${dayOfMonth} ${monthText(Number(month), direction)} ${year}`
  return time ? `${text} ${time}` : text
}
