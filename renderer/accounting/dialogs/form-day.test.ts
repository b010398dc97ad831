/*
 * Checks which day a form proposes when shown again, and that an emptied date is refused. A stored
 * day equal to its own today counts as proposed, not chosen, and so moves on.
 */
import { expect, test } from 'vitest'
import { chosenDay, dayAtShowing } from './form-day.ts'

test.each([
  ['a first showing', { today: '', day: '' }, '2026-03-02'],
  ['the day that it proposed yesterday', { today: '2026-03-01', day: '2026-03-01' }, '2026-03-02'],
  ['a chosen day', { today: '2026-03-01', day: '2026-02-28' }, '2026-02-28'],
  ['an emptied date', { today: '2026-03-01', day: '' }, '2026-03-02'],
])('after %s a form opens at the right day', (_, last, day) =>
  expect(dayAtShowing(last, '2026-03-02')).toBe(day),
)

test('a missing date is refused', () => {
  expect(chosenDay('2026-03-02')).toBe('2026-03-02')
  expect(() => chosenDay('')).toThrow('Enter the date')
})
