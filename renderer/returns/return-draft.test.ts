/*
 * Pins down how the lines of a document become rows of a return, and how typed quantities become
 * request lines or a refusal.
 */
import { expect, test } from 'vitest'
import { linesToReturn, returnRows } from './return-draft.ts'

/**
 * The name is the id in capitals, so 'tea' is expected back as 'TEA'. Leaving out the last
 * argument makes a line of a sale.
 */
const line = (productId: string, quantity: number, returnableQuantity?: number) => ({
  productId,
  productSku: productId,
  productName: productId.toUpperCase(),
  quantity,
  returnableQuantity,
})
/**
 * Tea stands on both sides of milk, to show that lines needn't be neighbours to be grouped.
 */
const SOLD = [line('tea', 2), line('milk', 1), line('tea', 3)]
const REFUSALS = {
  invalid: { en: 'not a quantity', ar: 'ليست كمية' },
  none: { en: 'nothing chosen', ar: 'لم يُختر شيء' },
}

test('the lines of one product share a row, with all that was sold of it', () => {
  expect(returnRows(SOLD)).toEqual([
    { productId: 'tea', name: 'TEA', maximum: 5 },
    { productId: 'milk', name: 'MILK', maximum: 1 },
  ])
})

// The first line's 4 counts, not 4 + 4 = 8 nor the bought 2 + 3 = 5, and a 0 stays 0 instead of
// falling back to the sum.
test('what is left of a purchased product counts once, though each of its lines repeats it', () => {
  const rows = returnRows([line('tea', 2, 4), line('milk', 1, 0), line('tea', 3, 4)])
  expect(rows.map(row => row.maximum)).toEqual([4, 0])
})

// Milk is typed first but tea leads. 10,000 passes though only 5 were sold: the limit is
// inclusive, and the amount sold isn't checked here.
test.each([
  [
    { milk: '1', tea: '4' },
    [
      { productId: 'tea', quantity: 4 },
      { productId: 'milk', quantity: 1 },
    ],
  ],
  [{ milk: '', tea: '10000' }, [{ productId: 'tea', quantity: 10_000 }]],
])('%j is sent once for each product, in the order of the rows', (typed, lines) => {
  expect(linesToReturn(SOLD, typed, REFUSALS)).toEqual(lines)
})

// One bad field refuses everything, even beside a good one.
test.each([
  [{}, REFUSALS.none],
  [{ tea: '0', milk: '' }, REFUSALS.none],
  [{ tea: '1.5' }, REFUSALS.invalid],
  [{ tea: '1', milk: '-1' }, REFUSALS.invalid],
  [{ tea: '6281000000017' }, REFUSALS.invalid],
])('%j is refused as %o', (typed, { en }) => {
  expect(() => linesToReturn(SOLD, typed, REFUSALS)).toThrow(en)
})
