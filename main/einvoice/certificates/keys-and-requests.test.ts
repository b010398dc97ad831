import { createPrivateKey } from 'node:crypto'
import { expect, test } from 'vitest'
import { testOnLinux } from '#main/testing/test-on-linux.ts'
import { derInteger, derOctetString, derSequence } from '../asn1/der-writer.ts'
import type { ZATCAEnvironment } from '../environment.ts'
import { CSRError } from '../errors.ts'
import { unwrap } from '../result.ts'
import { expected, inputs } from '../test-examples.ts'
import { bytes, errorOf, openssl } from '../test-tools.ts'
import { generateCSR } from './csr.ts'
import { validateCSRInput } from './csr-input.ts'
import { generateKeyPair, keyPairOf } from './key-pair.ts'
import { parsePrivateKey } from './private-key.ts'

const { csrInput } = inputs
const scalar = bytes(inputs.privateScalarHex)
const key = expected.privateKeyPem
const sec1 = (octets: Buffer) => derSequence(derInteger(1), derOctetString(octets)).toString('base64')

test('a key pair is written to the byte', () => {
  expect(keyPairOf(scalar)).toEqual({ privateKey: key, publicKey: expected.publicKeyPem })
})

testOnLinux('every new key is another one, and openssl finds it sound', () => {
  const { privateKey, publicKey } = unwrap(generateKeyPair())
  expect(privateKey).not.toBe(unwrap(generateKeyPair()).privateKey)
  expect(openssl(['pkey', '-check', '-noout'], privateKey)).toContain('Key is valid')
  expect(openssl(['pkey', '-pubout'], privateKey).replaceAll('\r', '').trim()).toBe(publicKey)
})

test.each([
  ['PKCS#8', key, scalar],
  ['its bare body', `  ${key.split('\n').slice(1, -1).join('\n')} `, scalar],
  ['SEC 1', String(createPrivateKey(key).export({ type: 'sec1', format: 'pem' })), scalar],
  ['31 octets', sec1(scalar.subarray(1)), Buffer.concat([bytes('00'), scalar.subarray(1)])],
  ['33 octets', sec1(Buffer.concat([bytes('00'), scalar])), scalar],
])('a private key is read from %s', (_, text, read) => expect(parsePrivateKey(text)).toEqual(read))

test.each([
  ['04 00', 'Invalid private key: not a DER SEQUENCE'],
  ['30 00', 'Invalid private key structure'],
  ['30 05 020101 0500', 'Invalid SEC1 key'],
  ['30 05 020100 3000', 'Invalid PKCS#8 key'],
  ['30 0c 020100 3000 0405 3003020101', 'Invalid PKCS#8 inner key'],
  ['30 03 020102', 'Unsupported private key format'],
])('%s is no private key', (hex, message) => {
  const read = () => parsePrivateKey(bytes(hex).toString('base64'))
  expect(read).toThrow(CSRError)
  expect(read).toThrow(message)
})

testOnLinux.each([
  ['sandbox', 'TSTZATCA-Code-Signing'],
  ['simulation', 'PREZATCA-Code-Signing'],
  ['production', 'ZATCA-Code-Signing'],
] as const)(
  'the request for %s is written to the byte, and openssl reads and verifies a fresh one',
  (env, template) => {
    const pem = expected.csrPem[env]
    expect(unwrap(generateCSR(csrInput, key, env))).toEqual({ pem, base64: btoa(pem) })

    const fresh = unwrap(generateCSR(csrInput, unwrap(generateKeyPair()).privateKey, env)).pem
    const printed = openssl(
      ['req', '-verify', '-noout', '-text', '-nameopt', 'utf8,sep_comma_plus_space,sname'],
      fresh,
    )
    for (const part of [
      'verify OK',
      'Subject: C=SA, OU=فرع الرياض, O=مقهى النخيل, CN=Till 1',
      'ASN1 OID: secp256k1',
      `.${template}`,
      `SN=${csrInput.egsSerialNumber}/UID=310122393500003/title=1100/registeredAddress=RRRD2929/businessCategory=Retail`,
    ])
      expect(printed).toContain(part)
  },
)

test('a request with every field wrong names them all', () => {
  const wrong = {
    ...csrInput,
    vatNumber: '3',
    invoiceType: '1102',
    countryCode: 'sa',
    egsSerialNumber: '1-|2-b|3-c',
  }
  const blank = { commonName: ' ', organizationName: '', organizationUnit: '', location: '', industry: '\n' }
  expect(errorOf(generateCSR({ ...wrong, ...blank }, key, 'sandbox')).message).toBe(
    `Invalid CSR input: ${[
      'vatNumber must be 15 digits starting and ending with 3, got "3"',
      'invoiceType must be 4 binary flags (e.g. "1100"), got "1102"',
      'countryCode must be 2 uppercase letters, got "sa"',
      'egsSerialNumber must match "1-...|2-...|3-...", got "1-|2-b|3-c"',
      ...Object.keys(blank).map(field => `${field} is required`),
    ].join('; ')}`,
  )
  expect(validateCSRInput({ ...csrInput, egsSerialNumber: '1-a|2-b|3-c|4-d' })).toEqual([])
})

test.each([
  ['an unknown environment', key, 'toString'],
  ['the scalar 0', sec1(bytes('00')), 'sandbox'],
  ['a scalar beyond the curve', sec1(Buffer.alloc(32, 0xff)), 'sandbox'],
])('%s makes no request', (_, privateKey, env) => {
  expect(errorOf(generateCSR(csrInput, privateKey, env as ZATCAEnvironment))).toMatchObject({
    code: 'CSR_ERROR',
    message: expect.stringMatching(/^CSR generation failed: ./),
  })
})
