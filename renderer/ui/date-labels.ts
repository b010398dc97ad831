import type { Label } from './language.ts'

/** The texts of date fields and their calendar. */
export const dateLabels = {
  order: { en: 'dd/mm/yyyy', ar: 'يوم/شهر/سنة' },
  noSuchDate: {
    en: 'No such date. The day comes first: 31/12/2026',
    ar: 'لا يوجد تاريخ كهذا. اليوم أولاً: 31/12/2026',
  },
  notBefore: { en: 'Not before', ar: 'ليس قبل' },
  openCalendar: { en: 'Open the calendar', ar: 'فتح التقويم' },
  previousYear: { en: 'Previous year', ar: 'السنة السابقة' },
  previousMonth: { en: 'Previous month', ar: 'الشهر السابق' },
  nextMonth: { en: 'Next month', ar: 'الشهر التالي' },
  nextYear: { en: 'Next year', ar: 'السنة التالية' },
} satisfies Record<string, Label>
