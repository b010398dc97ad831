import type { Label } from '#renderer/ui/language.ts'

/** The texts that only the dialogs of the accounting page have. */
export const dialogLabels = {
  fileEmpty: { en: 'The invoice file is empty.', ar: 'ملف الفاتورة فارغ.' },
  accountCode: { en: '3 to 10 digits', ar: 'من 3 إلى 10 أرقام' },
  lifeInvalid: { en: 'Enter whole months, from 1 to 600.', ar: 'أدخل شهورًا كاملة من 1 إلى 600.' },
  ownedBefore: {
    en: 'Bought before accounting started.',
    ar: 'اشتُري قبل بدء المحاسبة.',
  },
} satisfies Record<string, Label>
