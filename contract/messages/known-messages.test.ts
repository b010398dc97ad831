/*
 * Checks messageLabel against the whole list of known messages, in both directions: from an
 * English sentence to its Arabic, and from a stored Arabic one to its English. The sentences are
 * finished texts, with any detail already in place, so the lookup has to find the message and cut
 * the detail out again.
 */
import { expect, test } from 'vitest'
import { messageLabel } from './known-messages.ts'

// A row with undefined expects the text back unchanged in both languages, through the default ar =
// en. Such rows fix that matching is case-sensitive, covers the whole sentence and isn't fooled by
// names every object inherits, such as "constructor".
test.each([
  ['Accounting is not enabled.', 'المحاسبة غير مفعّلة.'],
  ['accounting is not enabled.', undefined],
  ['constructor', undefined],
  ['Account 1100 cannot be posted to.', 'لا يمكن الترحيل على الحساب \u20681100\u2069.'],
  [
    'Account 1200 is a control account and cannot be posted to manually.',
    'الحساب \u20681200\u2069 حساب مراقبة يُرحَّل تلقائيًا ولا يُقيَّد عليه يدويًا.',
  ],
  ['Journal entry is not balanced (101 vs 100).', 'القيد غير متوازن: المدين لا يساوي الدائن.'],
  [
    'Selected transactions do not match the statement balance (difference -2.50).',
    'الحركات المختارة لا تطابق رصيد الكشف (الفرق \u2068-2.50\u2069).',
  ],
  ['Invalid expiry date.', 'تاريخ الانتهاء غير صحيح.'],
  ['Invalid expiry date (Milk (1 L)).', 'تاريخ الانتهاء غير صحيح — \u2068Milk (1 L)\u2069.'],
  ['Invalid expiry date', undefined],
  ['Invalid expiry date. Check it.', undefined],
  ['Line 2: Invalid expiry date.', undefined],
  [
    'Return quantity exceeds remaining quantity for Tea $& Co..',
    'الكمية المرتجعة أكبر من الكمية المتبقية من \u2068Tea $& Co.\u2069.',
  ],
])('the Arabic of "%s"', (en, ar = en) => expect(messageLabel(en)).toEqual({ en, ar }))

test('a text that the service words in Arabic has its English', () => {
  const ar = 'تجاوزت الفاتورة الحد الائتماني للمورد.'
  expect(messageLabel(ar)).toEqual({ en: 'The purchase exceeds the credit limit of this supplier.', ar })
})
