/*
 * Gives fixed daily figures the dates of the last seven days.
 */
import { localDayOf } from '#common/local-day-of.ts'
import { now } from '#main/runtime/index.ts'
import type { PosSyncTrendPoint } from '../shop-views.ts'
import { dayBefore } from './demo-times.ts'

/** Net sales in halalas and orders, oldest day first. */
const DAYS = [
  [41_200, 38],
  [52_800, 44],
  [38_900, 35],
  [47_600, 41],
  [61_100, 52],
  [44_900, 39],
  [31_800, 26],
] as const

export const demoTrend7d = (): PosSyncTrendPoint[] =>
  DAYS.map(([netSalesCents, orders], index) => {
    // The last row is today and the first is six days back: on 1 March 2027 that is 2027-02-23,
    // labelled 02-23.
    const date = localDayOf(dayBefore(now(), DAYS.length - 1 - index))
    return { date, label: date.slice(5), netSalesCents, orders }
  })
