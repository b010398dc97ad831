/*
 * Checks the countdown and the server address as the staff see them.
 */
import { expect, test } from 'vitest'
import { formatCountdown, remainingSeconds, serverHint } from './pairing-texts.ts'

// Part seconds are dropped, so 999 ms count as none; the past stops at zero, and minutes run on
// beyond 59.
test.each([
  ['12:10:00.000Z', '10:00'],
  ['12:00:59.999Z', '00:59'],
  ['13:40:00.000Z', '100:00'],
  ['12:00:00.999Z', '00:00'],
  ['11:59:00.000Z', '00:00'],
])('at noon, a code that expires at %s has %s left', (time, left) =>
  expect(
    formatCountdown(remainingSeconds(`2027-03-01T${time}`, Date.parse('2027-03-01T12:00:00.000Z'))),
  ).toBe(left),
)

// A written port 80 must stay, though URL drops it as the default of http; without a port, 3311 is
// added.
test.each([
  ['http://192.168.1.20:3311/api/pos/sync', '192.168.1.20:3311'],
  ['http://192.168.1.20:80/api/pos/sync', '192.168.1.20:80'],
  ['http://till.local/api/pos/sync', 'till.local:3311'],
])('for %s the staff type %s', (baseUrl, hint) => expect(serverHint(baseUrl)).toBe(hint))
