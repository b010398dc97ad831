/*
 * Tests the gateway itself, mostly by sending it things it has to refuse. Each test starts its own
 * gateway, so accepted invoices, passwords and ordered faults do not leak from one to the next.
 * Clients produce valid material first; the tests then alter it, send it to the wrong place or
 * send it twice, and compare the error code. The last test reads the certificates that the gateway
 * issues, with and without ordered flaws.
 */
import { X509Certificate } from 'node:crypto'
import { expect, test } from 'vitest'
import {
  clearInvoice,
  type InvoiceRequest,
  issueComplianceCSID,
  pemDecode,
  pemEncode,
  reportInvoice,
  type SignedInvoice,
  unwrap,
  type ZATCAClient,
} from '#main/einvoice/index.ts'
import { STANDARD, TEST_UNIT, testInvoice } from '../test-invoice.ts'
import { newClient, onboardedClient } from './test-clients.ts'
import { startTestGateway } from './test-gateway.ts'

// Whatever passes this gateway counts as right in other tests, so here it must refuse what is wrong.

const requestOf = ({ invoiceHash, uuid }: SignedInvoice, xml: string): InvoiceRequest => ({
  invoiceHash,
  uuid,
  invoice: Buffer.from(xml).toString('base64'),
})
const apiOf = (client: ZATCAClient) => client.getEGS().getAPIClient()
/**
 * Other errors may stand beside the expected one, since a single change can break several checks
 * at once.
 */
const refusedWith = (code: string) => ({
  error: { statusCode: 400, zatcaErrors: expect.arrayContaining([expect.objectContaining({ code })]) },
})

// Each row gives the expected code, what to look for in the signed XML and what to put there; only
// the first match is replaced. The ProfileID row removes a single space, which is enough to change
// the hash. In the totals row there is just one group, so '$124' means group 1 followed by 24, and
// an amount that starts with 23 then starts with 24.
test.each<[string, string | RegExp, string]>([
  ['invalid-invoice-hash', 'قهوة', 'شاي'],
  ['invalid-invoice-hash', '\n  <cbc:ProfileID>', '\n <cbc:ProfileID>'],
  ['invalid-signature', /(<ds:SignatureValue>.{12}).{8}/, '$1AAAAAAAA'],
  ['invalid-signed-properties', /<xades:SigningTime>\d/, '<xades:SigningTime>1'],
  ['invalid-signing-certificate', 'CN=Test Gateway CA, C=SA', 'C=SA, CN=Test Gateway CA'],
  ['invalid-qr', /(>QR<.*?"text\/plain">.{8}).{4}/s, '$1AAAA'],
  ['invalid-totals', /(<cbc:PayableAmount[^>]*>)23/, '$124'],
  ['invalid-seller', TEST_UNIT.vatNumber, '300000000000003'],
  ['invalid-uuid', '<cbc:UUID>', '<cbc:UUID>x'],
  ['invalid-invoice', '</Invoice>', ''],
])('an invoice that was tampered with is refused: %s', async (code, from, to) => {
  await using gateway = await startTestGateway()
  const client = await onboardedClient(gateway, 'sandbox')
  const signed = unwrap(await client.sign(testInvoice()))
  // The hash and UUID beside the XML stay those of the untouched invoice.
  expect(
    await reportInvoice(apiOf(client), requestOf(signed, signed.signedXml.replace(from, to))),
  ).toMatchObject(refusedWith(code))
  expect(gateway.invoices('sandbox')).toEqual([])
})

test('an invoice needs its own endpoint, its own device and a place in the chain', async () => {
  await using gateway = await startTestGateway()
  // Both are onboarded in the same environment with the same unit, so only their keys and
  // certificates tell them apart.
  const [client, other] = [
    await onboardedClient(gateway, 'production'),
    await onboardedClient(gateway, 'production'),
  ]
  const signed = unwrap(await client.sign(testInvoice(STANDARD)))
  const request = requestOf(signed, signed.signedXml)
  expect(await reportInvoice(apiOf(client), request)).toMatchObject(refusedWith('wrong-endpoint'))
  expect(await clearInvoice(apiOf(other), request)).toMatchObject(refusedWith('invalid-certificate'))
  const elsewhere = newClient(gateway, 'simulation')
  // Carries the production credentials over to a client of the simulation, where no such device
  // was onboarded.
  elsewhere.restoreState(client.getState())
  expect(await clearInvoice(apiOf(elsewhere), request)).toMatchObject({ error: { statusCode: 401 } })

  // The same request as in the refusals before: a refused invoice is not recorded, so it does not
  // count as a duplicate now.
  const { clearedInvoice } = unwrap(await clearInvoice(apiOf(client), request))
  // atob yields one character per byte, which garbles Arabic text but leaves the UUID and the
  // base64 of the QR code comparable.
  expect(atob(clearedInvoice ?? '')).toContain(signed.uuid)
  expect(atob(clearedInvoice ?? '')).not.toContain(signed.qrTlvBase64)
  // This one is simplified and goes to reporting, yet the UUID was used in clearing: both share
  // one list. The outer unwrap succeeds because the client hands on the gateway's refusal as a
  // value.
  expect(unwrap(await client.submitInvoice(testInvoice({ uuid: signed.uuid })))).toMatchObject(
    refusedWith('duplicate-uuid'),
  )

  gateway.misbehave({ kind: 'warn', warnings: [{ code: 'asked-for', message: '' }] }, { on: 'reporting' })
  const unlinked = unwrap(
    await client.submitInvoice(testInvoice({ invoiceCounterValue: 2, previousInvoiceHash: 'AAAA' })),
  )
  // The order matters: the desk puts its own chain warnings before those that were asked for.
  expect(unlinked).toMatchObject({
    response: { validationResults: { warningMessages: [{ code: 'broken-chain' }, { code: 'asked-for' }] } },
  })
})

test('a certificate request needs its signature, the template of the environment and an unused password', async () => {
  await using gateway = await startTestGateway()
  const client = newClient(gateway, 'production')
  const { csr } = unwrap(client.getEGS().generateKeysAndCSR('K'))
  const forged = pemDecode(atob(csr))
  // Both texts have the same length, so the DER structure stays intact and only the signature no
  // longer fits.
  forged.write('Till 2', forged.indexOf('Till 1'))
  const otp = gateway.newOtp('production')
  const send = (request: string, to = client) => issueComplianceCSID(apiOf(to), request, otp)
  expect(await send(btoa(pemEncode('CERTIFICATE REQUEST', forged)))).toMatchObject(refusedWith('Invalid-CSR'))
  // The sandbox takes any password, so the refusal can only come from the request itself.
  expect(await send(csr, newClient(gateway, 'sandbox'))).toMatchObject(refusedWith('Invalid-CSR'))
  // Succeeds with the password of the first attempt, which shows that a refused request does not
  // use it up.
  unwrap(await send(csr))
  expect(await send(csr)).toMatchObject(refusedWith('Invalid-OTP'))
})

/**
 * Whole seconds, because a certificate's dates carry no fractions and are compared exactly.
 */
const NOW = new Date('2027-03-01T10:00:00Z')
const YESTERDAY = new Date('2027-02-28T10:00:00Z')
// The facts name only what a row is about; those left out are not compared. Even without flaws, a
// sandbox certificate has neither the client's key nor its VAT number.
test.each([
  ['production', undefined, { ownKey: true, ownVat: true, from: NOW }],
  ['sandbox', undefined, { ownKey: false, ownVat: false }],
  ['production', { otherKey: true }, { ownKey: false, ownVat: true }],
  ['simulation', { vatNumber: '300000000000003' }, { ownKey: true, ownVat: false }],
  ['sandbox', { validTo: YESTERDAY }, { to: YESTERDAY }],
] as const)('the certificate of %s with the flaws %j', async (env, flaws, facts) => {
  await using gateway = await startTestGateway(() => NOW)
  if (flaws) gateway.misbehave({ kind: 'flawed-certificate', ...flaws })
  const client = newClient(gateway, env)
  const { binarySecurityToken } = unwrap(await client.startOnboarding(gateway.newOtp(env)))
  // The token is base64 twice over: atob gives the base64 text of the DER, and Buffer.from decodes
  // that.
  const certificate = new X509Certificate(Buffer.from(atob(binarySecurityToken), 'base64'))
  expect(certificate.verify(gateway.authority.publicKey)).toBe(true)
  expect({
    ownKey:
      String(certificate.publicKey.export({ type: 'spki', format: 'pem' })).trim() ===
      client.getState().egsState.publicKey,
    ownVat: certificate.subjectAltName?.includes(TEST_UNIT.vatNumber),
    from: certificate.validFromDate,
    to: certificate.validToDate,
  }).toMatchObject(facts)
})
