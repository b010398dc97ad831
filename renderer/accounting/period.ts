/*
 * Turns the days of the filter into bounds for requests and into text for headings. Days are plain
 * strings, and an empty one leaves its side open.
 */
import type { RangeQuery } from '#contract/accounting.ts'
import { formatDate } from '#renderer/ui/format-date.ts'
import type { Label } from '#renderer/ui/language.ts'
import { momentOf } from '#renderer/ui/moment-of.ts'
import { accounting } from './accounting-labels.ts'

/** Days, such as `2026-12-31`; empty for an open side. */
interface Days {
  readonly from: string
  readonly to: string
}

const startOf = (day: string): string => momentOf(day, '00:00:00.000')
/**
 * The last millisecond, so that the whole last day belongs to the period.
 */
export const endOf = (day: string): string => momentOf(day, '23:59:59.999')

/**
 * An empty day becomes undefined rather than a moment, which leaves that side without a bound.
 */
export const rangeOf = ({ from, to }: Days): RangeQuery => ({
  from: from ? startOf(from) : undefined,
  to: to ? endOf(to) : undefined,
})

export const dayText = (day: string): string => formatDate(startOf(day))

/**
 * With only a first day, the text is that day, a dash and an ellipsis.
 */
export function periodText({ from, to }: Days, t: (label: Label) => string): string {
  if (!from && !to) return t(accounting.allPeriods)
  return [from, to].map(day => (day ? dayText(day) : '…')).join(' — ')
}

/** Without a last day, a balance is that of now. */
export const asOfText = ({ to }: Days, t: (label: Label) => string, now = new Date()): string =>
  `${t(accounting.asOf)}: ${to ? dayText(to) : formatDate(now.toISOString())}`
