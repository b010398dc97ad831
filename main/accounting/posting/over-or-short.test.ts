import { expect, test } from 'vitest'
import { overOrShort, type UncountedCash } from './over-or-short.ts'

type Cash = [kind: UncountedCash['kind'], amountCents: number, isShared?: boolean]

test.each<[string, counted: number, Cash[], cents: number]>([
  ['nothing but sales', -5, [], -5],
  ['a debt that was paid into the drawer', 100, [['customer_payment', 100]], 0],
  ['a paid debt that never reached the drawer', 0, [['customer_payment', 100]], -100],
  ['a refund, and 3 missing', -26, [['return', -23]], -3],
  ['a supplier paid from the drawer, and 2 too many', -498, [['supplier_payment', -500]], 2],
  ['a supplier paid from the safe, and 3 missing', -3, [['supplier_payment', -500]], -3],
  [
    'one supplier paid from the safe and two from the drawer',
    -60,
    [
      ['supplier_payment', -50],
      ['supplier_payment', -31],
      ['supplier_payment', -29],
    ],
    0,
  ],
  [
    'sales of the owner in the drawer, with 7 missing',
    43,
    [
      ['sale', 40],
      ['sale', 10],
    ],
    -7,
  ],
  [
    'sales of the owner at another till, with 10 more than expected',
    10,
    [
      ['sale', 40],
      ['sale', 10],
    ],
    10,
  ],
  ['a debt that was paid into the other open drawer', 0, [['customer_payment', 100, true]], 0],
])('%s', (_, counted, cash, cents) => {
  const uncounted = cash.map(([kind, amountCents, isShared = false], index) => ({
    documentId: `${index}`,
    kind,
    amountCents,
    isShared,
  }))
  expect(overOrShort(counted, uncounted).cents).toBe(cents)
})
