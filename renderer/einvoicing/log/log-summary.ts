/*
 * Turns the loosely shaped detail of a journal entry into lines of Arabic text. Small helpers
 * first bring any stored value into a list of strings or a plain object, so a missing or odd field
 * becomes an empty list and thus no line. logContext and logSummary then join the titled lists in
 * a fixed order.
 */
import { isolated } from '#common/unicode-text.ts'
import type { ZatcaJournalEntry } from '#contract/zatca-onboarding.ts'

type Detail = ZatcaJournalEntry['detail']

const DOCUMENT_LABELS = new Map([
  ['standard invoice', 'فاتورة ضريبية (B2B)'],
  ['standard credit note', 'إشعار دائن ضريبي (B2B)'],
  ['standard debit note', 'إشعار مدين ضريبي (B2B)'],
  ['simplified invoice', 'فاتورة مبسطة (B2C)'],
  ['simplified credit note', 'إشعار دائن مبسط (B2C)'],
  ['simplified debit note', 'إشعار مدين مبسط (B2C)'],
])

/**
 * Keyed by `unknown`, so that a stored value of any type can be looked up without a check. An
 * unknown environment gives undefined and so no line.
 */
const ENVIRONMENTS = new Map<unknown, string>([
  ['sandbox', 'المطوّرين'],
  ['simulation', 'المحاكاة'],
  ['production', 'الفعلية'],
])

// A detail is stored JSON, so any field can be missing or have another shape.
const listOf = (value: unknown): string[] => (Array.isArray(value) ? value.filter(Boolean).map(String) : [])
/**
 * Gives a list of one text or none: 42 becomes ['42'], while null, undefined, '' and 0 become [].
 */
const oneOf = (value: unknown): string[] => listOf([value])
/**
 * null counts as an object for `typeof`, but spreading it gives {}, so the result can be
 * destructured whatever was stored.
 */
const fieldsOf = (value: unknown): Detail => (typeof value === 'object' ? { ...value } : {})

/**
 * Isolating each text keeps Latin words and numbers from disturbing the order of the Arabic line
 * around them. An empty list gives no line, not a title without a text.
 */
const titled = (title: string, texts: readonly string[]): string[] =>
  texts.map(text => `${title}: ${isolated(text)}`)

/** Who took the step, and in which environment. */
export const logContext = ({ actor, environment }: Detail): string[] => [
  ...titled('بواسطة', oneOf(fieldsOf(actor).name)),
  ...titled('البيئة', oneOf(ENVIRONMENTS.get(environment))),
]

/** The readable lines of a journal entry. */
export function logSummary(detail: Detail): string[] {
  // Cuts the date out of the stored text without converting time zones: '2031-03-01T09:00:00.000Z'
  // gives '2031-03-01'. The certificate's line appears only if `parsed` is truthy.
  const { parsed, subject, validTo } = fieldsOf(detail.certificate)
  const lastDay = String(validTo ?? '').slice(0, 10)
  const document = oneOf(detail.document).map(name => DOCUMENT_LABELS.get(name) ?? name)
  return [
    ...listOf(detail.reasons),
    ...titled('الخطأ', oneOf(detail.error)),
    ...titled('المستند', document),
    ...titled('خطأ من الهيئة', listOf(detail.errors)),
    ...titled('تحذير من الهيئة', listOf(detail.warnings)),
    // the mark makes it a right-to-left line, although it begins with Latin letters
    ...titled('\u200fOTP', oneOf(detail.otpMasked)),
    ...titled('رقم الطلب عند الهيئة', oneOf(detail.requestId)),
    ...titled('رد الهيئة', oneOf(detail.dispositionMessage)),
    ...(parsed ? [`الشهادة: ${isolated(String(subject ?? ''))} — صالحة حتى ${isolated(lastDay)}`] : []),
    ...titled('تنبيه على الشهادة', listOf(detail.certificateWarnings)),
    ...titled('مشكلة في الشهادة', listOf(detail.certificateProblems)),
    ...titled('رقم الجهاز', oneOf(detail.egsSerialNumber)),
    ...titled('المدة', typeof detail.ms === 'number' ? [`${(detail.ms / 1000).toFixed(1)} ث`] : []),
  ]
}
