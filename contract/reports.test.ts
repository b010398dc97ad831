/*
 * Checks the period rule of the report queries, and that product movements add paging to it.
 */
import { expect, test } from 'vitest'
import { firstBreach } from './first-breach.ts'
import { reportDateRangeQuerySchema } from './reports.ts'
import { productMovementReportQuerySchema } from './stock-reports.ts'

const early = '2026-03-01T00:00:00Z'
/**
 * One millisecond after `early`, the smallest step that `Date.parse` tells apart.
 */
const late = '2026-03-01T00:00:00.001Z'
const REVERSED = 'From date must be before to date'

// Seconds may be left out, but an offset such as +03:00 is refused at `to`, even though it names a
// real moment.
test.each([
  [early, early, undefined],
  [early, late, undefined],
  // as texts they would sort the other way round
  [late, early, REVERSED],
  ['2026-03-01T00:00Z', early, undefined],
  [early, '2026-03-02T00:00:00+03:00', expect.stringMatching(/^to: /)],
])('period from %s to %s', (from, to, breach) => {
  expect(firstBreach(reportDateRangeQuerySchema, { from, to })).toEqual(breach)
})

test('product movements come in pages of a period', () => {
  const schema = productMovementReportQuerySchema
  const period = { from: early, to: late }
  expect(schema.parse({ ...period, other: 1 })).toEqual({ ...period, page: 1, pageSize: 50 })
  expect(schema.parse({ ...period, page: 2, pageSize: 200 })).toEqual({ ...period, page: 2, pageSize: 200 })
  expect(firstBreach(schema, { ...period, pageSize: 201 })).toMatch(/^pageSize: /)
  // Both the period and the page size are wrong here, and the period is the breach reported first.
  expect(firstBreach(schema, { from: late, to: early, pageSize: 201 })).toBe(REVERSED)
})
