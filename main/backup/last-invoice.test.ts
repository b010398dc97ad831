/*
 * Checks the number from which a shop goes on, once as somebody typed it and once where nobody
 * knows it. The clock is set in each case, because the permitted gap grows with the days since
 * `known.at`.
 */
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { lastInvoiceAfter } from './last-invoice.ts'

const DAY = 86_400_000
const known = { number: 420, text: 'INV-000420', at: '2027-03-01T09:00:00.000Z' }

test.each([
  ['INV-000530', 530],
  ['530', 530],
  ['٥٣٠', 530],
  [' S2-000530 ', 530],
  ['1,250', 1250],
  ['INV-000420', 420],
  ['INV-000419', 'lower than INV-000420'],
  ['INV-', 'Enter the number'],
  ['', 'Enter the number'],
  ['5300530', 'far above INV-000420'],
])('after INV-000420, "%s" is read as %s', (typed, expected) => {
  // No day has passed, so the gap is 10,000 and ten of them end at 100,420, far below 5300530.
  using _clock = testClock(known.at)
  if (typeof expected === 'number') expect(lastInvoiceAfter(known, typed)).toBe(expected)
  else expect(() => lastInvoiceAfter(known, typed)).toThrow(expected)
})

test.each([
  [0, 10_420],
  [100, 200_420],
  [-400, 10_420], // a new computer's clock can be wrong
])('where nobody knows the number, %i days leave a gap up to %i', (days, expected) => {
  // 100 days at 2000 invoices make 200,000, so 200,420. 0 and -400 days fall back to the smallest
  // gap, 10,000.
  using _clock = testClock(new Date(Date.parse(known.at) + days * DAY).toISOString())
  expect(lastInvoiceAfter(known, null)).toBe(expected)
})
