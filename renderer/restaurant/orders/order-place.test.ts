/*
 * Checks how an order's destination and heading are worded in both languages, including the cases
 * where the text is passed through unchanged.
 */
import { expect, test } from 'vitest'
import { headingOf, placeOf } from './order-place.ts'

/**
 * Supplies the nulls that a row leaves out.
 */
const NOWHERE = { tableName: null, vehicleNumber: null }

test.each([
  [{ kind: 'dine-in', tableName: '7' }, 'Table\u00a07', 'طاولة\u00a07'],
  [{ kind: 'dine-in', tableName: ' TABLE by the door' }, ' TABLE by the door', ' TABLE by the door'],
  [{ kind: 'dine-in', tableName: 'طاولة 7' }, 'طاولة 7', 'طاولة 7'],
  [{ kind: 'drive-thru', vehicleNumber: 3 }, 'Car\u00a03', 'سيارة\u00a03'],
  [{ kind: 'drive-thru' }, 'Car', 'سيارة'],
] as const)('%j goes to "%s"', (place, en, ar) =>
  expect(placeOf({ ...NOWHERE, ...place })).toEqual({ en, ar }),
)

/**
 * The order number matters only to headingOf, which needs it to build an English heading.
 */
const CAR = { kind: 'drive-thru', tableName: null, vehicleNumber: 3, orderNumber: 12 } as const

// A table code wins over label and destination; with neither code nor label, the last four
// characters of the id serve, here "9f3c".
test.each([
  [{ tableCode: 'T01', label: 'Sara', destination: CAR }, 'T01', 'T01'],
  [{ tableCode: null, label: 'Sara' }, 'Sara', 'Sara'],
  [{ tableCode: null, label: null }, '#9f3c', '#9f3c'],
  [{ tableCode: null, label: 'طلب سيارة #12', destination: CAR }, 'Car\u00a03 · #12', 'طلب سيارة #12'],
  [{ tableCode: null, label: 'طلب #a', destination: { ...CAR, orderNumber: null } }, 'طلب #a', 'طلب #a'],
])('%j is headed "%s"', (order, en, ar) =>
  expect(headingOf({ id: 'order-77a19f3c', ...order })).toEqual({ en, ar }),
)
