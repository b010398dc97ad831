/*
 * Holds the register's texts as pairs of English and Arabic, from which the screens pick one by
 * the current language. Words in braces, such as `{name}` and `{count}`, are places to fill in and
 * have to be spelled alike in both languages. The texts carry no logic, but some are joined to
 * other text, so their spaces and colons matter.
 */
import type { OrderType } from '#contract/restaurant.ts'
import type { Label } from '#renderer/ui/language.ts'

/**
 * `satisfies` checks that each entry has a proper label and still keeps the exact keys, so a
 * misspelled key fails to compile. `occupied` begins with a space because it follows other text.
 * `noSaleItem` ends in a colon because the scanned code comes after it, as in "No sale item has
 * this barcode: cups".
 */
export const cafeRegister = {
  title: { en: 'Restaurant POS', ar: 'نقطة بيع المطعم' },
  loadFailed: { en: 'Failed to load items', ar: 'تعذر تحميل الأصناف' },
  emptyMenu: {
    en: 'No items — add products from product management',
    ar: 'لا توجد أصناف — أضف منتجات من إدارة المنتجات',
  },
  cart: { en: 'Order cart', ar: 'سلة الطلب' },
  currentOrder: { en: 'Current order', ar: 'الطلب الحالي' },
  orderType: { en: 'Order type', ar: 'نوع الطلب' },
  table: { en: 'Table', ar: 'الطاولة' },
  noTable: { en: 'No table', ar: 'بدون طاولة' },
  occupied: { en: ' (occupied)', ar: ' (مشغولة)' },
  emptyCart: { en: 'Tap an item to add it', ar: 'اضغط على صنف لإضافته' },
  increase: { en: 'Increase quantity', ar: 'زيادة الكمية' },
  decrease: { en: 'Decrease quantity', ar: 'إنقاص الكمية' },
  addOn: { en: 'Custom add-on', ar: 'إضافة يدوية' },
  editAddOn: { en: 'Edit add-on', ar: 'تعديل الإضافة' },
  addOnExplanation: {
    en: 'Applies to all items on this line without changing the price. Leave blank to remove.',
    ar: 'تُطبّق على الكمية في هذا السطر دون تغيير السعر. اترك الحقل فارغًا لإزالة الإضافة.',
  },
  addOnField: { en: 'Sauce or add-on', ar: 'الصوص أو الإضافة' },
  addOnExample: { en: 'e.g. garlic sauce on the side', ar: 'مثال: صوص ثوم على جنب' },
  vat: { en: 'VAT', ar: 'الضريبة' },
  vatOf: { en: 'VAT of {name}', ar: 'ضريبة {name}' },
  exemptionReason: { en: 'Exemption reason', ar: 'سبب الإعفاء' },
  note: { en: 'Internal order note', ar: 'ملاحظة داخلية للطلب' },
  noteExample: { en: 'e.g. follow up with the shift cashier', ar: 'مثال: يتابع الطلب الموظف المناوب' },
  noteHint: {
    en: 'Staff only. This note is not printed on the receipt.',
    ar: 'تظهر للموظفين فقط ولا تُطبع على الفاتورة.',
  },
  invoiceCreated: { en: 'Invoice created', ar: 'تم إنشاء الفاتورة' },
  pay: { en: 'Pay', ar: 'الدفع' },
  clear: { en: 'Clear', ar: 'مسح' },
  dealtWith: { en: 'Done', ar: 'تم' },
  confirmClear: { en: 'Press again', ar: 'اضغط مرة أخرى' },
  noSaleItem: { en: 'No sale item has this barcode:', ar: 'لا يوجد صنف بيع بهذا الباركود:' },
  lookUpFailed: { en: 'Barcode lookup failed', ar: 'تعذر البحث عن الباركود' },
  scanUnsupported: {
    en: 'Scanned code has unsupported characters. Check the scanner layout.',
    ar: 'الكود الممسوح يحتوي على رموز غير مدعومة. تحقق من لغة/تخطيط الماسح.',
  },
  optionsFailed: {
    en: 'The options could not be loaded, so the item was not added. Try again.',
    ar: 'تعذر تحميل الخيارات، فلم يُضف الصنف إلى الطلب. حاول مرة أخرى.',
  },
} satisfies Record<string, Label>

/**
 * The `Record` type demands a label for each order type, so a new one fails to compile until it is
 * named here. These are for display; the tag in a sale's notes uses the key itself, such as
 * `[dine-in]`.
 */
export const ORDER_TYPE_LABEL: Record<OrderType, Label> = {
  'dine-in': { en: 'Dine In', ar: 'صالة' },
  takeaway: { en: 'Takeaway', ar: 'سفري' },
  delivery: { en: 'Delivery', ar: 'توصيل' },
}

/**
 * `required` ends in a colon and a space, ready for what is still to be chosen.
 */
export const optionChooser = {
  options: { en: 'Options', ar: 'الخيارات' },
  single: { en: 'Single', ar: 'اختيار واحد' },
  multiple: { en: 'Multiple', ar: 'اختيارات متعددة' },
  atMost: { en: 'up to {count}', ar: 'حتى {count}' },
  required: { en: 'Required: ', ar: 'اختر المطلوب: ' },
  tooMany: { en: 'An item takes at most {count} options.', ar: 'الحد الأقصى للصنف {count} خيارًا.' },
  addToCart: { en: 'Add to cart', ar: 'إضافة للسلة' },
} satisfies Record<string, Label>
