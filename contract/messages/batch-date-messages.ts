/** A fault of a batch's dates, also as it is said of one product among several. */
const dateFault = (en: string, ar: string) => ({
  alone: { en: `${en}.`, ar: `${ar}.` },
  ofProduct: { en: `${en} ({detail}).`, ar: `${ar} — {detail}.` },
})

/** What can be wrong with the dates of a batch. */
export const batchDateFaults = {
  producedAt: dateFault('Invalid production date', 'تاريخ الإنتاج غير صحيح'),
  expiresAt: dateFault('Invalid expiry date', 'تاريخ الانتهاء غير صحيح'),
  expiryMissing: dateFault(
    'Expiry date is required for this product',
    'تاريخ الانتهاء مطلوب لهذا الصنف (له تاريخ صلاحية)',
  ),
  producedLater: dateFault(
    'Production date cannot be in the future',
    'تاريخ الإنتاج لا يمكن أن يكون في المستقبل',
  ),
  expiresBefore: dateFault(
    'Expiry date must be after the production date',
    'تاريخ الانتهاء يجب أن يكون بعد تاريخ الإنتاج',
  ),
}
