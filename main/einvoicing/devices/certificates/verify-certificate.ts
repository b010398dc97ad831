/*
 * Decides whether a certificate just issued may be used by the device. Findings fall into two
 * groups: bad dates refuse it in any environment, while a foreign key or VAT number refuses it
 * outside the sandbox and is a mere warning inside. Either verdict carries a description of the
 * certificate and the key check, so that a refusal can be explained too.
 */
import type { X509Certificate } from 'node:crypto'
import type { ZatcaCertificateDescription } from '#contract/zatca-onboarding.ts'
import type { ZATCAEnvironment } from '#main/einvoice/index.ts'
import { nowMs } from '#main/runtime/index.ts'
import { certificateFromToken, describeCertificate } from './certificate-token.ts'
import { compareCertificateKey, type KeyCheck } from './compare-key.ts'

/** How far the till's clock may be behind the authority's. */
const CLOCK_TOLERANCE_MS = 600_000
const NORMAL_IN_SANDBOX = ' (بيئة المطوّرين تعيد شهادة نموذجية ثابتة — طبيعي هنا فقط)'

interface IssuedTo {
  readonly token: string
  readonly publicKeyPem: string | undefined
  readonly vatNumber: string
  readonly environment: ZATCAEnvironment
}

/**
 * The ok field tells the two outcomes apart: warnings exist on one side, error and problems on the
 * other.
 */
export type Verification = {
  /** The key check is null for a certificate that can't be read. */
  readonly certificate: Partial<ZatcaCertificateDescription> & { readonly keyCheck: KeyCheck | null }
} & (
  | { readonly ok: true; readonly warnings: readonly string[] }
  | { readonly ok: false; readonly error: string; readonly problems: readonly string[] }
)

/** Checks that a certificate is readable, in date, for the device's key and in the seller's name. */
export function verifyIssued({ token, publicKeyPem, vatNumber, environment }: IssuedTo): Verification {
  const parsed = certificateFromToken(token)
  const description = describeCertificate(token)
  // The description still holds the token's hash, if there is a token, though nothing else could
  // be read.
  if (!parsed) return refused(['تعذّر قراءة الشهادة التي أعادتها الهيئة.'], { ...description, keyCheck: null })

  const keyCheck = compareCertificateKey(token, publicKeyPem)
  const certificate = { ...description, keyCheck }
  const findings = [...keyFindings(keyCheck), ...vatFindings(parsed, vatNumber)]
  // the sandbox gives everybody the same sample certificate
  const isStrict = environment !== 'sandbox'
  // In strict environments the findings join the problems, so whatever passes there has no
  // warnings left.
  const problems = [...validityProblems(parsed), ...(isStrict ? findings : [])]
  if (problems.length > 0) return refused(problems, certificate)
  return { ok: true, warnings: findings.map(finding => finding + NORMAL_IN_SANDBOX), certificate }
}

const refused = (problems: readonly string[], certificate: Verification['certificate']): Verification => ({
  ok: false,
  error: `رُفضت الشهادة الصادرة ولم تُحفظ: ${problems.join(' ')}`,
  problems,
  certificate,
})

function* validityProblems({ validFromDate, validToDate }: X509Certificate): Generator<string> {
  // The end itself no longer counts as valid, and no tolerance applies here.
  if (validToDate.getTime() <= nowMs()) yield `الشهادة منتهية (${validToDate.toISOString()}).`
  // With ten minutes of tolerance, a certificate that starts at 09:10:00 passes at 09:00:00 and
  // one that starts at 09:10:01 does not.
  if (validFromDate.getTime() > nowMs() + CLOCK_TOLERANCE_MS)
    yield `الشهادة لا تبدأ إلا في ${validFromDate.toISOString()} — تحقق من ساعة الجهاز.`
}

/**
 * A comparison that could not be made is a finding as well, with its own text, and so refuses the
 * certificate where the rules are strict.
 */
function keyFindings({ match, error }: KeyCheck): string[] {
  if (match === null) return [`تعذّرت مقارنة مفتاح الشهادة بمفتاح الجهاز: ${error}`]
  return match ? [] : ['المفتاح العام في الشهادة لا يطابق مفتاح هذا الجهاز.']
}

/**
 * The alternative name may be undefined, which join turns into empty text. The line break keeps
 * digits at the seam from forming a number together.
 */
const vatFindings = ({ subject, subjectAltName }: X509Certificate, vatNumber: string): string[] =>
  [subject, subjectAltName].join('\n').includes(vatNumber)
    ? []
    : [`الرقم الضريبي ${vatNumber} غير موجود في الشهادة.`]
