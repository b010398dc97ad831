import type { Label } from '#renderer/ui/language.ts'

export const newBusiness = {
  isNew: { en: 'A new business on this device', ar: 'نشاط جديد على هذا الجهاز' },
  title: { en: 'How does this business begin?', ar: 'كيف يبدأ هذا النشاط؟' },
  description: {
    en: 'It can begin empty, or with a backup that lies among the documents.',
    ar: 'يمكن أن يبدأ فارغاً، أو من نسخة احتياطية محفوظة بين المستندات.',
  },
  folder: { en: 'In the folder', ar: 'في المجلد' },
  maybeStrange: {
    en: 'It can be of another shop or till. Its products, sales and users then stand in this business.',
    ar: 'قد تكون لمحل أو جهاز آخر. ستظهر منتجاتها ومبيعاتها ومستخدموها في هذا النشاط.',
  },
} satisfies Record<string, Label>
