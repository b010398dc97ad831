/*
 * Pins down how the sales input schemas trim, limit and fill in what they are given.
 */
import { expect, test } from 'vitest'
import { firstBreach } from './first-breach.ts'
import { cartLineInputSchema, completeSaleInputSchema, manualAdditionSchema } from './sales.ts'

const line = { productId: 'p1', quantity: 1, unitPrice: 5 }

// Trimming comes first: 200 spaces become an empty text, though 161 letters are too long. A tab is
// therefore fine at the ends but refused inside.
test.each([
  ['\tno sugar\n', 'no sugar'],
  [' '.repeat(200), ''],
  ['بدون سكر ☕', 'بدون سكر ☕'],
  ['\u0080', '\u0080'],
  ['no\tsugar', undefined],
  ['no\nsugar', undefined],
  ['sugar\u007f', undefined],
  ['\u0000', undefined],
  ['a'.repeat(161), undefined],
])('manual addition %j', (text, kept) => expect(manualAdditionSchema.safeParse(text).data).toBe(kept))

test('a cart line takes its defaults for what is absent, not for null', () => {
  expect(cartLineInputSchema.parse({ ...line, total: 1 })).toEqual({ ...line, discount: 0, modifiers: [] })
  expect(firstBreach(cartLineInputSchema, { ...line, discount: null })).toMatch(/^discount: /)
})

// The first text has 502 characters with its two spaces and passes as 500.
test('the notes of a sale are measured after trimming', () => {
  const sale = { saleType: 'cash', lines: [line], payments: [{ method: 'cash', amount: 5 }] }
  const accepts = (notes: string) => completeSaleInputSchema.safeParse({ ...sale, notes }).success
  expect([accepts(` ${'a'.repeat(500)} `), accepts('a'.repeat(501))]).toEqual([true, false])
})
