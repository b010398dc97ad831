import { X509Certificate } from 'node:crypto'
import { expect, test } from 'vitest'
import { der, derBitString, derOid, derSequence, derSet, derUtf8String } from '../asn1/der-writer.ts'
import { OID } from '../asn1/oids.ts'
import { TAG } from '../asn1/tags.ts'
import { toBase64 } from '../base64.ts'
import { unwrap } from '../result.ts'
import { expected, inputs } from '../test-examples.ts'
import { bytes, errorOf } from '../test-tools.ts'
import { rdn } from './distinguished-name.ts'
import { parseCertificate } from './parse-certificate.ts'

const body = atob(inputs.certificateToken)
const raw = Buffer.from(body, 'base64')
const pem = new X509Certificate(raw).toString().trim()

test.each([
  ["the gateway's token", inputs.certificateToken],
  ['Base64 of the DER', body],
  ['PEM', pem],
  ['untidy PEM', `\n  ${pem.replaceAll('\n', '\r\n\r\n')} `],
  ['Base64 of PEM', btoa(pem)],
])('a certificate is read from %s', (_, text) => {
  const { validFrom, validTo, signature, ...read } = unwrap(parseCertificate(text))
  const dates = { validFrom: validFrom.toISOString(), validTo: validTo.toISOString() }
  expect({ ...read, ...dates, signatureBase64: toBase64(signature) }).toMatchObject(expected.certificate)
  expect(read.cert).toEqual({ der: raw, base64Body: body, pem })
  expect(read.publicPoint).toEqual(Buffer.from(expected.certificate.publicKeyBase64, 'base64').subarray(-65))
})

const NOTHING = derSequence()
const TIME = der(TAG.UTC_TIME, Buffer.from('270301000000Z'))
const FIELDS = {
  serial: bytes('02 02 00 ff'),
  algorithm: NOTHING,
  issuer: NOTHING,
  validity: derSequence(TIME, TIME),
  subject: NOTHING,
  key: derSequence(NOTHING, derBitString(bytes('04'))),
}
/** Of version 1, which has no version field. */
const certificateWith = (changes: Partial<typeof FIELDS>) =>
  toBase64(
    derSequence(derSequence(...Object.values({ ...FIELDS, ...changes })), NOTHING, derBitString(bytes('01'))),
  )

test('an old certificate is read, with an unsigned serial and whatever its names hold', () => {
  const attribute = (oid: string, value: string) => derSequence(derOid(oid), derUtf8String(value))
  const issuer = derSequence(
    derSet(attribute(OID.countryName, 'SA'), attribute(OID.title, 'second of its set')),
    derSet(),
    derSet(derSequence(derOid(OID.title))),
    rdn('2.5.4.97', derUtf8String('a, b')),
  )
  expect(unwrap(parseCertificate(certificateWith({ issuer })))).toMatchObject({
    issuer: '2.5.4.97=a, b, C=SA',
    serialNumber: '255',
  })
  expect(unwrap(parseCertificate(certificateWith({ serial: bytes('02 01 ff') }))).serialNumber).toBe('255')
})

test.each([
  ['Unrecognized certificate format', ''],
  ['Unrecognized certificate format', btoa(inputs.certificateToken)],
  [
    'Failed to normalize certificate: Certificate DER is malformed',
    toBase64(Buffer.concat([raw, bytes('00')])),
  ],
  ['Failed to normalize certificate: DER: content exceeds buffer', toBase64(raw.subarray(0, -1))],
  ['Failed to normalize certificate: PEM: no content found', '-----BEGIN CERTIFICATE-----'],
  [
    'Certificate parsing failed: Unexpected certificate structure',
    toBase64(derSequence(NOTHING, NOTHING, NOTHING)),
  ],
  [
    'Certificate parsing failed: Certificate is missing required TBS fields',
    certificateWith({ key: bytes('') }),
  ],
  ['Certificate parsing failed: Invalid validity field', certificateWith({ validity: derSequence(TIME) })],
  [
    'Certificate parsing failed: Invalid SubjectPublicKeyInfo',
    certificateWith({ key: derSequence(NOTHING, NOTHING) }),
  ],
  ['Certificate parsing failed: Empty serial number', certificateWith({ serial: bytes('02 00') })],
])('refuses with "%s"', (message, text) => {
  expect(errorOf(parseCertificate(text))).toMatchObject({ code: 'CERTIFICATE_ERROR', message })
})
