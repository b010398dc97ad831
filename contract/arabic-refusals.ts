/*
 * The Arabic text of a refusal doubles as its key. A service words a refusal in Arabic, and a
 * screen in English looks that text up here to get the English beside it. The lookup runs over the
 * buying messages and those below, so an entry is found only while its Arabic matches the thrown
 * text exactly.
 */
import { procurementMessages } from './procurement-messages.ts'

/** Beside those of buying, the refusals that the services word in Arabic. Screens in English show the English text. */
export const arabicRefusals = {
  booksMissing: {
    en: 'Switch accounting on and enter the opening balances: the balance sheet comes from the ledger.',
    ar: 'فعّل المحاسبة وأدخل الأرصدة الافتتاحية لإصدار ميزانية من دفتر الأستاذ.',
  },
  orderNotCollectable: {
    en: 'Check this order before you take money for it: it is cancelled, paid, or not assigned to this device.',
    ar: 'يجب مراجعة حالة الطلب قبل تحصيله: ملغي أو مدفوع أو غير مسند لهذا الجهاز.',
  },
  refundBelowReturn: {
    en: 'The amount must be that of the returned goods. Choose the quantity that came back, or settle what the shop keeps separately.',
    ar: 'يجب أن يطابق المبلغ مردود مستند المرتجع. اختر الكمية الفعلية، أو سجّل تسوية مستقلة للمبلغ المحتفظ به؛ لا يُخصم من الصندوق مبلغ غير مردود فعلًا.',
  },
  expenseTax: {
    en: 'Enter the VAT of the expense, at most its amount, and how much of it is recoverable.',
    ar: 'حدد مبلغ ضريبة المصروف وأهلية الخصم، ضمن إجمالي المصروف.',
  },
} as const

/**
 * Compares the whole text, so a message with an added detail or a changed mark gives undefined.
 * Buying messages come first and win if two Arabic texts are equal.
 */
export const arabicRefusalEn = (message: string): string | undefined =>
  [...Object.values(procurementMessages), ...Object.values(arabicRefusals)].find(({ ar }) => ar === message)
    ?.en
