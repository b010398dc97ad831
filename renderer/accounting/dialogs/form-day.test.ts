import { beforeEach, expect, test, vi } from 'vitest'
import { dayAtShowing, disposalMoment, noonOf } from './form-day.ts'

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

test.each([
  ['2026-03-02', '2026-03-02T06:00:00.000Z'], // before today's noon: now
  ['2026-03-01', '2026-03-01T09:00:00.000Z'],
  ['2026-03-03', '2026-03-03T09:00:00.000Z'], // left to the service, which refuses it
])('at nine in the morning, a disposal of %s is of %s', (day, moment) =>
  expect(disposalMoment(day, new Date('2026-03-02T06:00:00.000Z'))).toBe(moment),
)

test('a date that is missing or unfinished is refused', () => {
  expect(disposalMoment('2026-03-02', new Date('2026-03-02T12:00:00.000Z'))).toBe('2026-03-02T09:00:00.000Z')
  expect(() => noonOf('')).toThrow('Enter the date')
  expect(() => noonOf('0026-03-02')).toThrow('Enter the date')
})
