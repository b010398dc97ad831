import { beforeEach, expect, test, vi } from 'vitest'
import { dayAtShowing, noonOf } from './form-day.ts'

beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Riyadh')
  return () => void vi.unstubAllEnvs()
})

test.each([
  ['a first showing', { today: '', day: '' }, '2026-03-02'],
  ['the day that it proposed yesterday', { today: '2026-03-01', day: '2026-03-01' }, '2026-03-02'],
  ['a chosen day', { today: '2026-03-01', day: '2026-02-28' }, '2026-02-28'],
  ['an emptied date', { today: '2026-03-01', day: '' }, '2026-03-02'],
])('after %s a form opens at the right day', (_, last, day) =>
  expect(dayAtShowing(last, '2026-03-02')).toBe(day),
)

test('a date that is missing or unfinished is refused', () => {
  expect(noonOf('2026-03-02')).toBe('2026-03-02T09:00:00.000Z')
  expect(() => noonOf('')).toThrow('Enter the date')
  expect(() => noonOf('0026-03-02')).toThrow('Enter the date')
})
