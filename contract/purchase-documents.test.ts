/*
 * Checks which periods the purchase report query accepts: equal moments pass however precisely
 * they are written, and a start later than the end gives the period message.
 */
import { expect, test } from 'vitest'
import { firstBreach } from './first-breach.ts'
import { procurementReportQuerySchema } from './purchase-documents.ts'

test.each([
  ['2026-03-01T00:00:00Z', '2026-03-01T00:00:00.000Z', undefined],
  ['2026-03-02T00:00:00Z', '2026-03-01T00:00:00Z', 'بداية الفترة بعد نهايتها.'],
  // as texts they would sort the other way round
  ['2026-03-01T00:00:00.5Z', '2026-03-01T00:00:00Z', 'بداية الفترة بعد نهايتها.'],
])('a report from %s to %s', (from, to, breach) => {
  expect(firstBreach(procurementReportQuerySchema, { from, to })).toBe(breach)
})
