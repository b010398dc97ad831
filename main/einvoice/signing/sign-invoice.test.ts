/*
 * Signs the stored examples and variations of the simplified one, and compares the results with
 * recorded values or expected errors. Most tests go through `signWith`, which changes single
 * fields of the invoice or of the configuration. The later ones call the hash signature and the
 * text insertions directly, to reach inputs that `signInvoice` would not produce.
 */
import { hash, sign } from 'node:crypto'
import { expect, test } from 'vitest'
import { generateKeyPair } from '../certificates/key-pair.ts'
import { parseCertificate } from '../certificates/parse-certificate.ts'
import type { Invoice } from '../invoice/invoice.ts'
import { unwrap } from '../result.ts'
import { credentials, EXAMPLES, exampleInvoice, exampleXml, expected, inputs } from '../test-examples.ts'
import { errorOf } from '../test-tools.ts'
import { insertUBLExtensions, replaceQrPlaceholder } from './insertions.ts'
import { derivePublicPoint, signInvoiceHash, verifyInvoiceSignature } from './invoice-signature.ts'
import { INITIAL_PREVIOUS_HASH } from './previous-hash.ts'
import { type SignInvoiceConfig, signInvoice } from './sign-invoice.ts'
import {
  computeSignedPropertiesHash,
  defaultSigningTime,
  signedPropertiesForHashing,
  signedPropertiesForXml,
} from './signed-properties.ts'

const { signingTime } = inputs
const simplified = exampleInvoice('simplified')
/**
 * The given configuration is spread last, so that a test can replace the credentials too.
 */
const signWith = (changes: Partial<Invoice>, config: Partial<SignInvoiceConfig> = {}) =>
  signInvoice({ ...simplified, ...changes }, { credentials, ...config })

// Byte equality needs a fixed signing time and a signature that comes out the same in every run.
// The strict comparison also demands that the key `qrDataUrl` is missing when the image is
// skipped.
test.each(EXAMPLES)('the %s example is signed to the byte', async name => {
  const invoice = exampleInvoice(name)
  expect(unwrap(await signInvoice(invoice, { credentials, signingTime, skipQrImage: true }))).toStrictEqual({
    signedXml: exampleXml(name),
    invoiceHash: expected.invoices[name].invoiceHash,
    uuid: invoice.uuid,
    invoiceBase64: Buffer.from(exampleXml(name)).toString('base64'),
    qrTlvBase64: expected.invoices[name].qrTlvBase64,
  })
})

test('the signed properties in their two forms, and their digest', () => {
  const certificate = unwrap(parseCertificate(credentials.certificate))
  const hashed = signedPropertiesForHashing(signingTime, certificate)
  expect(hashed).toBe(expected.signedPropertiesForHashing)
  expect(computeSignedPropertiesHash(hashed)).toBe(expected.signedPropertiesHash)
  // The line breaks on both sides show that the indentation before the first tag is part of the
  // text.
  expect(exampleXml('simplified')).toContain(`\n${signedPropertiesForXml(signingTime, certificate)}\n`)
})

test('the signing time is the whole second in UTC, now unless it is given', async () => {
  // 14:05:00.250 at three hours ahead of UTC is 11:05:00, with the fraction cut off.
  expect(defaultSigningTime(new Date('2027-03-01T14:05:00.250+03:00'))).toBe('2027-03-01T11:05:00')
  // The written time has no zone and would be parsed as local time, hence the added "Z".
  const written = /<xades:SigningTime>([^<]+)/.exec(unwrap(await signWith({})).signedXml)?.[1]
  expect(Math.abs(Date.now() - Date.parse(`${written}Z`))).toBeLessThan(60_000)
})

// Blank texts count as absent, so the first and last rows both fall back to the initial hash. The
// first works it out anew, as the base64 of the hex digits and not of the 32 raw bytes.
test.each([
  [undefined, ' ', btoa(hash('sha256', '0'))],
  [' ', 'b3du', 'b3du'],
  ['Z2l2ZW4=', 'b3du', 'Z2l2ZW4='],
  ['', '', INITIAL_PREVIOUS_HASH],
])('of the previous hashes %j (given) and %j (own), %s is written', async (given, own, written) => {
  const { signedXml } = unwrap(await signWith({ previousInvoiceHash: own }, { previousInvoiceHash: given }))
  expect(signedXml).toContain(`mimeCode="text/plain">${written}<`)
})

test('a note that spells the QR placeholder stays as it is', async () => {
  const { signedXml, qrTlvBase64 } = unwrap(await signWith({ note: 'SET_QR_CODE_DATA' }))
  expect(signedXml).toContain('<cbc:Note languageID="ar">SET_QR_CODE_DATA</cbc:Note>')
  expect(signedXml).toContain(`mimeCode="text/plain">${qrTlvBase64}<`)
})

test('a certificate of another key is refused, unless that is allowed', async () => {
  // The new key makes a signature that is valid in itself, so what is refused is the mismatch and
  // not the signature.
  const stranger = { credentials: { ...credentials, privateKey: unwrap(generateKeyPair()).privateKey } }
  expect(errorOf(await signWith({}, stranger))).toMatchObject({
    code: 'SIGNING_ERROR',
    operation: 'signInvoice',
    message: expect.stringMatching(
      /^The signing certificate's public key does not match the private key — ZATCA/,
    ),
  })
  expect((await signWith({}, { ...stranger, allowCertificateKeyMismatch: true })).success).toBe(true)
})

/**
 * The seller's name is part of the QR payload, so its length controls how large the payload gets.
 */
const sellerNamed = (registrationName: string) => ({ seller: { ...simplified.seller, registrationName } })

test('an invoice whose QR code has no image is signed all the same', async () => {
  expect(unwrap(await signWith({})).qrDataUrl).toMatch(/^data:image\/png;base64,/)
  // 3,000 characters are too many for a QR image but well within the 65,535 bytes of a TLV value,
  // so only the image fails.
  expect(unwrap(await signWith(sellerNamed('x'.repeat(3000))))).not.toHaveProperty('qrDataUrl')
})

// Each row has changes to the invoice, damage to the credentials and the error expected. The rows
// follow the order of the steps: validation, writing, parsing for the hash, certificate,
// signature, QR payload. The control character passes the first two and is caught only when the
// written text is parsed. The last name is one byte over the TLV limit.
test.each<[Partial<Invoice>, object, object]>([
  [
    { id: '', uuid: '' },
    {},
    {
      code: 'VALIDATION_ERROR',
      message: 'Validation failed: invoice: Invoice ID is required; invoice: Invoice UUID is required',
      details: [
        { field: 'invoice', message: 'Invoice ID is required' },
        { field: 'invoice', message: 'Invoice UUID is required' },
      ],
    },
  ],
  [{ paymentMeansCode: undefined }, {}, { code: 'XML_ERROR' }],
  [{ note: 'a scanner left \x1d here' }, {}, { code: 'XML_PROCESSING_ERROR', operation: 'parseXML' }],
  [{}, { certificate: '' }, { code: 'CERTIFICATE_ERROR', message: 'Unrecognized certificate format' }],
  [
    {},
    { privateKey: '' },
    { operation: 'signInvoiceHash', message: 'Failed to sign invoice hash: PEM: no content found' },
  ],
  [
    sellerNamed('x'.repeat(65_536)),
    {},
    {
      operation: 'signInvoice',
      message: 'QR encoding failed: TLV value is 65536 bytes; BER length supports at most 65535',
    },
  ],
])('a failed step is the answer (%#)', async (changes, damaged, error) => {
  expect(errorOf(await signWith(changes, { credentials: { ...credentials, ...damaged } }))).toMatchObject(
    error,
  )
})

test('only a hash of 32 bytes is signed', () => {
  expect(errorOf(signInvoiceHash(Buffer.alloc(31).toString('base64'), credentials.privateKey)).message).toBe(
    'Invoice hash must be 32 bytes (base64 of SHA-256), got 31',
  )
})

test('a signature verifies with S in either half and the point in either form, and nothing else does', () => {
  const { invoiceHash, signatureValue } = expected.invoices.simplified
  const point = derivePublicPoint(credentials.privateKey)
  // An uncompressed point is 65 bytes: a leading 4, then X and Y with 32 bytes each. The
  // compressed form keeps X and puts the parity of Y in front, so an even last byte gives 2 and an
  // odd one 3.
  const compressed = Buffer.concat([Buffer.of(2 + (point.readUInt8(64) & 1)), point.subarray(1, 33)])
  // Node's nonce is random, so every second one has a high S
  const foreign = Array.from({ length: 20 }, () =>
    sign('sha256', Buffer.from(invoiceHash, 'base64'), credentials.privateKey),
  )
  // With 20 random signatures, the chance that none has a high S is about one in a million.
  for (const signature of foreign)
    expect(verifyInvoiceSignature(invoiceHash, signature.toString('base64'), point)).toBe(true)
  expect(verifyInvoiceSignature(invoiceHash, signatureValue, compressed)).toBe(true)
  expect(verifyInvoiceSignature(expected.invoices.credit.invoiceHash, signatureValue, point)).toBe(false)
  expect(verifyInvoiceSignature(invoiceHash, 'no signature', point)).toBe(false)
  // The second has the length and first byte of an uncompressed point, but coordinates that are
  // just repeated fours.
  for (const malformed of [Buffer.of(0), Buffer.alloc(65, 4)])
    expect(verifyInvoiceSignature(invoiceHash, signatureValue, malformed)).toBe(false)
})

test('block and payload are inserted as they stand, once, and only where there is a place', () => {
  // The "$" sequences have to survive as they are, and the later `<InvoiceLine>` begins like the
  // root tag but must not attract the block.
  expect(unwrap(insertUBLExtensions('<Invoice a="1">\n<InvoiceLine>', "$&$'"))).toBe(
    `<Invoice a="1">$&$'\n<InvoiceLine>`,
  )
  // No QR start tag stands here, so the search runs from the beginning and replaces the first
  // placeholder only.
  expect(unwrap(replaceQrPlaceholder('SET_QR_CODE_DATA SET_QR_CODE_DATA', '$&$$'))).toBe(
    '$&$$ SET_QR_CODE_DATA',
  )
  expect(errorOf(insertUBLExtensions('<Order>', '')).message).toBe(
    'Cannot insert UBLExtensions: no <Invoice> root tag found',
  )
  expect(errorOf(replaceQrPlaceholder('<Invoice>', '')).message).toBe(
    'QR placeholder not found in invoice XML',
  )
})
