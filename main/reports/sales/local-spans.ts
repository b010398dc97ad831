import { localDayOf } from '#common/local-day-of.ts'

/** A day or a month of the shop's calendar, from its first to its last millisecond. */
export interface Span {
  /** YYYY-MM-DD or YYYY-MM. */
  readonly period: string
  readonly from: string
  readonly to: string
}

/** The days or months from one moment to another; the first and the last are cut at these moments. */
export function localSpans(unit: 'day' | 'month', first: Date, last: Date): Span[] {
  const spans: Span[] = []
  const [year, month, day] = [first.getFullYear(), first.getMonth(), first.getDate()]
  // counted on the calendar, because a day can have 23 or 25 hours
  const startOf = (index: number): Date =>
    unit === 'day' ? new Date(year, month, day + index) : new Date(year, month + index, 1)
  for (let start = startOf(0); start <= last; start = startOf(spans.length)) {
    const end = startOf(spans.length + 1).getTime() - 1
    spans.push({
      period: localDayOf(start).slice(0, unit === 'day' ? 10 : 7),
      from: new Date(Math.max(start.getTime(), first.getTime())).toISOString(),
      to: new Date(Math.min(end, last.getTime())).toISOString(),
    })
  }
  return spans
}
