/*
 * Follows a device through its life against a test gateway: a compliance pair, the sample checks,
 * the production pair, sales and renewal. Besides the good path it tries wrong passwords, steps
 * out of order and broken answers. The question throughout is which pair of token and secret the
 * client sends and what its state holds, since a failed step must leave a working device working.
 */
import { inspect } from 'node:util'
import { expect, test } from 'vitest'
import { collectTraces } from '#main/testing/collect-traces.ts'
import type { Fault } from '#main/testing/gateway/faults.ts'
import { complianceSamples, newClient, onboardedClient } from '#main/testing/gateway/test-clients.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { TEST_UNIT, testInvoice } from '#main/testing/test-invoice.ts'
import { EGS } from './egs.ts'
import { unwrap } from './result.ts'
import { errorOf } from './test-tools.ts'
import type { ZATCAClient } from './zatca-client.ts'

/**
 * The first test compares the whole list, once for each of three environments, so it must start
 * empty each time.
 */
const traces = collectTraces()

/**
 * Cuts off "Basic ", six characters, and decodes the rest to `token:secret`. A missing header
 * gives an empty text.
 */
const pairInUse = (client: ZATCAClient) =>
  atob(client.getEGS().getAPIClient().getHeaders(true).Authorization?.slice(6) ?? '')

test.each(['sandbox', 'simulation', 'production'] as const)(
  'a device is onboarded, sells and is renewed on %s',
  async env => {
    await using gateway = await startTestGateway()
    const client = newClient(gateway, env)

    const compliance = unwrap(await client.startOnboarding(gateway.newOtp(env)))
    expect(pairInUse(client)).toBe(`${compliance.binarySecurityToken}:${compliance.secret}`)
    // The compliance pair is already sent, but `getCredentials` reports nothing until there is a
    // production pair.
    expect(client.getEGS().getCredentials()).toBeUndefined()
    for (const sample of complianceSamples())
      expect(unwrap(await client.checkInvoiceCompliance(sample)).status).toBe('PASS')
    // Samples must not use up numbers or enter the chain of hashes: the first real invoice has to
    // get number 1.
    expect(client.getState()).toMatchObject({ invoiceCounter: 0, previousInvoiceHash: undefined })

    unwrap(await client.finishOnboarding())
    const passed = { accepted: true, response: { validationResults: { status: 'PASS' } } }
    expect(unwrap(await client.submitInvoice(testInvoice()))).toMatchObject(passed)

    const before = client.getState().egsState
    const renewed = unwrap(await client.renewCertificate(gateway.newOtp(env)))
    const after = client.getState().egsState
    // Renewal brings a new key pair and request, not just a new certificate for the old key.
    for (const field of ['privateKey', 'publicKey', 'csr'] as const)
      expect(after[field]).not.toBe(before[field])
    expect(after.complianceSecret).toBe(compliance.secret)
    expect(pairInUse(client)).toBe(`${renewed.binarySecurityToken}:${renewed.secret}`)
    expect(unwrap(await client.submitInvoice(testInvoice()))).toMatchObject(passed)
    // Counting goes on across the renewal, and the samples aren't among these invoices.
    expect(gateway.invoices(env).map(({ counter }) => counter)).toEqual([1, 2])

    // The steps of key generation appear only once, although the renewal made a second key.
    expect(traces).toEqual([
      `[ZATCA][SDK][client] Constructor - env: ${env} solutionName: KOLVENPOS`,
      `[ZATCA][SDK][EGS] Constructor - env: ${env} vatNumber: 310122393500003`,
      '[ZATCA][SDK][EGS] Constructor completed',
      '[ZATCA][SDK][client] Constructor completed',
      ...['START', 'Keys generated successfully', 'CSR generated successfully', 'State updated'].map(
        step => `[ZATCA][SDK][EGS] generateKeysAndCSR - ${step}`,
      ),
    ])
    // Unlimited depth prints nested objects too, so the secret would show up wherever a plain
    // field held it.
    expect(inspect(client, { depth: null })).not.toContain(renewed.secret)
  },
)

test('onboarding in one go is for the sandbox; production wants its checks first', async () => {
  await using gateway = await startTestGateway()
  expect((await newClient(gateway, 'sandbox').onboard('000000')).success).toBe(true)
  const client = newClient(gateway, 'production')
  // The password is valid here, so the refusal comes from the skipped checks and no production
  // pair is stored.
  expect(errorOf(await client.onboard(gateway.newOtp('production'))).message).toMatch(
    /^Missing-ComplianceSteps/,
  )
  expect(client.getEGS().getCredentials()).toBeUndefined()
})

test('a wrong password leaves the key, and the next try sends the same request', async () => {
  await using gateway = await startTestGateway()
  const client = newClient(gateway, 'production')
  expect(errorOf(await client.onboard('000000')).message).toMatch(/^Invalid-OTP/)
  // The key is made before the gateway is asked and survives the refusal; nothing of a certificate
  // is stored.
  expect(Object.keys(client.getState().egsState).sort()).toEqual(['csr', 'privateKey', 'publicKey'])
  expect(client.getEGS().getAPIClient().hasCredentials()).toBe(false)
  unwrap(await client.startOnboarding(gateway.newOtp('production')))
  const [first, second] = gateway.requests
  // Equal bodies show that the second try reused the stored request and didn't generate another
  // key.
  expect(second?.body).toBe(first?.body)
})

test('a step out of order sends nothing', async () => {
  await using gateway = await startTestGateway()
  const client = newClient(gateway, 'production')
  const egs = client.getEGS()
  const refusals = [
    await egs.issueComplianceCertificate('1'),
    await egs.checkInvoiceCompliance('<a/>', 'hash', 'uuid'),
    await client.checkInvoiceCompliance(testInvoice()),
    await client.finishOnboarding(),
    await client.submitInvoice(testInvoice()),
  ]
  // A request ID alone gets `finishOnboarding` past its first check, so that it now fails for want
  // of the pair.
  egs.setState({ complianceRequestId: 7 })
  refusals.push(await client.finishOnboarding())
  // With a compliance pair but no production pair, renewal must still refuse.
  egs.setState({ complianceCertificate: 'token', complianceSecret: 'secret' })
  refusals.push(await client.renewCertificate('1'))
  expect(refusals.map(errorOf).map(String)).toEqual(
    [
      'CSR not generated. Call generateKeysAndCSR() first.',
      'Compliance credentials missing. Issue a compliance CSID first.',
      'No compliance credentials. Call startOnboarding() first.',
      'Compliance request ID missing. Issue a compliance CSID first.',
      'Not onboarded. Call onboard() first or restore state.',
      'Compliance credentials missing. Issue a compliance CSID first.',
      'Production credentials required for renewal.',
    ].map(message => `ConfigurationError: ${message}`),
  )
  // The refusals come from the client's own state, before anything reaches the network.
  expect(gateway.requests).toEqual([])
})

// The third answer has status 200 but lacks the secret, so success can't be judged by the status
// alone.
test.each<Fault>([
  { kind: 'answer', status: 500 },
  { kind: 'rubbish', content: '<html>' },
  { kind: 'answer', status: 200, body: { requestID: 7, binarySecurityToken: 'token' } },
  { kind: 'lose-answer' },
])('after %j every step has failed, and the device goes on as it was', async fault => {
  await using gateway = await startTestGateway()
  const client = await onboardedClient(gateway, 'production')
  const before = [client.getState(), pairInUse(client)]
  // Without end, so that a repeated request can't slip past the fault.
  gateway.misbehave(fault, { times: Infinity })
  for (const step of [
    () => client.startOnboarding(gateway.newOtp('production')),
    () => client.checkInvoiceCompliance(testInvoice()),
    () => client.finishOnboarding(),
    () => client.renewCertificate(gateway.newOtp('production')),
  ]) {
    expect(errorOf(await step()).code).toBe('API_ERROR')
    // Compared after each step, not once at the end, so a half-finished change is pinned to the
    // step that made it.
    expect([client.getState(), pairInUse(client)]).toEqual(before)
  }
  gateway.behave()
  // The old pair isn't only still stored, it is still accepted.
  expect(unwrap(await client.submitInvoice(testInvoice())).accepted).toBe(true)
})

test('onboarding again leaves the production pair in use until there is a new one', async () => {
  await using gateway = await startTestGateway()
  const client = await onboardedClient(gateway, 'sandbox')
  const production = pairInUse(client)
  unwrap(await client.startOnboarding('1'))
  unwrap(await client.checkInvoiceCompliance(testInvoice()))
  // During the first onboarding the compliance pair was the one in use; here it is stored beside
  // the production pair, which stays in use so that sales can go on.
  expect(pairInUse(client)).toBe(production)
  const { secret } = unwrap(await client.finishOnboarding())
  expect(pairInUse(client)).toContain(secret)
})

test('a unit names itself in its request, and hands out only copies', () => {
  const egs = new EGS(TEST_UNIT)
  expect(egs.getEnvironment()).toBe('sandbox')
  // The second part of the serial number falls back to the solution name; the unit below with
  // model "0.1" gets `2-0.1` there.
  expect(egs.buildCSRInput('KOLVENPOS')).toMatchObject({
    egsSerialNumber: `1-KOLVENPOS|2-KOLVENPOS|3-${TEST_UNIT.uuid}`,
    organizationUnit: TEST_UNIT.branchName,
    industry: 'Retail',
  })
  expect(new EGS({ ...TEST_UNIT, model: '0.1' }).buildCSRInput('K').egsSerialNumber).toBe(
    `1-K|2-0.1|3-${TEST_UNIT.uuid}`,
  )
  const { csr, reusedKey } = unwrap(egs.ensureCSRForCurrentKey('K'))
  // Both changes go to what the getters returned. Had they reached the unit itself, the second
  // call couldn't be relied on to return the same request with `reusedKey` true.
  Object.assign(egs.getUnitInfo(), { commonName: 'changed' })
  egs.getState().privateKey = 'changed'
  expect([reusedKey, unwrap(egs.ensureCSRForCurrentKey('K'))]).toEqual([false, { csr, reusedKey: true }])
})

test('a unit whose request cannot be made keeps no key', () => {
  const egs = new EGS({ ...TEST_UNIT, location: '' })
  expect(errorOf(egs.generateKeysAndCSR('K')).message).toBe('Invalid CSR input: location is required')
  // The key is kept only together with its request, so a failure leaves the state empty rather
  // than half filled.
  expect(egs.getState()).toEqual({})
})
