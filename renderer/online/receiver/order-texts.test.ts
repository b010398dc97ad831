import { expect, test } from 'vitest'
import { itemsOf, placeOf } from './order-texts.ts'

const NOWHERE = { tableName: null, vehicleNumber: null }

test.each([
  [{ kind: 'dine-in', tableName: '7' }, 'Table 7', 'طاولة 7'],
  [{ kind: 'dine-in', tableName: ' TABLE by the door' }, ' TABLE by the door', ' TABLE by the door'],
  [{ kind: 'dine-in', tableName: 'طاولة 7' }, 'طاولة 7', 'طاولة 7'],
  [{ kind: 'drive-thru', vehicleNumber: 3 }, 'Car 3', 'سيارة 3'],
  [{ kind: 'drive-thru' }, 'Car ', 'سيارة '],
] as const)('%j goes to "%s"', (place, en, ar) =>
  expect(placeOf({ ...NOWHERE, ...place })).toEqual({ en, ar }),
)

test('the items stand in one line', () => {
  const item = { productId: null, unitPriceCents: 100, lineTotalCents: 100 }
  const items = [
    { ...item, quantity: 2, productName: 'Latte' },
    { ...item, quantity: 1, productName: 'كيكة' },
  ]
  expect(itemsOf({ items })).toBe('2× \u2068Latte\u2069، 1× \u2068كيكة\u2069')
})
