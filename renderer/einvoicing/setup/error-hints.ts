/** The first row with a word that the error contains gives the hint. */
const HINTS: readonly (readonly [words: readonly string[], hint: string])[] = [
  [
    ['timeout', 'timed out', 'ETIMEDOUT', 'ECONNREFUSED'],
    'Network timeout - please check your internet connection and try again',
  ],
  [['fetch', 'Network error'], 'Network error - unable to connect to ZATCA servers'],
  [
    ['401', 'Authentication failed', 'invalid binarySecurityToken'],
    'Authentication failed - certificate or secret is invalid. Please re-onboard.',
  ],
  [
    ['OTP', 'otp'],
    'رفضت الهيئة رمز OTP. الأسباب المعتادة: الرمز من بوابة بيئة غير بيئة الجهاز (المحاكاة ≠ التشغيل الفعلي)، أو انتهت صلاحيته (ساعة)، أو استُخدم من قبل، أو صدر لحساب رقم ضريبي غير الرقم المُدخل في الجهاز.',
  ],
  [['vatNumber', 'VAT'], 'Invalid VAT number - must be 15 digits starting and ending with 3'],
  [['CSR', 'csr'], 'CSR validation failed - please check your device configuration'],
  [['certificate', 'Certificate'], 'Certificate error - please complete onboarding again'],
  [['compliance', 'Compliance'], 'Compliance check failed - please ensure your invoice data is correct'],
  [['429', 'rate limit'], 'Too many requests - please wait a few minutes and try again'],
  [['ZATCA', 'rejected'], 'ZATCA rejected the request - please check your data and try again'],
]

const ARABIC = /[\u0600-\u06ff]/

/** The service's own refusals are Arabic and say what to do; the gateway's English gets a hint above it. */
export function formatZatcaError(text: string): string {
  if (ARABIC.test(text)) return text
  const [, hint] = HINTS.find(([words]) => words.some(word => text.includes(word))) ?? []
  return hint ? `${hint}\nرد الهيئة: ${text}` : text
}
