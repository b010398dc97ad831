/*
 * Tests the checks on an issued certificate against a test authority that can build in chosen
 * flaws. The authority and the code under test see the same fixed time, which lets the cases sit
 * exactly on the limits. The first table covers the verdicts by environment; the rest covers the
 * forms of a token, unreadable certificates and keys that can't be compared.
 */
import { createPublicKey } from 'node:crypto'
import { expect, test } from 'vitest'
import {
  derContextExplicit,
  derSequence,
  derUtf8String,
  generateKeyPair,
  OID,
  pemDecode,
  pemEncode,
  rdn,
  unwrap,
} from '#main/einvoice/index.ts'
import { CertificateAuthority, type CertificateFlaws } from '#main/testing/gateway/certificate-authority.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { certificateExpiryFromToken, describeCertificate, sha256 } from './certificate-token.ts'
import { compareCertificateKey } from './compare-key.ts'
import { verifyIssued } from './verify-certificate.ts'

const NOW = '2027-03-01T09:00:00.000Z'
const inSeconds = (seconds: number) => new Date(Date.parse(NOW) + seconds * 1000)
const vatNumber = '310122393500003'
const { publicKey } = unwrap(generateKeyPair())
const authority = new CertificateAuthority(() => new Date(NOW))
const holder = {
  key: createPublicKey(publicKey),
  subject: derSequence(
    rdn(OID.organizationName, derUtf8String('النخيل')),
    rdn(OID.commonName, derUtf8String('Till')),
  ),
  alternativeName: derSequence(derContextExplicit(4, derSequence(rdn(OID.userId, derUtf8String(vatNumber))))),
}
/**
 * Base64 twice: the inner layer is the body that a PEM file would have, the outer one makes it a
 * token.
 */
const tokenOf = (der: Buffer) => btoa(der.toString('base64'))

const OTHER_KEY = 'المفتاح العام في الشهادة لا يطابق مفتاح هذا الجهاز.'
const OTHER_SELLER = `الرقم الضريبي ${vatNumber} غير موجود في الشهادة.`
const EXPIRED = `الشهادة منتهية (${NOW}).`
/**
 * Wrong in key and seller at once, to show which findings an environment lets through.
 */
const foreign = { otherKey: true, vatNumber: '399999999999993' }

// The start may lie up to 600 seconds ahead, so 600 passes and 601 is refused. An end equal to the
// present moment already counts as expired. The simulation refuses a foreign key and seller, while
// the sandbox turns them into warnings but still refuses bad dates, and then names only those.
test.each<['sandbox' | 'simulation', CertificateFlaws, object]>([
  ['simulation', { validFrom: inSeconds(600), validTo: inSeconds(601) }, { ok: true, warnings: [] }],
  ['simulation', { ...foreign, validTo: inSeconds(0) }, { problems: [EXPIRED, OTHER_KEY, OTHER_SELLER] }],
  ['sandbox', { ...foreign, validTo: inSeconds(0) }, { error: `رُفضت الشهادة الصادرة ولم تُحفظ: ${EXPIRED}` }],
  [
    'sandbox',
    { validFrom: inSeconds(601) },
    { problems: ['الشهادة لا تبدأ إلا في 2027-03-01T09:10:01.000Z — تحقق من ساعة الجهاز.'] },
  ],
  [
    'sandbox',
    foreign,
    { ok: true, warnings: [OTHER_KEY, OTHER_SELLER].map(text => expect.stringContaining(`${text} (بيئة`)) },
  ],
])('in the %s, a certificate with %j', (environment, flaws, verdict) => {
  using _clock = testClock(NOW)
  const token = tokenOf(authority.issue(holder, flaws))
  expect(verifyIssued({ token, publicKeyPem: publicKey, vatNumber, environment })).toMatchObject(verdict)
})

// The forms are Base64 of the PEM body, of the full PEM text and of the DER itself.
test('a certificate reads the same in all three forms of its token', () => {
  const der = authority.issue(holder, { validTo: inSeconds(60) })
  for (const token of [tokenOf(der), btoa(pemEncode('CERTIFICATE', der)), der.toString('base64')]) {
    // Node writes a fingerprint as upper-case hex pairs with colons between them, so the plain
    // digest is brought into that form.
    expect(describeCertificate(token)).toMatchObject({
      fingerprintSha256: sha256(der).toUpperCase().match(/../g)?.join(':'),
      subject: 'O=النخيل, CN=Till',
      validFrom: NOW,
    })
    expect(certificateExpiryFromToken(token)).toBe('2027-03-01T09:01:00.000Z')
    expect(compareCertificateKey(token, publicKey)).toMatchObject({ match: true, error: null })
  }
})

const whole = authority.issue(holder)
/**
 * Turns the month of the start date into 99. The text keeps its length, so the DER around it stays
 * well-formed, and latin1 maps each byte to one character and back.
 */
const withBadDate = Buffer.from(whole.toString('latin1').replace('270301090000Z', '279901090000Z'), 'latin1')
test.each([
  ['is cut short', whole.subarray(0, 100)],
  ['has no real date', withBadDate],
])('a certificate that %s is refused even in the sandbox', (_fault, der) => {
  const token = tokenOf(der)
  // The sandbox's leniency is for key and seller; a certificate that can't be read gets no key
  // check at all.
  expect(verifyIssued({ token, publicKeyPem: publicKey, vatNumber, environment: 'sandbox' })).toMatchObject({
    problems: ['تعذّر قراءة الشهادة التي أعادتها الهيئة.'],
    certificate: { parsed: false, tokenSha256: sha256(token), keyCheck: null },
  })
  expect(certificateExpiryFromToken(token)).toBeNull()
})

/**
 * A valid key with one zero byte after it.
 */
const padded = pemEncode('PUBLIC KEY', Buffer.concat([pemDecode(publicKey), Buffer.of(0)]))
const hex = (digits: string) => Buffer.from(digits, 'hex')
// The bytes are the shortest that reach each failure. In 3084ffffffff the content starts at 6 and
// claims 4294967295 bytes, hence an end of 4294967301. In 30053003020101 the serial number ends at
// byte 7, where the data ends too, so the signature field has nothing to read.
test.each([
  ['device key — the device has no stored public key', whole, undefined],
  ['device key — public key: trailing bytes', whole, padded],
  ['certificate key — certificate: not a DER SEQUENCE', hex('020100'), publicKey],
  ['certificate key — certificate: unsupported length form', hex('308000'), publicKey],
  ['certificate key — certificate: truncated length', hex('308200'), publicKey],
  [
    'certificate key — certificate: element runs past the end (4294967301 > 6)',
    hex('3084ffffffff'),
    publicKey,
  ],
  ['certificate key — serialNumber: expected tag 0x2, found 0x30', hex('300430023000'), publicKey],
  ['certificate key — signature: truncated at byte 7', hex('30053003020101'), publicKey],
])('keys that cannot be compared: %s', (error, der, pem) =>
  expect(compareCertificateKey(tokenOf(der), pem)).toMatchObject({ match: null, error }),
)
