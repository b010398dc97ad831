import { expect, test } from 'vitest'
import { daysLater, monthsLater, weeksOf } from './calendar-days.ts'
import { dateText } from './date-text.ts'
import { typedDay, typedMoment } from './typed-date.ts'

const HELD = '2026-12-27'

test.each([
  ['5/3/2026', '2026-03-05'],
  ['05/03/2026', '2026-03-05'],
  ['5.3.26', '2026-03-05'],
  [' 5 - 3 - 2026 ', '2026-03-05'],
  ['05032026', '2026-03-05'],
  ['050326', '2026-03-05'],
  ['5/3', '2026-03-05'],
  ['0503', '2026-03-05'],
  ['5', '2026-12-05'],
  ['2026-03-05', '2026-03-05'],
  ['2026/3/5', '2026-03-05'],
  ['٥/٣/٢٠٢٦', '2026-03-05'],
  ['٠٥٠٣٢٠٢٦', '2026-03-05'],
  ['۲۰۲۶-۰۳-۰۵', '2026-03-05'],
  ['5 mar', '2026-03-05'],
  ['05/03/2026, 14:30:59', '2026-03-05'], // copied from a list
  ['05 Mar 2026', '2026-03-05'],
  ['5 March, 2026', '2026-03-05'],
  ['05 مارس 2026', '2026-03-05'],
  ['٥ ابريل ٢٠٢٦', '2026-04-05'],
  ['1 sept 26', '2026-09-01'],
  ['29/2/2028', '2028-02-29'],
  ['31/12/9999', '9999-12-31'], // never expires
])('%s means %s', (text, day) => expect(typedDay(text, HELD)).toBe(day))

test.each([
  '31/2/2026',
  '29/2/2026',
  '03/25/2026', // the month never comes first
  'Mar 5 2026',
  '0/3/2026',
  '5/0/2026',
  '5/3/202',
  '5/3/2',
  '5/3/20266',
  '16/9/1448', // of the Hijri calendar
  '',
  '32',
  '2026',
  '2026-03',
  '5/3/2026/1',
  '-5/3/2026',
  '5 ma 2026',
  '5 x 2026',
  '6281000000017',
  'today',
])('%s is no date', text => expect(typedDay(text, HELD)).toBeUndefined())

test.each([
  ['5/3/2026', '2026-03-05T23:59'],
  ['5/3/2026 14:30', '2026-03-05T14:30'],
  ['٥/٣/٢٠٢٦ ٩:٠٥', '2026-03-05T09:05'],
  ['05/03/2026, 14:30:59', '2026-03-05T14:30'],
  ['05032026 9:05', '2026-03-05T09:05'],
  ['2026-03-05T00:00', '2026-03-05T00:00'],
  ['5/3/2026 24:00', undefined],
  ['5/3/2026 9', undefined],
  ['14:30', undefined],
])('%s with a time means %s', (text, moment) => expect(typedMoment(text, HELD, '23:59')).toBe(moment))

test('every month is shown by its name, and can be typed as it is shown', () => {
  expect(dateText('2026-03-05', 'ltr')).toBe('05 Mar 2026')
  expect(dateText('2026-03-05T14:30', 'rtl')).toBe('05 مارس 2026 14:30')
  const days = Array.from({ length: 12 }, (_, month) => monthsLater('2026-01-31', month))
  for (const direction of ['ltr', 'rtl'] as const)
    expect(days.map(day => typedDay(dateText(day, direction), HELD))).toEqual(days)
})

test('a calendar counts days over the ends of months and years', () => {
  expect(daysLater('2026-12-31', 1)).toBe('2027-01-01')
  expect(daysLater('2028-03-01', -1)).toBe('2028-02-29')
  expect(monthsLater('2026-01-31', 1)).toBe('2026-02-28')
  expect(monthsLater('2026-01-31', -2)).toBe('2025-11-30')
  expect(monthsLater('2028-02-29', -12)).toBe('2027-02-28')

  const weeks = weeksOf('2026-03')
  expect([weeks.length, weeks[0]?.[0], weeks.at(-1)?.[6]]).toEqual([5, '2026-03-01', '2026-04-04'])
  expect(weeksOf('2026-08')).toHaveLength(6)
})
