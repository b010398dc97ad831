/*
 * Holds the English and Arabic texts of the design panel, for both the retail and the café
 * variant. `designs.ts` picks the texts that differ between the two, and the rest are shared by
 * the choices, the buyer number bar and the offers to add a hidden row.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * `satisfies` checks that each entry is a label yet keeps the exact keys, so a misspelt
 * `designLabels.…` doesn't compile. The two `AddItem` entries agree in English but not in Arabic,
 * and so can't be merged. `saved` ends in a colon and a space, which leaves room for text after
 * it. A leading `+` is part of the text itself.
 */
export const designLabels = {
  retailTitle: {
    en: 'Retail invoice template — edit directly in the sheet (A4)',
    ar: 'قالب فاتورة التجزئة — تحرير مباشر داخل الورقة (A4)',
  },
  retailSheet: { en: 'Retail invoice template', ar: 'قالب فاتورة التجزئة' },
  retailAddItem: { en: '+ Item', ar: '+ منتج' },
  retailHint: {
    en: 'Type directly inside the invoice fields — live update as you type. Demo only.',
    ar: 'اكتب مباشرة داخل حقول الفاتورة — بما فيها اسم المؤسسة — التحديث حي أثناء الكتابة. تجريبي: لا يُنشئ بيعًا ولا يحفظ.',
  },
  cafeTitle: {
    en: 'Café invoice template — edit directly in the sheet (demo)',
    ar: 'قالب فاتورة الكافيه — تحرير مباشر داخل الورقة (تجريبي)',
  },
  cafeSheet: { en: 'Café invoice template', ar: 'قالب فاتورة الكافيه' },
  cafeAddItem: { en: '+ Item', ar: '+ صنف' },
  cafeHint: {
    en: 'Type directly inside the invoice fields — live update as you type. Demo only.',
    ar: 'اكتب مباشرة داخل حقول الفاتورة — التحديث حي أثناء الكتابة. تجريبي: لا يُنشئ بيعًا ولا يحفظ.',
  },
  simplified: { en: 'Simplified B2C', ar: 'مبسطة B2C' },
  standard: { en: 'Standard B2B', ar: 'ضريبية B2B' },
  orderType: { en: 'Order type', ar: 'نوع الطلب' },
  dineIn: { en: 'dine-in', ar: 'صالة' },
  takeaway: { en: 'takeaway', ar: 'سفري' },
  delivery: { en: 'delivery', ar: 'توصيل' },
  savePdf: { en: 'Save PDF', ar: 'حفظ PDF' },
  saving: { en: 'Saving...', ar: 'جارٍ الحفظ...' },
  saved: { en: 'PDF saved: ', ar: 'تم حفظ PDF: ' },
  saveCancelled: { en: 'Save cancelled', ar: 'أُلغي الحفظ' },
  buyerVatRequired: {
    en: 'Buyer VAT number (15 digits) — required to show the tax invoice',
    ar: 'الرقم الضريبي للمشتري (15 رقمًا) — مطلوب لعرض الفاتورة الضريبية',
  },
  buyerVatInvalid: {
    en: 'Invalid buyer VAT number (15 digits starting/ending with 3) — standard invoice blocked',
    ar: 'الرقم الضريبي للمشتري غير صالح (15 رقمًا يبدأ وينتهي بـ 3) — لن تُعرض فاتورة ضريبية',
  },
  addBuyerName: { en: '+ Buyer name', ar: '+ اسم العميل' },
  addBuyerCr: { en: '+ CR number', ar: '+ سجل تجاري' },
  addBuyerAddress: { en: '+ Buyer address', ar: '+ عنوان المشتري' },
  addTable: { en: '+ Table', ar: '+ طاولة' },
} satisfies Record<string, Label>
