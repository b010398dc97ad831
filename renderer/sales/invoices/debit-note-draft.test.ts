/*
 * Checks how the lines of a sale and the typed texts become the rows, lines, total and sendable
 * flag of a debit note.
 */
import { expect, test } from 'vitest'
import { debitNoteDraft } from './debit-note-draft.ts'

/**
 * Tea is on two lines under two names. Its 0.1 and 0.2 add up to 0.30000000000000004 as plain
 * numbers, so the exact 0.3 expected below needs sums in cents.
 */
const sold = [
  { productId: 'tea', productSku: 'tea', productName: 'Tea', lineTotal: 0.1 },
  { productId: 'milk', productSku: 'milk', productName: 'Milk', lineTotal: 6.5 },
  { productId: 'tea', productSku: 'tea', productName: 'Tea, renamed', lineTotal: 0.2 },
  { productId: 'dates', productSku: 'dates', productName: 'Dates', lineTotal: 20 },
]

test('a product on several lines has one row, with its first name and the sum of its lines', () => {
  expect(debitNoteDraft(sold, {}).rows.map(({ name, charged }) => [name, charged])).toEqual([
    ['Tea', 0.3],
    ['Milk', 6.5],
    ['Dates', 20],
  ])
})

test('only amounts above 0 are sent, in the order of the sale', () => {
  expect(debitNoteDraft(sold, { dates: '0.2', milk: '0', tea: '0.1' })).toMatchObject({
    lines: [
      { productId: 'tea', amount: 0.1 },
      { productId: 'dates', amount: 0.2 },
    ],
    total: 0.3,
  })
})

// In the third case one amount out of range blocks the whole note, though the 5 for tea alone
// could be sent.
test.each([
  [{ tea: '', milk: '.', dates: '0' }, false],
  [{ tea: '999999999.99' }, true],
  [{ tea: '5', milk: '1000000000' }, false],
  [{ tea: '9'.repeat(30) }, false],
])('amounts %j can be sent: %s', (typed, isSendable) => {
  expect(debitNoteDraft(sold, typed).isSendable).toBe(isSendable)
})
