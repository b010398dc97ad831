// What a date field with a time holds: a time on the shop's clock, such as 2026-12-31T23:59.

export function toLocalInputValue(date: Date): string {
  // shift by the zone's offset, so that `toISOString` prints local time
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 16)
}

/** ISO text in UTC; undefined for an empty field. */
export function fromLocalInputValue(local: string): string | undefined {
  const date = new Date(local)
  return Number.isNaN(date.getTime()) ? undefined : date.toISOString()
}

/** The whole last minute belongs to a period, so that nothing falls between one period and the next. */
export const endOfMinute = (local: string): string | undefined => fromLocalInputValue(`${local}:59.999`)

/** The last days, to the same time of day. */
export function lastDays(count: number, now = new Date()): { readonly from: string; readonly to: string } {
  const from = new Date(now)
  from.setDate(from.getDate() - count)
  return { from: toLocalInputValue(from), to: toLocalInputValue(now) }
}
