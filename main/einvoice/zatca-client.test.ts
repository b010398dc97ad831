import { setTimeout } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { newClient, onboardedClient } from '#main/testing/gateway/test-clients.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { STANDARD, TEST_UNIT, testInvoice } from '#main/testing/test-invoice.ts'
import { generateKeyPair } from './certificates/key-pair.ts'
import type { ZATCAEnvironment } from './environment.ts'
import { reportInvoice } from './gateway/calls.ts'
import { unwrap } from './result.ts'
import { INITIAL_PREVIOUS_HASH } from './signing/previous-hash.ts'
import { credentials, exampleInvoice } from './test-examples.ts'
import { errorOf } from './test-tools.ts'
import { ZATCAClient } from './zatca-client.ts'

/** Onboarded long ago, and with no gateway to reach. */
const offlineClient = (env: ZATCAEnvironment = 'production', privateKey = credentials.privateKey) =>
  new ZATCAClient({
    env,
    egsUnit: TEST_UNIT,
    gateway: { baseUrl: '' },
    state: {
      egsState: { privateKey, productionCertificate: credentials.certificate, productionSecret: 'secret' },
    },
  })

test('sales at the same moment form one chain, without those that fail, and it goes on after a restart', async () => {
  await using gateway = await startTestGateway()
  const client = await onboardedClient(gateway, 'production')
  const ids = ['A', '', 'B', 'C', '', 'D']
  const results = await Promise.all(ids.map(id => client.submitInvoice(testInvoice({ id }))))
  expect(results.map(({ success }) => success)).toEqual(ids.map(Boolean))

  const restarted = newClient(gateway, 'production')
  restarted.restoreState(JSON.parse(JSON.stringify(client.getState())))
  await restarted.submitInvoice(testInvoice({ id: 'E' }))

  const chain = gateway.invoices('production').toSorted((one, other) => one.counter - other.counter)
  expect(chain.map(({ id, counter }) => id + counter)).toEqual(['A1', 'B2', 'C3', 'D4', 'E5'])
  expect([...chain.map(({ previousHash }) => previousHash), restarted.getPreviousInvoiceHash()]).toEqual([
    INITIAL_PREVIOUS_HASH,
    ...chain.map(({ invoiceHash }) => invoiceHash),
  ])
})

test('a signing waits for the task before it, even one that throws', async () => {
  const client = offlineClient()
  const task = client.withSignChainLock(async () => {
    await setTimeout(10)
    client.restoreState({ invoiceCounter: 40 })
    throw new Error('only for its own caller')
  })
  const signing = client.sign(testInvoice())
  await expect(task).rejects.toThrow('only for its own caller')
  unwrap(await signing)
  expect(client.getInvoiceCounter()).toBe(41)
})

test("an invoice's own counter and hash win over the client's, and restoring clears what the record lacks", async () => {
  const client = offlineClient()
  client.restoreState({ invoiceCounter: 10, previousInvoiceHash: 'aGVsZA==' })
  expect(client.prepareInvoice(testInvoice({ previousInvoiceHash: ' ' }))).toMatchObject({
    invoiceCounterValue: 11,
    previousInvoiceHash: 'aGVsZA==',
  })
  const own = unwrap(await client.sign(testInvoice({ invoiceCounterValue: 7, previousInvoiceHash: 'b3du' })))
  expect(own.signedXml).toContain('>b3du<')
  expect(client.getState()).toMatchObject({ invoiceCounter: 7, previousInvoiceHash: own.invoiceHash })

  client.restoreState({})
  expect(client.getState()).toMatchObject({
    invoiceCounter: 0,
    previousInvoiceHash: undefined,
    egsState: { productionSecret: 'secret' },
  })
})

test.each([
  ['sandbox', 1],
  ['simulation', 0],
  ['production', 0],
] as const)('with the certificate of another key, %s signs %i invoices', async (env, signed) => {
  const client = offlineClient(env, unwrap(generateKeyPair()).privateKey)
  await client.sign(testInvoice())
  expect(client.getInvoiceCounter()).toBe(signed)
})

test('a standard invoice is cleared and comes back stamped; a simplified one is reported', async () => {
  await using gateway = await startTestGateway()
  const client = await onboardedClient(gateway, 'simulation')
  expect(unwrap(await client.submitInvoice(exampleInvoice('standard')))).toMatchObject({
    type: 'clearance',
    accepted: true,
    response: { clearanceStatus: 'CLEARED' },
    clearedXml: expect.stringContaining('تمر سكري'),
  })
  expect(unwrap(await client.submitInvoice(testInvoice({}, 500)))).toMatchObject({
    type: 'reporting',
    response: { reportingStatus: 'REPORTED' },
    signedInvoice: { qrDataUrl: expect.any(String) },
    clearedXml: undefined,
  })
  gateway.misbehave({ kind: 'answer', status: 200, body: { clearedInvoice: null } })
  expect(unwrap(await client.submitInvoice(testInvoice(STANDARD)))).toMatchObject({
    accepted: true,
    clearedXml: undefined,
  })
})

test.each([
  [{ kind: 'answer', status: 503 }, 503, { status: 200 }],
  [{ kind: 'lose-answer' }, 0, { error: { statusCode: 409 } }],
] as const)(
  'after %j the counter is spent, and the same invoice can be sent again',
  async (fault, statusCode, again) => {
    await using gateway = await startTestGateway()
    const client = await onboardedClient(gateway, 'production')
    gateway.misbehave(fault)
    const submission = unwrap(await client.submitInvoice(testInvoice()))
    expect(submission).toMatchObject({ accepted: false, error: { statusCode } })

    const { invoiceHash, uuid, invoiceBase64 } = submission.signedInvoice
    expect(
      await reportInvoice(client.getEGS().getAPIClient(), { invoiceHash, uuid, invoice: invoiceBase64 }),
    ).toMatchObject(again)
    expect([client.getInvoiceCounter(), gateway.invoices('production').length]).toEqual([1, 1])
  },
)

test('without the address of the gateway a till still signs', async () => {
  const client = offlineClient()
  expect(unwrap(await client.submitInvoice(testInvoice()))).toMatchObject({
    accepted: false,
    error: { code: 'CONFIGURATION_ERROR' },
  })
  expect(errorOf(await client.renewCertificate('1')).message).toContain('KOLVEN_ZATCA_URL')
})
