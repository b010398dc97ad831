import { daysLater, monthsLater } from './calendar-days.ts'

/** What a field asks for. It decides which day is meant by one that is typed without its year, or as a day alone. */
export type DayKind =
  /** An expiry or due date: the next such day, unless it has just passed. */
  | 'deadline'
  /** The day of something that has happened: the latest one. */
  | 'past'
  /** An entry in the books: the latest one too, but a month's end is often entered before it has come. */
  | 'entry'
  /** The year and month that the field holds. */
  | 'filter'

export interface AskedDay {
  readonly kind: DayKind
  readonly today: string
  /** The first day that is taken. */
  readonly min?: string
}

/** `dayIn` puts what was typed into the year of another day, or a day alone into its month. */
export function meantDay(
  dayIn: (period: string) => string | undefined,
  isDayAlone: boolean,
  held: string,
  { kind, today, min = '' }: AskedDay,
): string | undefined {
  const kept = dayIn(held)
  if (kind === 'filter') return kept

  const isAhead = kind === 'deadline'
  const [justPassed, soon] = isDayAlone
    ? [daysLater(today, -7), daysLater(today, 7)]
    : [monthsLater(today, -1), monthsLater(today, 1)]
  const limit = isAhead ? (min > justPassed ? min : justPassed) : kind === 'entry' ? soon : today
  const fits = (day: string) => (isAhead ? day >= limit : day <= limit)

  // near today, the field may still hold the day of the form before; a day alone corrects one that lies ahead
  const isNear = held >= monthsLater(today, -1) && held <= (isDayAlone ? today : soon)
  if (!isNear && (!kept || fits(kept) || !fits(held))) return kept

  const start = kind === 'entry' ? today : limit
  const other = monthsLater(start, (isDayAlone ? 1 : 12) * (isAhead ? 1 : -1))
  return [dayIn(start), dayIn(other)].find(day => day && fits(day))
}
