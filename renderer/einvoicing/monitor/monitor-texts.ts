/*
 * Turns the codes and flags of an e-invoice into the Arabic wording of the monitor, so that the
 * table, the detail and the result of a resend use the same terms. The functions keep no state and
 * depend only on their input, apart from the local time zone in `when`.
 */
import type { ZatcaMonitorDetail, ZatcaMonitorFilter, ZatcaMonitorRow } from '#contract/zatca-monitor.ts'
import type { ZatcaProcessingOutcome } from '#contract/zatca-status.ts'
import type { Outcome } from '../outcome-line.tsx'

export const FILTERS: Readonly<Record<ZatcaMonitorFilter, string>> = {
  all: 'الكل',
  accepted: 'مقبولة',
  warnings: 'مقبولة بتحذيرات',
  pending: 'بانتظار الإرسال',
  rejected: 'مرفوضة',
  failed: 'لم تُوقّع',
}

/**
 * Only the two kinds of notes are listed; docLabel calls any other type an invoice.
 */
const DOCUMENT_WORDS: Readonly<Record<string, string>> = { 381: 'إشعار دائن', 383: 'إشعار مدين' }

/**
 * '0100000' is standard and '0200000' is simplified; the digits after the first two play no part.
 */
const isStandard = (invoiceSubtype: string): boolean => invoiceSubtype.startsWith('01')

export function docLabel(row: Pick<ZatcaMonitorRow, 'invoiceType' | 'invoiceSubtype'>): string {
  const kind = isStandard(row.invoiceSubtype) ? 'ضريبية' : 'مبسطة'
  return `${DOCUMENT_WORDS[row.invoiceType] ?? 'فاتورة'} ${kind} (${row.invoiceType})`
}

// the calendar is named, because browsers differ in their default for this locale
const hijriTime = new Intl.DateTimeFormat('ar-SA-u-nu-latn', {
  calendar: 'islamic-umalqura',
  dateStyle: 'short',
  timeStyle: 'short',
})

/**
 * Shown in the time zone of the device. A string that is no date makes `format` throw a
 * RangeError.
 */
export const when = (iso: string): string => hijriTime.format(new Date(iso))

export function clearedCopyText(detail: Pick<ZatcaMonitorDetail, 'cleared' | 'invoiceSubtype'>): string {
  if (detail.cleared) return 'محفوظة'
  return isStandard(detail.invoiceSubtype) ? 'لم تُستلم بعد' : 'لا تنطبق (مبسطة)'
}

export function resendOutcome(answer: ZatcaProcessingOutcome): Outcome {
  if (!answer.handled) return { tone: 'bad', text: 'لا يمكن إعادة إرسال هذه الفاتورة.' }
  if (answer.status === 'accepted') return { tone: 'good', text: 'تم الإرسال وقبلتها الهيئة.' }
  if (answer.status === 'rejected') return { tone: 'bad', text: 'أُرسلت ورفضتها الهيئة — راجع الأخطاء.' }
  // Any handled answer that is neither accepted nor rejected ends here.
  return { tone: 'warn', text: 'تعذّر الوصول للهيئة، ستُعاد المحاولة تلقائيًا.' }
}
