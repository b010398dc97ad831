/*
 * Holds the English and Arabic texts of the menu screens as plain data, in one table for the page,
 * one for the item dialog and one for the VAT categories. Components pass an entry to the `t` that
 * `useT` gives them, which returns the text to show. `satisfies` checks the entries but keeps the
 * exact keys, so a misspelled key does not compile. The menu page looks up its tab texts by the
 * tab's own value, so `items`, `supplies` and `options` must keep their names. `{name}` in the
 * delete question is plain text here and has to stay in both languages.
 */
import type { VatCategory } from '#common/vat-exemptions.ts'
import type { Label } from '#renderer/ui/language.ts'

/** The texts of the menu page. */
export const menu = {
  restaurant: { en: 'Restaurant', ar: 'المطعم' },
  title: { en: 'Menu', ar: 'المنيو' },
  sections: { en: 'Menu sections', ar: 'أقسام المنيو' },
  items: { en: 'Items', ar: 'الأصناف' },
  supplies: { en: 'Supplies', ar: 'المستلزمات' },
  options: { en: 'Options', ar: 'الخيارات' },
  exportHint: { en: 'Export menu to Excel', ar: 'تصدير المنيو Excel' },
  exportFailed: { en: 'Could not export the menu', ar: 'تعذر تصدير المنيو' },
  categoriesAndUnits: { en: 'Categories and units', ar: 'الفئات والوحدات' },
  demoItems: { en: 'Demo items', ar: 'أصناف تجريبية' },
  loadDemoItems: { en: 'Load 12 demo items', ar: 'تحميل 12 صنف تجريبي' },
  seeding: { en: 'Seeding...', ar: 'جارٍ الإضافة...' },
  newItem: { en: 'New item', ar: 'صنف جديد' },
  addItem: { en: 'Add item', ar: 'إضافة صنف' },
  editItem: { en: 'Edit item', ar: 'تعديل الصنف' },
  deleteItem: { en: 'Delete item', ar: 'حذف الصنف' },
  deleteQuestion: {
    en: 'Delete "{name}" from menu? It will be hidden (disabled).',
    ar: 'هل أنت متأكد من حذف "{name}" من المنيو؟ سيختفي من قائمة المنيو (تعطيل).',
  },
  delete: { en: 'Delete', ar: 'حذف' },
  deleting: { en: 'Deleting...', ar: 'جارٍ الحذف...' },
  empty: { en: 'Menu is empty — add your first item', ar: 'المنيو فارغ — أضف أول صنف' },
  loadFailed: { en: 'Failed to load menu items', ar: 'تعذر تحميل أصناف المنيو' },
} satisfies Record<string, Label>

/** The texts of the item dialog. */
export const itemForm = {
  name: { en: 'Item name', ar: 'اسم الصنف' },
  nameExample: { en: 'e.g. Latte', ar: 'مثال: لاتيه' },
  category: { en: 'Category', ar: 'القسم' },
  noCategory: { en: 'No category', ar: 'بدون قسم' },
  vat: { en: 'VAT', ar: 'الضريبة' },
  exemptionReason: { en: 'Exemption reason', ar: 'سبب الإعفاء' },
  vatNote: {
    en: 'Applied automatically on sale; users with the discount permission can change it per line on the sale screen.',
    ar: 'تُطبَّق تلقائيًا عند البيع، ويقدر من لديه صلاحية الخصم تغييرها للسطر في شاشة البيع.',
  },
  hasExpiry: { en: 'Has an expiry date', ar: 'له تاريخ صلاحية' },
  expiryNote: {
    en: 'Expiry becomes required on purchase and receipt, and the item shows in expiring-soon / expired alerts.',
    ar: 'تاريخ الانتهاء يصبح إلزاميًا عند الشراء والاستلام، ويظهر في تنبيهات «قريب الانتهاء» و«منتهي الصلاحية».',
  },
  saving: { en: 'Saving...', ar: 'جارٍ الحفظ...' },
  nameMissing: { en: 'Item name is required', ar: 'اسم الصنف مطلوب' },
  priceInvalid: { en: 'Invalid price', ar: 'السعر غير صالح' },
  unitMissing: {
    en: 'No unit found — create a unit from Products first',
    ar: 'لا توجد وحدة — أنشئ وحدة من إدارة المنتجات أولاً',
  },
} satisfies Record<string, Label>

/**
 * Typed as a full `Record`, unlike the tables above, so a category added to `VatCategory` does not
 * compile here until it has a text. `VatFields` looks the text up by the code: `Z` gives
 * "Zero-rated (0%)". The percentages are only words, and changing them here changes no
 * calculation.
 */
export const vatCategories: Record<VatCategory, Label> = {
  S: { en: 'Standard rate (15%)', ar: 'خاضع للضريبة الأساسية (15%)' },
  Z: { en: 'Zero-rated (0%)', ar: 'صفرية (0%)' },
  E: { en: 'Exempt', ar: 'معفاة من الضريبة' },
}
