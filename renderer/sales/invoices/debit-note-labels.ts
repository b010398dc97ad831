/*
 * Holds the English and Arabic texts of the debit note dialog, which picks the one to show through
 * `t`.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * The keys `cash`, `card` and `credit` must match the payment methods, because the dialog finds
 * the text of each choice with `debitNote[value]`. `satisfies` checks that every entry is a
 * `Label` yet keeps the exact keys, so a misspelt key fails to compile where it is used.
 */
export const debitNote = {
  title: { en: 'Debit note on invoice', ar: 'إشعار مدين على الفاتورة' },
  explanation: {
    en: 'Raises the amount due on an issued invoice (price charged too low, extra charge after the sale). Enter the extra amount including VAT per item — the original invoice does not change; the note is sent to ZATCA linked to it.',
    ar: 'يُستخدم لزيادة المبلغ المستحق على فاتورة صادرة (سعر أقل من الصحيح، أو رسوم إضافية بعد البيع). اكتب المبلغ الإضافي شامل الضريبة لكل صنف — الفاتورة الأصلية لا تتغير، ويُرسل الإشعار لهيئة الزكاة مرتبطًا بها.',
  },
  reason: { en: 'Reason', ar: 'سبب الإشعار' },
  reasonPlaceholder: { en: 'e.g. price correction', ar: 'مثال: تصحيح سعر صنف' },
  collect: { en: 'Collect the extra amount', ar: 'تحصيل المبلغ الإضافي' },
  cash: { en: 'Cash', ar: 'نقدًا' },
  card: { en: 'Card', ar: 'بطاقة' },
  credit: { en: 'On the customer account', ar: 'على حساب العميل (آجل)' },
  cashInNoShift: {
    en: 'You have no open shift, so no shift will show this cash.',
    ar: 'ليست لديك وردية مفتوحة، فلن يظهر هذا المبلغ النقدي في أي وردية.',
  },
  total: { en: 'Note total (VAT included)', ar: 'إجمالي الإشعار (شامل الضريبة)' },
  issue: { en: 'Issue debit note', ar: 'إصدار الإشعار المدين' },
} satisfies Record<string, Label>
