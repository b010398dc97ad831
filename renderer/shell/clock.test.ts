/*
 * Checks the 24-hour clock, where midnight must show 00 and not 24.
 */
import { expect, test } from 'vitest'
import { formatClock } from './clock.tsx'

test.each([
  [new Date(2026, 0, 31, 0, 5, 9), '00:05:09'],
  [new Date(2026, 0, 31, 13, 5, 9), '13:05:09'],
])('the clock shows %s as %s', (date, text) => expect(formatClock(date)).toBe(text))
