const DAY_MS = 86_400_000

/** So many times 24 hours later, or earlier. */
export const daysAfter = (moment: string, days: number): string =>
  new Date(Date.parse(moment) + days * DAY_MS).toISOString()
