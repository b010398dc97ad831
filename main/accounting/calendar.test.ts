/*
 * Checks which moment momentOf gives for a day or a time, with the clock held at nine in the
 * morning in Riyadh, 06:00 in UTC.
 */
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'
import { momentOf } from './calendar.ts'

// Today's exact noon is treated like the bare day and becomes now, while a millisecond later is
// kept as it is.
test.each([
  ['today', '2027-03-02', '2027-03-02T06:00:00.000Z'],
  ['noon', '2027-03-02T09:00:00.000Z', '2027-03-02T06:00:00.000Z'],
  ['another moment of today', '2027-03-02T09:00:00.001Z', '2027-03-02T09:00:00.001Z'],
  ['yesterday', '2027-03-01', '2027-03-01T09:00:00.000Z'],
  ['tomorrow', '2027-03-03', '2027-03-03T09:00:00.000Z'],
])('what is dated %s at nine in the morning, %s, happened at %s', (_, text, moment) => {
  inRiyadh()
  using _clock = testClock('2027-03-02T06:00:00.000Z')
  expect(momentOf(text)).toBe(moment)
})
