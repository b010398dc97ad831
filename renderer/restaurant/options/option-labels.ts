/*
 * Holds the English and Arabic texts of the options tab in one table, shared by its panel, its
 * cards and the option rows.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * `satisfies` checks the entries against `Label` and keeps the literal keys, so removing a text
 * that is still used fails to compile where it is used. `option` serves twice in the rows: on the
 * button that adds one, and with a number as the name of a row for screen readers, such as "Option
 * 2".
 */
export const menuOptions = {
  groupsTitle: { en: 'Option groups (sizes & extras)', ar: 'مجموعات الخيارات (الأحجام والإضافات)' },
  loadFailed: { en: 'Failed to load option groups', ar: 'تعذر تحميل مجموعات الخيارات' },
  noGroups: { en: 'No option groups yet', ar: 'لا توجد مجموعات خيارات بعد' },
  newGroup: { en: 'New', ar: 'جديد' },
  groupName: { en: 'Group name', ar: 'اسم المجموعة' },
  groupNameHint: { en: 'Size / Extras', ar: 'الحجم / إضافات' },
  singleChoice: { en: 'Single choice (size)', ar: 'اختيار واحد (مقاس)' },
  required: { en: 'Required', ar: 'إلزامي' },
  options: { en: 'Options', ar: 'الخيارات' },
  option: { en: 'Option', ar: 'خيار' },
  optionName: { en: 'Option name', ar: 'اسم الخيار' },
  extraPrice: { en: 'Extra price', ar: 'سعر إضافي' },
  deleteOption: { en: 'Delete', ar: 'حذف' },
  saveGroup: { en: 'Save group', ar: 'حفظ المجموعة' },
  linksTitle: { en: 'Link items to groups', ar: 'ربط الأصناف بالمجموعات' },
  searchItem: { en: 'Search item...', ar: 'ابحث عن صنف...' },
  noItems: { en: 'No item matches the search', ar: 'لا يوجد صنف مطابق للبحث' },
  groupsOf: { en: 'Groups:', ar: 'مجموعات:' },
  saveLinks: { en: 'Save links', ar: 'حفظ الربط' },
  saved: { en: 'Saved', ar: 'تم الحفظ' },
} satisfies Record<string, Label>
