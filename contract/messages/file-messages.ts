/** Why a file could not be read or written, or no dialog shown for it. */
export const fileMessages = {
  unreadableFile: { en: 'Could not read file.', ar: 'تعذرت قراءة الملف.' },
  fileTooLarge: { en: 'The file is too large.', ar: 'الملف كبير جداً.' },
  unpacksTooLarge: {
    en: 'The workbook holds more than 500 MB when unpacked. Split it into smaller files and try again.',
    ar: 'يتجاوز حجم المصنف 500 ميغابايت بعد فك ضغطه. قسّمه إلى ملفات أصغر ثم حاول مرة أخرى.',
  },
  tooManyRows: {
    en: 'The file has more than 1,000,000 rows. Split it into smaller files and try again.',
    ar: 'يحتوي الملف على أكثر من مليون صف. قسّمه إلى ملفات أصغر ثم حاول مرة أخرى.',
  },
  tooManyColumns: {
    en: 'The file has more than 500 columns. Delete those that are not needed and try again.',
    ar: 'يحتوي الملف على أكثر من 500 عمود. احذف الأعمدة غير اللازمة ثم حاول مرة أخرى.',
  },
  cellTooLong: {
    en: 'A cell of the file has more than 32,767 characters. Shorten it and try again.',
    ar: 'تحتوي إحدى خلايا الملف على أكثر من 32,767 حرفاً. اختصرها ثم حاول مرة أخرى.',
  },
  fileNeedsTooMuchMemory: {
    en: 'The file needs too much memory. Try again with fewer rows, or as a CSV file.',
    ar: 'يحتاج الملف إلى ذاكرة أكبر من المسموح. حاول مرة أخرى بصفوف أقل أو بصيغة CSV.',
  },
  fileTooSlow: {
    en: 'The file takes too long to process. Try again with fewer rows, or as a CSV file.',
    ar: 'تستغرق معالجة الملف وقتاً أطول من المسموح. حاول مرة أخرى بصفوف أقل أو بصيغة CSV.',
  },
  importWithoutHeaders: {
    en: 'The import file did not contain any headers.',
    ar: 'لا يحتوي ملف الاستيراد على عناوين للأعمدة.',
  },
  importWithoutRows: { en: 'No import rows were found.', ar: 'لا توجد صفوف للاستيراد.' },
  unreadableWorkbook: {
    en: 'This file is not a readable workbook. Save it as .xlsx or .csv and try again.',
    ar: 'هذا الملف ليس مصنفاً قابلاً للقراءة. احفظه بصيغة ‎.xlsx أو ‎.csv ثم حاول مرة أخرى.',
  },
  foreignCsv: {
    en: 'The file is not in UTF-8. Save it as "CSV UTF-8" or .xlsx and try again.',
    ar: 'الملف ليس بترميز UTF-8. احفظه بصيغة "CSV UTF-8" أو ‎.xlsx ثم حاول مرة أخرى.',
  },
  protectedWorkbook: {
    en: 'The workbook is protected. Save it without a password and try again.',
    ar: 'المصنف محمي بكلمة مرور. احفظه بدونها ثم حاول مرة أخرى.',
  },
  noDialogProgram: {
    en: 'This machine has no program for dialogs. Install zenity and try again.',
    ar: 'لا يوجد على هذا الجهاز برنامج لنوافذ الحوار. ثبّت zenity ثم حاول مرة أخرى.',
  },
  noDisplay: {
    en: 'There is no display to show the dialog on.',
    ar: 'لا توجد شاشة لعرض نافذة الحوار عليها.',
  },
  dialogFailed: { en: 'The system could not show the dialog.', ar: 'تعذر على النظام عرض نافذة الحوار.' },
  fileDiskFull: {
    en: 'There is no room on the disk for {detail}.',
    ar: 'لا توجد مساحة كافية على القرص للملف {detail}.',
  },
  fileNotWritable: {
    en: 'Could not save {detail}. It is open in another program, or its folder is write-protected.',
    ar: 'تعذر حفظ {detail}. الملف مفتوح في برنامج آخر أو مجلده محمي من الكتابة.',
  },
  fileFolderMissing: {
    en: 'Could not save {detail}. Its folder does not exist.',
    ar: 'تعذر حفظ {detail}. مجلده غير موجود.',
  },
  fileNotWritten: { en: 'The file could not be written: {detail}', ar: 'تعذرت كتابة الملف: {detail}' },
} as const
