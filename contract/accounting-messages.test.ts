/*
 * Pins the Arabic given for refusals of the books, both fixed sentences and those with a changing
 * part. Each row holds an English message and the exact Arabic, or undefined where none may be
 * found.
 */
import { expect, test } from 'vitest'
import { accountingMessageAr } from './accounting-messages.ts'

/**
 * Takes the amount already formatted, so the rows state the expected decimals themselves.
 */
const unmatched = (difference: string) =>
  `الحركات المختارة لا تطابق رصيد الكشف (الفرق \u2066${difference}\u2069).`

// 'constructor' guards against finding inherited object members. The differences cover a negative
// amount, one below a whole unit (5 gives 0.05) and one without thousands separators.
test.each([
  [' Accounting is not enabled. ', 'المحاسبة غير مفعّلة.'],
  ['accounting is not enabled.', undefined],
  ['constructor', undefined],
  ['Account 1100 cannot be posted to.', 'لا يمكن الترحيل على الحساب 1100.'],
  [
    'Account 1200 is a control account and cannot be posted to manually.',
    'الحساب 1200 حساب مراقبة يُرحَّل تلقائيًا ولا يُقيَّد عليه يدويًا.',
  ],
  ['Journal entry is not balanced (101 vs 100).', 'القيد غير متوازن: المدين لا يساوي الدائن.'],
  ['Selected transactions do not match the statement balance (difference -250).', unmatched('-2.50')],
  ['Selected transactions do not match the statement balance (difference 5).', unmatched('0.05')],
  [
    'Selected transactions do not match the statement balance (difference 123456789).',
    unmatched('1234567.89'),
  ],
  ['System account missing: vat_input', 'حساب نظام مفقود: vat_input'],
  ['The year 2025 is closed; its months cannot be reopened.', 'سنة 2025 مقفلة، ولا يمكن إعادة فتح أشهرها.'],
  ['The year 25 is closed; its months cannot be reopened.', undefined],
])('the Arabic of "%s"', (message, arabic) => expect(accountingMessageAr(message)).toBe(arabic))
