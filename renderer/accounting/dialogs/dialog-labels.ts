import type { Label } from '#renderer/ui/language.ts'

/** The texts that only the dialogs of the accounting page have. */
export const dialogLabels = {
  fileEmpty: { en: 'The invoice file is empty.', ar: 'ملف الفاتورة فارغ.' },
  accountCode: { en: '3 to 10 digits', ar: 'من 3 إلى 10 أرقام' },
  lifeInvalid: { en: 'Enter whole months, from 1 to 600.', ar: 'أدخل شهورًا كاملة من 1 إلى 600.' },
  entryMayBePosted: {
    en: 'The entry may have been posted. Close this form and look in the journal before you post it again.',
    ar: 'ربما رُحّل القيد. أغلق النموذج وراجع قيود اليومية قبل ترحيله مرة أخرى.',
  },
  assetMayBeRecorded: {
    en: 'The asset may have been recorded. Close this form and look in the list before you record it again.',
    ar: 'ربما سُجّل الأصل. أغلق النموذج وراجع قائمة الأصول قبل تسجيله مرة أخرى.',
  },
  mayBeDisposed: {
    en: 'The asset may have been disposed of. Close this form and look at its status in the list.',
    ar: 'ربما استُبعد الأصل. أغلق النموذج وراجع حالته في القائمة.',
  },
} satisfies Record<string, Label>
