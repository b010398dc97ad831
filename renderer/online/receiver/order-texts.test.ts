/*
 * Checks that a Latin and an Arabic product name are joined into one line, each inside its own
 * direction isolate.
 */
import { expect, test } from 'vitest'
import { itemsOf } from './order-texts.ts'

test('the items stand in one line', () => {
  const item = { productId: null, unitPriceCents: 100, lineTotalCents: 100 }
  const items = [
    { ...item, quantity: 2, productName: 'Latte' },
    { ...item, quantity: 1, productName: 'كيكة' },
  ]
  expect(itemsOf({ items })).toBe('2× \u2068Latte\u2069، 1× \u2068كيكة\u2069')
})
