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

/** Puts what was typed into the year of another day, or a day alone into its month. */
type DayIn = (period: string) => string | undefined

export function meantDay(
  dayIn: DayIn,
  isDayAlone: boolean,
  held: string,
  asked: AskedDay,
): string | undefined {
  const { kind, today } = asked
  const kept = dayIn(held)
  // a day alone belongs to the month that the field shows, unless that only proposes today
  if (kind === 'filter' || (isDayAlone && held !== today)) return kept
  // a year that wouldn't be guessed was entered, and counts on
  const guessed = likelyDay(period => period.slice(0, 4) + held.slice(4), false, asked)
  if (guessed !== held) return kept
  const likely = likelyDay(dayIn, isDayAlone, asked)
  // goods that expire in March don't become expired by a corrected month
  const staysAhead = kind === 'deadline' && held > today && likely && likely < today
  return staysAhead && kept && kept > today ? kept : likely
}

function likelyDay(dayIn: DayIn, isDayAlone: boolean, { kind, today, min = '' }: AskedDay) {
  const near = (side: 1 | -1) => (isDayAlone ? daysLater(today, 7 * side) : monthsLater(today, side))
  const round = isDayAlone ? 1 : 12
  if (kind === 'deadline') {
    const first = min > near(-1) ? min : near(-1)
    return [first, monthsLater(first, round)].map(dayIn).find(day => day && day >= first)
  }
  const last = kind === 'entry' ? near(1) : today
  return [today, monthsLater(today, -round)].map(dayIn).find(day => day && day <= last)
}
