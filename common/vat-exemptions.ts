/** Standard-rated, zero-rated, exempt. */
export const VAT_CATEGORIES = ['S', 'Z', 'E'] as const
/**
 * The union of the three letters, taken from the array itself, so a category added there reaches
 * this type at once. `defaultExemptionCode` then needs a case for it.
 */
export type VatCategory = (typeof VAT_CATEGORIES)[number]

interface VatExemptionReason {
  readonly code: string
  /**
   * "S" is left out, since a standard-rated supply is taxed and has no reason to give.
   */
  readonly category: 'Z' | 'E'
  readonly ar: string
  readonly en: string
}

/** The reasons that the tax authority knows for charging no VAT. */
export const VAT_EXEMPTION_REASONS: readonly VatExemptionReason[] = [
  { code: 'VATEX-SA-32', category: 'Z', ar: 'تصدير سلع', en: 'Export of goods' },
  { code: 'VATEX-SA-33', category: 'Z', ar: 'تصدير خدمات', en: 'Export of services' },
  {
    code: 'VATEX-SA-34-1',
    category: 'Z',
    ar: 'النقل الدولي للسلع',
    en: 'The international transport of Goods',
  },
  {
    code: 'VATEX-SA-34-2',
    category: 'Z',
    ar: 'النقل الدولي للركاب',
    en: 'International transport of passengers',
  },
  {
    code: 'VATEX-SA-35',
    category: 'Z',
    ar: 'الأدوية والمعدات الطبية',
    en: 'Medicines and medical equipment',
  },
  { code: 'VATEX-SA-36', category: 'Z', ar: 'المعادن المؤهلة', en: 'Qualifying metals' },
  {
    code: 'VATEX-SA-EDU',
    category: 'Z',
    ar: 'الخدمات التعليمية الخاصة للمواطنين',
    en: 'Private education to citizen',
  },
  {
    code: 'VATEX-SA-HEA',
    category: 'Z',
    ar: 'الخدمات الصحية الخاصة للمواطنين',
    en: 'Private healthcare to citizen',
  },
  {
    code: 'VATEX-SA-29',
    category: 'E',
    ar: 'الخدمات المالية',
    en: 'Financial services mentioned in Article 29 of the VAT Regulations',
  },
  {
    code: 'VATEX-SA-29-7',
    category: 'E',
    ar: 'عقود التأمين على الحياة',
    en: 'Life insurance services mentioned in Article 29 of the VAT Regulations',
  },
  {
    code: 'VATEX-SA-30',
    category: 'E',
    ar: 'التوريدات العقارية المعفاة',
    en: 'Real estate transactions mentioned in Article 30 of the VAT Regulations',
  },
]

/** The reason of a category for which none was chosen. */
export function defaultExemptionCode(category: VatCategory): string | null {
  switch (category) {
    case 'S':
      return null
    case 'Z':
      // A category stands for several reasons, so this is only a fallback: an export of goods left
      // without a code would be stored as medicines, not as VATEX-SA-32.
      return 'VATEX-SA-35'
    case 'E':
      return 'VATEX-SA-29'
  }
}

/**
 * The match is exact, letter case and spaces included. An unknown code gives null, not an error.
 */
export const exemptionReason = (code: string): VatExemptionReason | null =>
  VAT_EXEMPTION_REASONS.find(reason => reason.code === code) ?? null

/** The code to store: an unknown code, or one of another category, is replaced by the category's default. */
export function normaliseExemptionCode(
  category: VatCategory,
  code: string | null | undefined,
): string | null {
  // A null or empty code fails at the first test. For "Z" with VATEX-SA-30 the reason is found but
  // belongs to "E", so VATEX-SA-35 is returned. No reason has the category "S", so its result is
  // null whatever code comes in.
  const isOfCategory = code && exemptionReason(code)?.category === category
  return isOfCategory ? code : defaultExemptionCode(category)
}
