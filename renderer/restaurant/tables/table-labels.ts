/*
 * Holds the English and Arabic texts of the tables page, its cards and its two dialogs, which pass
 * an entry to the translator from useT.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * `satisfies` checks each entry against Label yet keeps the exact keys, so a misspelled key fails
 * to compile. The seats message spells out 1 to 100 while the dialog checks by the contract's
 * schema, so the two have to change together.
 */
export const tableLabels = {
  restaurant: { en: 'Restaurant', ar: 'المطعم' },
  title: { en: 'Tables', ar: 'الطاولات' },
  areas: { en: 'Areas', ar: 'المناطق' },
  addArea: { en: 'Area', ar: 'منطقة' },
  addTable: { en: 'Table', ar: 'طاولة' },
  loadFailed: { en: 'Failed to load tables', ar: 'تعذر تحميل الطاولات' },
  noTables: {
    en: 'No tables yet — create an area, then its tables',
    ar: 'لا توجد طاولات — أنشئ منطقة ثم طاولاتها',
  },
  occupied: { en: 'Occupied', ar: 'مشغولة' },
  available: { en: 'Available', ar: 'متاحة' },
  newArea: { en: 'New area', ar: 'منطقة جديدة' },
  areaName: { en: 'Area name', ar: 'اسم المنطقة' },
  areaNameHint: { en: 'Main Hall', ar: 'الصالة الرئيسية' },
  newTable: { en: 'New table', ar: 'طاولة جديدة' },
  area: { en: 'Area', ar: 'المنطقة' },
  noArea: { en: 'No area', ar: 'بدون منطقة' },
  code: { en: 'Table code', ar: 'رقم الطاولة' },
  name: { en: 'Optional name', ar: 'اسم اختياري' },
  nameHint: { en: 'By the window', ar: 'بجوار النافذة' },
  seats: { en: 'Seats', ar: 'المقاعد' },
  seatsOutOfRange: { en: 'Enter a whole number from 1 to 100.', ar: 'أدخل عدداً صحيحاً من 1 إلى 100.' },
} satisfies Record<string, Label>
