import { daysUntil, formatDate } from '#renderer/ui/format-date.ts'

/** What the renewal box says of the certificate, and whether it is time to renew it. */
export function certificateLife(expiresAt: string | null, now: number): { text: string; isDue: boolean } {
  if (!expiresAt) return { text: 'تاريخ انتهاء الشهادة غير معروف.', isDue: false }
  const days = daysUntil(expiresAt, now)
  if (days < 0) return { text: 'الشهادة منتهية — الفواتير لا تُقبل حتى تجددها.', isDue: true }
  return {
    text: `الشهادة صالحة ${days} يوم. جدّدها قبل انتهائها برمز OTP جديد من منصة فاتورة (عداد الفواتير والسلسلة لا يتغيران).`,
    isDue: days <= 30,
  }
}

export const renewedText = (expiresAt: string | null | undefined): string =>
  `تم تجديد الشهادة${expiresAt ? ` — صالحة حتى ${formatDate(expiresAt)}` : ''}`
