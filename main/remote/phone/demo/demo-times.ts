import { now } from '#main/runtime/index.ts'

const HOUR_MS = 3_600_000

/** The times of the demo tables, counted from the moment at which they are built. */
export interface DemoTimes {
  /** So many hours and minutes ago. */
  iso(hours: number, minutes?: number): string
  /** So many days ago, 14 minutes past that hour. */
  dayIso(days: number, hour?: number): string
  /** In so many days, at the same time of the day. */
  expiryIso(days: number): string
}

export const demoTimesFrom = (moment: Date): DemoTimes => ({
  iso: (hours, minutes = 0) => new Date(moment.getTime() - hours * HOUR_MS - minutes * 60_000).toISOString(),
  dayIso: (days, hour = 12) => dayBefore(moment, days, hour, 14).toISOString(),
  expiryIso(days) {
    const date = new Date(moment)
    date.setDate(date.getDate() + days)
    return date.toISOString()
  },
})

/** A time of the day so many days ago, on the shop's calendar. */
export const dayBefore = (moment: Date, days: number, hour = 0, minute = 0): Date =>
  new Date(moment.getFullYear(), moment.getMonth(), moment.getDate() - days, hour, minute)

/** Today, or the last 7 or 30 days with today. */
export function demoInRange(time: string, range: string): boolean {
  const days = range === 'today' ? 1 : range === 'week' ? 7 : 30
  return time >= dayBefore(now(), days - 1).toISOString()
}
