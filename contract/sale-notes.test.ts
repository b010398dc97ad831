/*
 * Checks that a cashier's note survives being written below an order tag and read back, and that
 * other notes yield none.
 */
import { expect, test } from 'vitest'
import { formatRestaurantSaleNotes, getRestaurantCashierNote } from './sale-notes.ts'

test.each([
  ['[dine-in][T4]', ' no onions\nfor Sara \n', '[dine-in][T4]\nno onions\nfor Sara', 'no onions\nfor Sara'],
  ['[takeaway]', ' \n ', '[takeaway]', ''],
  ['[delivery][a]b]', 'ring', '[delivery][a]b]\nring', 'ring'],
])('%s with the note %j', (tag, note, notes, kept) => {
  expect(formatRestaurantSaleNotes(tag, note)).toBe(notes)
  expect(getRestaurantCashierNote(notes)).toBe(kept)
})

// The tag must fill the first line exactly. A trailing space or "\r" breaks the match, and so does
// a line separator inside the code, which the pattern's dot doesn't match.
test.each([
  null,
  undefined,
  '',
  '[dine-in]\n  ',
  '\n[dine-in]\nnote',
  '[drive-in]\nnote',
  '[dine-in] \nnote',
  '[dine-in][\nnote',
  '[dine-in][T4] x\nnote',
  '[dine-in]\r\nnote',
  '[dine-in][T\r4]\nnote',
  '[dine-in][T\u20284]\nnote',
  '[dine-in][T\u20294]\nnote',
  'Platform order\nnote',
])('%j holds no cashier note', notes => expect(getRestaurantCashierNote(notes)).toBe(''))

test('a table code may be missing between its brackets', () => {
  expect(getRestaurantCashierNote('[dine-in][]\nnote')).toBe('note')
})
