import type { Label } from '#common/label.ts'

/** What can be wrong with the dates of a batch. The full stop comes last: a product may be named before it. */
export const batchDateFaults = {
  producedAt: { en: 'Invalid production date', ar: 'تاريخ الإنتاج غير صحيح' },
  expiresAt: { en: 'Invalid expiry date', ar: 'تاريخ الانتهاء غير صحيح' },
  expiryMissing: {
    en: 'Expiry date is required for this product',
    ar: 'تاريخ الانتهاء مطلوب لهذا الصنف (له تاريخ صلاحية)',
  },
  producedLater: {
    en: 'Production date cannot be in the future',
    ar: 'تاريخ الإنتاج لا يمكن أن يكون في المستقبل',
  },
  expiresBefore: {
    en: 'Expiry date must be after the production date',
    ar: 'تاريخ الانتهاء يجب أن يكون بعد تاريخ الإنتاج',
  },
} as const

export const batchDateMessages: readonly Label[] = Object.values(batchDateFaults).flatMap(({ en, ar }) => [
  { en: `${en}.`, ar: `${ar}.` },
  { en: `${en} ({detail}).`, ar: `${ar} — {detail}.` },
])
