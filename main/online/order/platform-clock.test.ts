/*
 * Checks that a platform time is shifted by the lead that the Date header shows over our clock,
 * and is never later than now.
 */
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { PlatformClock } from './platform-clock.ts'

// An hour ahead, 09:45:00.999 becomes 08:45:00.999. But 10:30 would become 09:30, which is still
// to come at nine, so the result is now, as for an unreadable time.
test.each([
  ['10:00:00', '09:45:00', '08:45:00.999'],
  ['08:00:00', '07:45:00', '08:45:00.999'],
  ['10:00:00', '10:30:00', '09:00:00.000'],
  ['10:00:00', 'no time', '09:00:00.000'],
])('at nine, while the platform has %s, its %s is %s here', (platform, time, here) => {
  using _ = testClock('2027-03-01T09:00:00.000Z')
  const clock = new PlatformClock()
  clock.read(new Headers({ date: new Date(`2027-03-01T${platform}Z`).toUTCString() }))
  expect(clock.here(`2027-03-01 ${time}`)).toBe(`2027-03-01T${here}Z`)
})
