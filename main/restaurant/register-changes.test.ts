/*
 * Checks which lines the kitchen sees once an order has changed, by a cashier at the till or by
 * the customer during cooking. Small builders make ticket lines, sold lines and changes, and
 * `shown` shortens each result to a text such as "+1 Pie Hot", so that a case reads as a before
 * and an after. The product is nearly always the same one, which leaves price, addition and
 * quantity to tell lines apart.
 */
import { expect, test } from 'vitest'
import type { ChangedItem } from '#contract/restaurant.ts'
import { onlineLines } from './online-lines.ts'
import type { Line, SoldLine } from './register-changes.ts'

const item = (quantity: number, productName: string, price: number, addition: string | null = null) => ({
  productId: 'misc',
  unitPriceCents: price,
  quantity,
  addition,
  productName,
  ...(addition && { manualAddition: addition }),
})
/**
 * Its name differs from the ticket's on purpose. A line that finds its match takes the ticket's
 * name, so "catalog's tea" in a result means that nothing on the ticket matched.
 */
const sold = (quantity: number, unitPriceCents: number, addition?: string, productId = 'misc'): SoldLine => ({
  productId,
  unitPriceCents,
  quantity,
  productName: `catalog's ${productId}`,
  modifiers: addition ? [{ name: addition, quantity: 1 }] : [],
})
const MARKS = { added: '+', made: '=', removed: '-', cancelled: 'x' }
const shown = (lines: readonly Line[]) =>
  lines.map(({ mark, quantity, productName, modifiers }) =>
    [`${mark ? MARKS[mark] : ''}${quantity}`, productName, ...modifiers.map(({ name }) => name)].join(' '),
  )

const SOUP = item(1, 'Soup', 500)
const PIE = item(2, 'Pie', 700, 'Hot')
const LATTE = item(1, 'Latte', 900)

// The closest matches are made first. With 2 hot pies ordered and 3 sold, product, price and
// addition agree: 2 units are kept, and 1 is left over as "+1 Pie Hot". When soup at 500 goes and
// a latte at 900 stays, the product alone would pair the sale with the soup, but the price finds
// the latte first.
test.each([
  ['nothing', [SOUP, PIE], [sold(1, 500), sold(2, 700, 'Hot')], ['1 Soup', '2 Pie Hot']],
  ['another dish', [SOUP], [sold(1, 500), sold(1, 300, '', 'tea')], ['1 Soup', "+1 catalog's tea"]],
  ['more of one', [SOUP, PIE], [sold(1, 500), sold(3, 700, 'Hot')], ['1 Soup', '2 Pie Hot', '+1 Pie Hot']],
  ['less of one', [SOUP, PIE], [sold(1, 500), sold(1, 700, 'Hot')], ['1 Soup', '1 Pie Hot', '-1 Pie Hot']],
  ['a dish that goes', [SOUP, LATTE], [sold(1, 900)], ['1 Latte', '-1 Soup']],
  ['the text of one', [PIE, SOUP], [sold(2, 700, 'Warm'), sold(1, 500)], ['2 Pie Warm', '1 Soup']],
  [
    'one of two equal ones',
    [LATTE, LATTE],
    [sold(1, 900, 'Decaf'), sold(1, 900)],
    ['1 Latte', '1 Latte Decaf'],
  ],
  ['a price', [LATTE, SOUP], [sold(1, 800), sold(1, 500)], ['1 Latte', '1 Soup']],
])('a cashier changes %s in an order', (_, ticket, lines, expected) => {
  const data = { items: ticket, ticket }
  expect(shown(onlineLines(data, undefined, { lines, completedAt: null }))).toEqual(expected)
})

test('an item that is sold in two parts stays one line', () => {
  // Three units for 1000 cents can't share one price in whole cents: 2 at 333 and 1 at 334 make up
  // the sum. The kitchen should still read one line of 3.
  const ticket = [item(2, 'Tea', 333), item(1, 'Tea', 334)]
  const data = { items: [item(3, 'Tea', 0)], ticket }
  const lines = [sold(2, 333), sold(1, 334)]
  expect(shown(onlineLines(data, undefined, { lines, completedAt: null }))).toEqual(['3 Tea'])
})

/**
 * A negative quantity stands for units that the customer no longer wants; they are shown with an
 * "x".
 */
const change = (quantity: number, productName: string, manualAddition?: string): ChangedItem => ({
  productName,
  ...(manualAddition && { manualAddition }),
  quantity,
  amountCents: 0,
})

// In the second case 2 lattes are wanted and 1 of them is new, so they split into "1 Latte" and
// "+1 Latte". In the third, a change of 0 units marks nothing.
test.each([
  // "with nuts" became "without nuts", and the doughnut went
  [
    [item(1, 'Latte', 900, 'No nuts')],
    [change(1, 'Latte', 'No nuts'), change(-1, 'Latte', 'Nuts'), change(-1, 'Doughnut')],
    ['+1 Latte No nuts', 'x1 Latte Nuts', 'x1 Doughnut'],
  ],
  [[SOUP, item(2, 'Latte', 900)], [change(1, 'Latte')], ['1 Soup', '1 Latte', '+1 Latte']],
  [[SOUP], [change(0, 'Soup')], ['1 Soup']],
])('a customer changes an order in the middle of cooking: %#', (items, toMake, expected) => {
  const late = { toMake, backSince: null, unsettled: undefined }
  expect(shown(onlineLines({ items }, late, { lines: [], completedAt: null }))).toEqual(expected)
})
