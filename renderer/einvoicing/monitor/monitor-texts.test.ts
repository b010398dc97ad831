/*
 * Checks the monitor's wording by calling its text functions directly with small literal inputs,
 * without rendering anything.
 */
import { expect, test } from 'vitest'
import { clearedCopyText, docLabel, resendOutcome, when } from './monitor-texts.ts'

// The subtype's first two digits decide the kind. 388 has no word of its own and takes the
// default, and the last row shows that a stored copy outranks the subtype.
test.each([
  ['388', '0200000', false, 'فاتورة مبسطة (388)', 'لا تنطبق (مبسطة)'],
  ['381', '0100000', false, 'إشعار دائن ضريبية (381)', 'لم تُستلم بعد'],
  ['383', '0100000', true, 'إشعار مدين ضريبية (383)', 'محفوظة'],
])('a document of type %s and subtype %s', (invoiceType, invoiceSubtype, cleared, label, copy) => {
  expect(docLabel({ invoiceType, invoiceSubtype })).toBe(label)
  expect(clearedCopyText({ invoiceSubtype, cleared })).toBe(copy)
})

// 15 March 2025 falls in month 9 of 1446. The pattern leaves the separators and the time open, as
// the time depends on the zone of the machine.
test('times are in the Hijri calendar, with Latin digits', () =>
  expect(when('2025-03-15T09:00:00.000Z')).toMatch(/\D9\D+1446/))

test('a resend that was rejected or not carried out is not shown as a success', () => {
  const rejected = { handled: true, status: 'rejected', invoiceId: 'i', icv: 1, accepted: false } as const
  expect(resendOutcome(rejected)).toEqual({ tone: 'bad', text: 'أُرسلت ورفضتها الهيئة — راجع الأخطاء.' })
  expect(resendOutcome({ handled: false, reason: 'not_submitted' })).toEqual({
    tone: 'bad',
    text: 'لا يمكن إعادة إرسال هذه الفاتورة.',
  })
})
