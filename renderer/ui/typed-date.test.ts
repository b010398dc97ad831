/*
 * Pins down which day or moment a typed text stands for, and the calendar arithmetic used
 * alongside. The first tables give the parser only a held date to fill gaps from; the later ones
 * add a kind of day and a fixed today, which then help to decide a missing year or month. Since
 * today is passed in and not read from the clock, the results don't depend on when the tests run.
 * The closing tests type shown dates back in and count over the ends of months.
 */
import { expect, test } from 'vitest'
import { daysLater, monthsLater, weeksOf } from './calendar-days.ts'
import { dateText } from './date-text.ts'
import { typedDay, typedMoment } from './typed-date.ts'

/**
 * Fills in what is left out when no kind of day is given: 5 becomes 2026-12-05, and 5/3 becomes
 * 2026-03-05.
 */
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

// Several of these fail in ways that aren't obvious: 2026 is split into day 20 of month 26,
// 16/9/1448 is a real day but lies before `FIRST_DAY`, and "ma" is shorter than the three letters
// a month needs.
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

// A day without a time gets the 23:59 passed in. 24:00 isn't recognised as a time, so its digits
// stay behind as extra parts and the whole text is refused; 14:30 alone is read as day 14 of month
// 30.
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

const [DECEMBER, JANUARY, JUNE] = ['2026-12-28', '2027-01-05', '2026-06-15']

// Today is also the held date here. A deadline may lie up to a month back: on 28 December, 28/11
// stays in 2026 but 27/11 moves to 2027. A typed year is never second-guessed, so 5/1/2026 stays
// in the past.
test.each([
  // an expiry or due date lies ahead, or has just passed
  [DECEMBER, 'deadline', '5/1', '2027-01-05'],
  [DECEMBER, 'deadline', '27/12', '2026-12-27'],
  [DECEMBER, 'deadline', '28/11', '2026-11-28'],
  [DECEMBER, 'deadline', '27/11', '2027-11-27'],
  [DECEMBER, 'deadline', '5', '2027-01-05'],
  [DECEMBER, 'deadline', '27', '2026-12-27'],
  [DECEMBER, 'deadline', '29', '2026-12-29'],
  [DECEMBER, 'deadline', '5/1/2026', '2026-01-05'],
  [DECEMBER, 'deadline', '29/2', undefined],
  [JANUARY, 'deadline', '28/12', '2026-12-28'],
  [JANUARY, 'deadline', '1 Dec', '2027-12-01'],
  [JANUARY, 'deadline', '25', '2027-01-25'],
  [JUNE, 'deadline', '14/6', '2026-06-14'],
  [JUNE, 'deadline', '1/3', '2027-03-01'],
  ['2027-12-28', 'deadline', '29/2', '2028-02-29'],
  // what has happened
  [DECEMBER, 'past', '28/12', '2026-12-28'],
  [DECEMBER, 'past', '5/1', '2026-01-05'],
  [JANUARY, 'past', '28/12', '2026-12-28'],
  [JANUARY, 'past', '2/1', '2027-01-02'],
  [JANUARY, 'past', '25', '2026-12-25'],
  [JANUARY, 'past', '5', '2027-01-05'],
  [JANUARY, 'past', '28/12/2027', '2027-12-28'],
  [JUNE, 'past', '16/6', '2025-06-16'],
  // the books take the end of the month before it has come
  [DECEMBER, 'entry', '31/12', '2026-12-31'],
  [DECEMBER, 'entry', '31', '2026-12-31'],
  [DECEMBER, 'entry', '1/1', '2026-01-01'],
  [JANUARY, 'entry', '31/12', '2026-12-31'],
  [JANUARY, 'entry', '31', '2026-12-31'],
  [JUNE, 'entry', '1/7', '2026-07-01'],
  // a filter keeps this year
  [DECEMBER, 'filter', '1/1', '2026-01-01'],
  [JANUARY, 'filter', '31/12', '2027-12-31'],
] as const)('on %s, the %s %s is %s', (today, kind, text, day) =>
  expect(typedDay(text, today, { kind, today })).toBe(day),
)

// Here the held date differs from today, and both count. A lone day takes the held month, so 3 is
// 3 December although today is in January, and 31 in a held April is refused, not moved to another
// month.
test.each([
  // the next invoice's form keeps the date of the last
  [JANUARY, 'past', '2026-12-28', '2/1', '2027-01-02'],
  ['2027-01-28', 'past', '2026-12-20', '5/1', '2027-01-05'],
  ['2027-01-28', 'entry', '2026-12-20', '5/1', '2027-01-05'],
  [DECEMBER, 'deadline', '2026-12-30', '5/1', '2027-01-05'],
  [DECEMBER, 'deadline', '2027-01-04', '31/12', '2026-12-31'],
  ['2026-10-28', 'deadline', '2026-12-30', '5/1', '2027-01-05'],
  [DECEMBER, 'deadline', '2027-03-15', '15/12', '2027-12-15'],
  [DECEMBER, 'deadline', '2026-12-30', '27/12', '2026-12-27'],
  // a year that was entered counts on
  [JUNE, 'past', '2024-05-03', '4/5', '2024-05-04'],
  [DECEMBER, 'deadline', '2027-12-10', '12/12', '2027-12-12'],
  [DECEMBER, 'deadline', '2028-03-15', '1/2', '2028-02-01'],
  // so does the month that the field shows
  [JANUARY, 'past', '2026-12-28', '3', '2026-12-03'],
  [DECEMBER, 'deadline', '2027-01-20', '25', '2027-01-25'],
  [JUNE, 'deadline', '2027-04-15', '31', undefined],
] as const)('on %s, the %s %s corrected to %s is %s', (today, kind, held, text, day) =>
  expect(typedDay(text, held, { kind, today })).toBe(day),
)

test('goods expire after they were made', () => {
  // 19/12 is recent enough for a deadline but comes before `min`, so it moves on a year; `min`
  // itself is still accepted.
  const expiry = { kind: 'deadline', today: DECEMBER, min: '2026-12-20' } as const
  expect(typedDay('19/12', DECEMBER, expiry)).toBe('2027-12-19')
  expect(typedDay('20/12', DECEMBER, expiry)).toBe('2026-12-20')
})

test('every month is shown by its name, and can be typed as it is shown', () => {
  expect(dateText('2026-03-05', 'ltr')).toBe('05 Mar 2026')
  expect(dateText('2026-03-05T14:30', 'rtl')).toBe('05 مارس 2026 14:30')
  // Counting each month from 31 January, not from the month before, gives the last day of every
  // month; February's 28 doesn't carry over into March.
  const days = Array.from({ length: 12 }, (_, month) => monthsLater('2026-01-31', month))
  // The shown text has its own year, so `HELD` adds nothing. The parser takes the first month
  // whose name starts with the text, which this would expose if one name began another.
  for (const direction of ['ltr', 'rtl'] as const)
    expect(days.map(day => typedDay(dateText(day, direction), HELD))).toEqual(days)
})

test('a calendar counts days over the ends of months and years', () => {
  expect(daysLater('2026-12-31', 1)).toBe('2027-01-01')
  expect(daysLater('2028-03-01', -1)).toBe('2028-02-29')
  // A day that the target month lacks becomes that month's last day.
  expect(monthsLater('2026-01-31', 1)).toBe('2026-02-28')
  expect(monthsLater('2026-01-31', -2)).toBe('2025-11-30')
  expect(monthsLater('2028-02-29', -12)).toBe('2027-02-28')

  const weeks = weeksOf('2026-03')
  // 1 March 2026 is a Sunday, so the first week needs no days from February, while the last is
  // filled up to Saturday 4 April.
  expect([weeks.length, weeks[0]?.[0], weeks.at(-1)?.[6]]).toEqual([5, '2026-03-01', '2026-04-04'])
  // 1 August 2026 is a Saturday: one day, four full weeks and two days left over make six rows.
  expect(weeksOf('2026-08')).toHaveLength(6)
})
