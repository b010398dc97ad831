// Days are texts such as 2026-03-05, whatever the time zone.

const asText = (year: number, month: number, day: number): string =>
  new Date(Date.UTC(year, month - 1, day)).toISOString().slice(0, -14)

const partsOf = (day: string): [year: number, month: number, day: number] => [
  Number(day.slice(0, 4)),
  Number(day.slice(5, 7)),
  Number(day.slice(8, 10)),
]

export function daysLater(from: string, count: number): string {
  const [year, month, day] = partsOf(from)
  return asText(year, month, day + count)
}

/** The same day of another month, or the last one of a shorter month. */
export function monthsLater(from: string, count: number): string {
  const [year, month, day] = partsOf(from)
  const last = asText(year, month + count + 1, 0)
  return asText(year, month + count, Math.min(day, Number(last.slice(8))))
}

/** The weeks with a day of that month. They begin on Sunday, as the week of the shops does. */
export function weeksOf(month: string): string[][] {
  const [year, number] = partsOf(month)
  const first = asText(year, number, 1)
  const start = daysLater(first, -new Date(first).getUTCDay())
  const weeks = Array.from({ length: 6 }, (_, week) =>
    Array.from({ length: 7 }, (_, day) => daysLater(start, 7 * week + day)),
  )
  return weeks.filter(week => week.some(day => day.slice(0, 7) === month.slice(0, 7)))
}
