/*
 * Holds the headings of the page for a new business, whose other texts come from the recovery
 * labels that it shares.
 */
import type { Label } from '#renderer/ui/language.ts'

export const newBusiness = {
  isNew: { en: 'A new business on this device', ar: 'نشاط جديد على هذا الجهاز' },
  title: { en: 'How does this business begin?', ar: 'كيف يبدأ هذا النشاط؟' },
  description: {
    en: 'It can begin empty, or with a backup that lies among the documents.',
    ar: 'يمكن أن يبدأ فارغاً، أو من نسخة احتياطية محفوظة بين المستندات.',
  },
} satisfies Record<string, Label>
