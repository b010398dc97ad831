/*
 * Pins the Arabic wording that the kitchen reads. Orders are parsed and normalized from a small
 * payload and then get normalized fields laid over them, so the normalizer's defaults show up in
 * the expected texts.
 */
import { expect, test } from 'vitest'
import { kitchenLabel, kitchenNotes } from './kitchen-text.ts'
import { type NormalizedOnlineOrder, normalizeOnlineOrder, parseOnlineOrder } from './platform-order.ts'

/**
 * 23 is the total of the line, not the price of one cup. No order total is declared, so the notes
 * show 23.00.
 */
const coffee = { product_name: 'قهوة', quantity: 2, total_price: 23, manual_addition: 'بدون سكر' }
const orderOf = (fields: Partial<NormalizedOnlineOrder>): NormalizedOnlineOrder => ({
  ...normalizeOnlineOrder(parseOnlineOrder({ id: '0123456789', status: 'received', items: [coffee] })),
  ...fields,
})

// A table name that already begins with the word for table doesn't get it twice. Without an order
// number, the first eight characters of the id stand in, and vehicle number 0 counts as none.
test.each([
  [{ kind: 'dine-in', tableName: 'T 4', orderNumber: 12 }, 'طاولة T 4 #12'],
  [{ kind: 'dine-in', tableName: ' طاولة   5', orderNumber: 12 }, 'طاولة 5 #12'],
  [{ kind: 'dine-in' }, 'طاولة #01234567'],
  [{ orderNumber: 12, vehicleNumber: 3 }, 'طلب سيارة #12 · سيارة\u00a03'],
  [{ orderNumber: 12, vehicleNumber: 0 }, 'طلب سيارة #12'],
] as const)('the kitchen calls %o %s', (fields, label) => expect(kitchenLabel(orderOf(fields))).toBe(label))

test('the notes hold the whole order', () => {
  expect(kitchenNotes(orderOf({ orderNumber: 12, notes: 'بسرعة' })).split('\n')).toEqual([
    'طلب أونلاين #12 (سيارة)',
    '2 × قهوة — إضافة: بدون سكر',
    'الإجمالي: 23.00 ر.س — غير مدفوع (يُحصّل في الكاشير)',
    'ملاحظات العميل: بسرعة',
  ])
  const [title, , total, ...rest] = kitchenNotes(orderOf({ kind: 'dine-in', paymentStatus: 'paid' })).split(
    '\n',
  )
  // The two spaces are what a missing order number leaves in the middle, where trim doesn't reach.
  expect([title, total, rest]).toEqual(['طلب أونلاين  (صالة)', 'الإجمالي: 23.00 ر.س — مدفوع', []])
})
