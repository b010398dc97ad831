/*
 * Checks the shared field schemas at their edges: ids, amounts, timestamps and page sizes.
 */
import { expect, test } from 'vitest'
import type { z } from 'zod'
import {
  isoDateTimeSchema,
  moneySchema,
  pageFields,
  recordIdSchema,
  signedMoneySchema,
} from './building-blocks.ts'
import { firstBreach } from './first-breach.ts'

const accepts = (schema: z.ZodType, value: unknown) => schema.safeParse(value).success

// Trimming also removes the no-break space and the em space, and comes before the limit of 128.
test.each([
  ['\u00a0\u2003 sale_1-A\r\n', 'sale_1-A'],
  ['a'.repeat(128), 'a'.repeat(128)],
])('record id %j is passed on trimmed', (id, trimmed) => expect(recordIdSchema.parse(id)).toBe(trimmed))

test.each(['a b', 'a.b', '../a', 'é', 'a\nb'])('record id %j has a forbidden character', id => {
  expect(firstBreach(recordIdSchema, id)).toBe('Invalid id')
})

// An empty id breaks the pattern too, but its length is checked first. The lookahead accepts any
// message other than exactly "Invalid id".
test.each(['', '   ', 'a'.repeat(129), 5])('record id %j breaks another rule first', id => {
  expect(firstBreach(recordIdSchema, id)).toMatch(/^(?!Invalid id$)./)
})

// The columns are the amount, whether the unsigned schema takes it, and whether the signed one
// does. Decimals are not limited to two, and a number in a text is not converted.
test.each([
  [0, true, true],
  [12.345, true, true],
  [999_999_999.99, true, true],
  [1_000_000_000, false, false],
  [-0.01, false, true],
  [-1_000_000_000, false, false],
  [Number.NaN, false, false],
  ['5', false, false],
])('money %j', (amount, unsigned, signed) => {
  expect([accepts(moneySchema, amount), accepts(signedMoneySchema, amount)]).toEqual([unsigned, signed])
})

// Seconds may be left out, but the calendar is still checked in both forms: 2028 is a leap year,
// 2026 is not. An offset is refused even when it names a valid moment; only Z will do.
test.each([
  ['2026-03-01T09:30:00Z', true],
  ['2026-03-01T09:30:00.123Z', true],
  ['2026-03-01T09:30Z', true],
  ['2028-02-29T00:00:00Z', true],
  ['2026-02-29T00:00:00Z', false],
  ['2026-02-29T00:00Z', false],
  ['2026-03-01T24:00:00Z', false],
  ['2026-03-01T09:30:00', false],
  ['2026-03-01T09:30', false],
  ['2026-03-01T12:30:00+03:00', false],
  ['2026-03-01', false],
  [' 2026-03-01T09:30:00Z', false],
])('date-time %j', (text, accepted) => expect(accepts(isoDateTimeSchema, text)).toBe(accepted))

test('a page holds at most a hundred records, and no page size is read from a text', () => {
  expect(accepts(pageFields.pageSize, 100)).toBe(true)
  for (const size of [0, 101, 2.5, '25', null]) expect(accepts(pageFields.pageSize, size)).toBe(false)
})
