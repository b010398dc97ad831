/*
 * Checks how orders placed before a restore or a connection are sorted, and which next step they
 * are offered.
 */
import { expect, test } from 'vitest'
import type { PlacedBefore } from '#contract/restaurant.ts'
import { earlierLast, takeOn } from './earlier-orders.ts'

test('what may have been made already stands behind the rest, each kind together', () => {
  // Orders 1 and 4 are of one kind but stand apart, which shows that a kind is gathered and keeps
  // its inner order.
  const orders: { id: number; placedBefore?: PlacedBefore }[] = [
    { id: 1, placedBefore: 'connection' },
    { id: 2 },
    { id: 3, placedBefore: 'restore' },
    { id: 4, placedBefore: 'connection' },
    { id: 5 },
  ]
  expect(earlierLast(orders).map(({ id }) => id)).toEqual([2, 5, 3, 1, 4])
})

test.each([
  ['pending', ['preparing']],
  ['preparing', ['ready']],
  ['ready', undefined],
] as const)('taking on a %s order never hands it over', (status, steps) =>
  expect(takeOn({ status })?.steps).toEqual(steps),
)
