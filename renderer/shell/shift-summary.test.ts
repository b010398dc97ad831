/*
 * Checks the shift label in the header, with and without an open shift.
 */
import { expect, test } from 'vitest'
import type { SafeShiftSummary } from '#contract/shifts.ts'
import { mapShiftStatusToShell } from './shift-summary.ts'

test('the header shows when the shift was opened, in local time', () => {
  // Built from local time, where month 2 is March, so the expected label holds in any time zone.
  const openedAt = new Date(2026, 2, 7, 8, 5, 9).toISOString()
  const currentShift = { id: 'shift-1', openedAt } as SafeShiftSummary // the rest isn't shown
  expect(mapShiftStatusToShell({ currentShift })).toEqual({
    status: 'active',
    label: 'Open since 07/03/2026, 08:05:09',
    shiftId: 'shift-1',
  })
  expect(mapShiftStatusToShell({ currentShift: null }, 'rtl').label).toBe('لم تبدأ')
})
