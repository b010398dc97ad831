/**
 * Works out where a year stands on its way to being closed, and which years and month the closing
 * controls offer, with the clock passed in as `now`.
 */
type YearState = 'closed' | 'open' | 'notFinished'

export function yearState(year: number, closedYear: number | null, now: Date): YearState {
  // The closed check comes first, so a closed year stays closed whatever the date. In 2025 with
  // closedYear 2023, 2023 gives closed, 2024 open and 2025 notFinished.
  if (closedYear !== null && year <= closedYear) return 'closed'
  return year >= now.getFullYear() ? 'notFinished' : 'open'
}

/** The last four years, this one and the next. */
export const yearChoices = (now: Date): number[] =>
  [-4, -3, -2, -1, 0, 1].map(distance => now.getFullYear() + distance)

export function previousMonth(now: Date): { year: number; month: number } {
  // In January the month index becomes -1, which Date rolls back to December of the year before.
  // Day 1 exists in every month, so the result cannot spill over.
  const date = new Date(now.getFullYear(), now.getMonth() - 1, 1)
  return { year: date.getFullYear(), month: date.getMonth() + 1 }
}
