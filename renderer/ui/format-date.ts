const dateTime = new Intl.DateTimeFormat('en-GB', { dateStyle: 'short', timeStyle: 'medium' })
const date = new Intl.DateTimeFormat('en-GB', { dateStyle: 'short' })

/** The local day: 07/03/2026. */
export const formatDate = (iso: string): string => date.format(new Date(iso))

/** Local date and time with Latin digits in both languages: 07/03/2026, 08:05:09. */
export const formatDateTime = (iso: string): string => dateTime.format(new Date(iso))

/** A dash for a time that is missing. */
export const formatOptionalTime = (iso: string | null): string => (iso ? formatDateTime(iso) : '—')

const DAY_MS = 86_400_000

/** Whole days, rounded down: 0 in the last day before the time, -1 in the first after it. */
export const daysUntil = (iso: string, now: number): number => Math.floor((Date.parse(iso) - now) / DAY_MS)
