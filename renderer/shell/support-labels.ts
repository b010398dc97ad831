/*
 * Keeps the English and Arabic texts about contacting support and preparing a report, as plain
 * data with no logic. Screens pick one text of a pair by the interface language. `attach`,
 * `recipient` and `draftOpened` are pieces of a sentence: the spaces at their edges let them be
 * strung together with no separator.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * `satisfies` checks that each entry has both texts yet keeps the exact keys, so a mistyped key
 * fails to compile; a `Record<string, Label>` annotation would accept it. The `logs` text states
 * facts such as 30 days of retention, which nothing here ties to the logging itself.
 */
export const support = {
  open: { en: 'Contact support', ar: 'تواصل مع الدعم' },
  title: { en: 'Contact support', ar: 'تواصل مع الدعم الفني' },
  logs: {
    en: 'Technical logs are kept locally; necessary warnings and errors are sent to the service with app version and device, user and operation identifiers. Operation inputs and results are not intentionally recorded, and secrets are redacted. Technical logs are retained for 30 days with size limits.',
    ar: 'تُحفظ سجلات تقنية محلية، وتُرسل التحذيرات والأخطاء اللازمة للدعم إلى خادم الخدمة مع إصدار البرنامج ومعرفات الجهاز والمستخدم والعملية. لا تُضاف مدخلات العمليات أو نتائجها عمدًا، وتُنقّح الأسرار. مدة السجلات التقنية 30 يومًا مع حدود للحجم.',
  },
  optional: {
    en: 'Preparing a support report is optional. Review the file before sharing it; an e-mail draft opens, but no message is sent automatically.',
    ar: 'تجهيز تقرير الدعم اختياري. راجع الملف قبل مشاركته؛ تُفتح مسودة بريد ولا تُرسل رسالة تلقائيًا.',
  },
  privacy: { en: 'Privacy and your rights', ar: 'الخصوصية وممارسة حقوقك' },
  failed: {
    en: 'Could not create the report. Please try again.',
    ar: 'تعذر إنشاء التقرير. حاول مرة أخرى.',
  },
  prepare: { en: 'Prepare optional report', ar: 'تجهيز تقرير اختياري' },
  preparing: { en: 'Preparing...', ar: 'جارٍ التجهيز...' },
  saved: {
    en: 'The support report was saved and its folder opened.',
    ar: 'تم حفظ تقرير الدعم وفتحنا مجلده.',
  },
  attach: { en: 'Attach the file to an e-mail', ar: 'أرفق الملف برسالة بريد' },
  recipient: { en: ' to ', ar: ' إلى ' },
  draftOpened: { en: ' (a draft was opened for you).', ar: ' (فتحنا لك رسالة جاهزة).' },
  done: { en: 'Done', ar: 'تم' },
} satisfies Record<string, Label>
