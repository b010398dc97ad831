/*
 * Checks enteredPayment with a table of sale type, method, total and amount received, each against
 * the expected payments or problem. Only the fields named in a row are compared, so a row may
 * leave some out.
 */
import { expect, test } from 'vitest'
import { enteredPayment } from './entered-payment.ts'

const cash = (amount: number) => ({ method: 'cash', amount })
const card = (amount: number) => ({ method: 'card', amount, reference: null })
const credit = (amount: number) => ({ method: 'credit', amount })

// The cash limit is the larger of 20 times the total and the total plus 1000. For 10 that is 1010,
// for 100 it is 2000; both have a row at the limit and one a cent above.
test.each([
  ['cash', 'cash', 37.25, 100, { payments: [cash(100)], change: 62.75 }],
  ['cash', 'cash', 37.25, 37.24, { problem: 'insufficientPayment' }],
  ['cash', 'cash', 10, 1010, { payments: [cash(1010)], change: 1000 }],
  ['cash', 'cash', 10, 1010.01, { problem: 'cashTooLarge' }],
  ['cash', 'cash', 100, 2000, { change: 1900 }],
  ['cash', 'cash', 100, 2000.01, { problem: 'cashTooLarge' }],
  ['cash', 'cash', 900_000_000, 1_000_000_000, { problem: 'cashTooLarge' }],
  ['cash', 'cash', 10, 1e19, { problem: 'cashTooLarge' }],
  ['cash', 'cash', 0, 0, { problem: 'nothingDue' }],
  ['cash', 'card', 37.25, 1, { payments: [card(37.25)], change: 0 }],
  ['credit', 'cash', 37.3, 0, { payments: [credit(37.3)], onAccount: 37.3 }],
  ['credit', 'card', 37.3, 10.1, { payments: [card(10.1), credit(27.2)], onAccount: 27.2 }],
  ['credit', 'card', 37.3, 0, { problem: 'nothingByCard' }],
  ['credit', 'cash', 37.3, 37.3, { payments: [cash(37.3)], onAccount: 0 }],
  ['credit', 'cash', 37.3, 37.31, { problem: 'aboveTotal' }],
] as const)('a %s sale by %s of %d with %d received', (saleType, method, total, received, entered) =>
  expect(enteredPayment({ saleType, method, total, received })).toMatchObject(entered),
)
