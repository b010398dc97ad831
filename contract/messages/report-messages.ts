/** Why a report or its export failed. */
export const reportMessages = {
  tableTooLongForPdf: {
    en: 'The table is too long for one PDF. Export it to Excel, or choose fewer rows.',
    ar: 'الجدول أطول من أن يتسع له ملف PDF واحد. صدّره إلى Excel أو اختر صفوفاً أقل.',
  },
  reportTimedOut: {
    en: 'Report loading timed out — retry with the run button',
    ar: 'انتهت مهلة تحميل التقرير — أعد المحاولة بزر التشغيل',
  },
  booksMissing: {
    wording: 'ar',
    en: 'Switch accounting on and enter the opening balances: the balance sheet comes from the ledger.',
    ar: 'فعّل المحاسبة وأدخل الأرصدة الافتتاحية لإصدار ميزانية من دفتر الأستاذ.',
  },
  booksBeganLater: {
    en: 'Accounting began later. Choose a later last day for the balance sheet.',
    ar: 'بدأت المحاسبة بعد هذا التاريخ. اختر تاريخ نهاية أحدث لعرض الميزانية.',
  },
} as const
