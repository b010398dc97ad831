/*
 * Holds the English and Arabic texts of the supplies list, its table and its dialog, together with
 * the messages that refuse an invalid form.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * `satisfies` checks that each entry is a complete label yet keeps the exact keys, so a misspelled
 * key fails to compile where it is used. The last four entries are thrown by `supplyRequest` as
 * refusals, and its test compares against the English text from here, so a new wording needs no
 * change there.
 */
export const supplies = {
  search: { en: 'Search supplies', ar: 'بحث المستلزمات' },
  searchHint: { en: 'Search supplies...', ar: 'ابحث في المستلزمات...' },
  newSupply: { en: 'New supply', ar: 'مستلزم جديد' },
  editSupply: { en: 'Edit supply', ar: 'تعديل مستلزم' },
  help: {
    en: 'Supplies (cups, plates, spoons, napkins…) never appear in the menu or on the sale screen. Add stock in Purchases; record what is used in Inventory (adjustment).',
    ar: 'المستلزمات (أكواب، صحون، ملاعق، مناديل…) لا تظهر في المنيو ولا في شاشة البيع. تُضاف كمياتها من «المشتريات»، ويُسجَّل المستهلك منها من «المخزون» (تسوية).',
  },
  loadFailed: { en: 'Failed to load supplies', ar: 'تعذر تحميل المستلزمات' },
  none: { en: 'No supplies yet', ar: 'لا توجد مستلزمات بعد' },
  supply: { en: 'Supply', ar: 'المستلزم' },
  purchasePrice: { en: 'Purchase price', ar: 'سعر الشراء' },
  onHand: { en: 'On hand', ar: 'الرصيد' },
  low: { en: 'low', ar: 'منخفض' },
  alertAt: { en: 'Alert at', ar: 'حد التنبيه' },
  edit: { en: 'Edit', ar: 'تعديل' },
  name: { en: 'Name', ar: 'اسم المستلزم' },
  nameHint: { en: 'e.g. Paper cups 8 oz', ar: 'مثال: أكواب ورقية 8 أونص' },
  alertWhenAt: { en: 'Alert when at', ar: 'نبّهني عند' },
  saving: { en: 'Saving...', ar: 'جارٍ الحفظ...' },
  nameMissing: { en: 'Name is required', ar: 'اسم المستلزم مطلوب' },
  unitMissing: { en: 'Choose a unit', ar: 'اختر الوحدة' },
  priceInvalid: { en: 'Invalid purchase price', ar: 'سعر الشراء غير صالح' },
  alertLevelInvalid: { en: 'Invalid alert level', ar: 'حد التنبيه غير صالح' },
} satisfies Record<string, Label>
