/**
 * Translates the English sentences about batch dates into Arabic, keeps a bracketed detail behind
 * a dash, and yields undefined for any other message. The table also supplies the pattern that
 * recognises those sentences.
 */
const ARABIC: Readonly<Record<string, string>> = {
  'Invalid production date': 'تاريخ الإنتاج غير صحيح',
  'Invalid expiry date': 'تاريخ الانتهاء غير صحيح',
  'Expiry date is required for this product': 'تاريخ الانتهاء مطلوب لهذا الصنف (له تاريخ صلاحية)',
  'Production date cannot be in the future': 'تاريخ الإنتاج لا يمكن أن يكون في المستقبل',
  'Expiry date must be after the production date': 'تاريخ الانتهاء يجب أن يكون بعد تاريخ الإنتاج',
}
/**
 * The keys enter the pattern unescaped, so a new one must hold no special characters.
 */
const SENTENCE = new RegExp(`^(${Object.keys(ARABIC).join('|')})(?: \\((.+)\\))?\\.$`, 's')

/** The services word these messages in English only; the detail is a product's name. */
export function batchDateErrorAr(message: string): string | undefined {
  const [, base = '', detail] = SENTENCE.exec(message) ?? []
  const arabic = ARABIC[base]
  return arabic && `${arabic}${detail ? ` — ${detail}` : ''}.`
}
