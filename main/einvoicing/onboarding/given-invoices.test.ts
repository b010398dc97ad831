/*
 * Runs caller-made invoices through the shop's channels against a test gateway. Signing and
 * submitting use the device's real chain, so these tests watch its counter and last hash; a
 * compliance check must leave both the chain and the counter as they were. Answers are also
 * checked for surviving the way through JSON.
 */
import { expect, test } from 'vitest'
import { INITIAL_PREVIOUS_HASH, type Invoice } from '#main/einvoice/index.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { STANDARD, testInvoice } from '#main/testing/test-invoice.ts'
import { openOnboardedShop } from '#main/testing/test-onboarded-shop.ts'
import { dataOf } from '#main/testing/test-onboarding.ts'
import { journalOf, shopWithDevice } from './test-portal.ts'

/**
 * The hash is cleared so that the chain supplies it. A test that wants the hash judged passes its
 * own.
 */
const given = (deviceId: string, changes: Partial<Invoice> = {}) => ({
  deviceId,
  invoice: testInvoice({ previousInvoiceHash: undefined, ...changes }),
})

test.each(['zatca:sign', 'zatca:submit'] as const)(
  '%s takes only the next invoice of this seller',
  async channel => {
    await using gateway = await startTestGateway()
    const { deviceId, request } = await openOnboardedShop(gateway)
    const send = (changes: Partial<Invoice>) => request(channel, given(deviceId, changes))
    const chain = async () => (await request('zatca:status')).device
    // What a new chain expects: counter 1 and the initial hash. Once one invoice has taken them,
    // the same pair is stale.
    const first = { invoiceCounterValue: 1, previousInvoiceHash: INITIAL_PREVIOUS_HASH }
    // sent together: the second is judged only after the first has taken the counter
    expect(await Promise.all([send(first), send(first)])).toMatchObject([
      { success: true },
      { success: false },
    ])
    // Taken after the one accepted invoice, to show that the three refusals below use up no
    // counter.
    const before = await chain()
    const { seller } = testInvoice()
    // Each row breaks one rule only. The second leaves the counter out, so the hash is what gets
    // judged.
    for (const [changes, reason] of [
      [{ invoiceCounterValue: 3 }, 'next invoice counter is 2, not 3'],
      [{ previousInvoiceHash: INITIAL_PREVIOUS_HASH }, 'previous invoice hash'],
      [{ seller: { ...seller, vatNumber: '300000000000003' } }, 'VAT number'],
    ] as const)
      expect(await send(changes)).toEqual({ success: false, error: expect.stringContaining(reason) })
    expect(await chain()).toEqual(before)

    // The true successor, with counter 2 and the hash of invoice 1, is taken.
    dataOf<unknown>(await send({ invoiceCounterValue: 2, previousInvoiceHash: before?.lastPih ?? '' }))
    expect(await chain()).toMatchObject({ currentIcv: 2 })
    // The chain has moved on by two, yet no e-invoice record exists.
    expect(await request('zatca:invoices')).toEqual([])
    expect(await request(channel, given('nobody'))).toEqual({ success: false, error: 'Device not found' })
  },
)

test("a submission answers plain data: the cleared document, or the gateway's reason", async () => {
  await using gateway = await startTestGateway()
  const { deviceId, request } = await openOnboardedShop(gateway)
  // The round trip through JSON would empty an `Error` object, so a message found below was plain
  // data. With no counter given, each submission can take the next one.
  const submit = async () =>
    JSON.parse(JSON.stringify(dataOf(await request('zatca:submit', given(deviceId, STANDARD)))))
  expect(await submit()).toMatchObject({
    type: 'clearance',
    accepted: true,
    clearedXml: expect.stringContaining('<Invoice'),
  })
  gateway.misbehave({ kind: 'answer', status: 400, body: { errors: [{ code: 'BR-1', message: 'wrong' }] } })
  expect(await submit()).toMatchObject({
    accepted: false,
    error: { message: 'BR-1: wrong', statusCode: 400 },
  })
  // An HTTP status of 200 is not enough: the answer itself has to say that the invoice was
  // cleared.
  gateway.misbehave({ kind: 'answer', status: 200, body: { clearanceStatus: 'NOT_CLEARED' } })
  expect(await submit()).toMatchObject({ accepted: false })
  gateway.misbehave({ kind: 'rubbish', content: '<html>Sign in</html>' })
  expect(await submit()).toMatchObject({ accepted: false })
})

test('a single compliance check is journaled, and leaves the chain alone', async () => {
  await using gateway = await startTestGateway()
  const shop = await shopWithDevice(gateway)
  const check = () => shop.request('zatca:check-compliance', given(shop.deviceId))
  // The device has no compliance certificate before `start`, so the first check fails.
  expect(await check()).toMatchObject({ success: false })
  await shop.start()
  expect(await check()).toMatchObject({ success: true, data: { status: 'PASS' } })
  // The gateway answers, but with status ERROR. The check is therefore journaled as 'fail' with
  // the gateway's errors, not with an error of its own.
  const validationResults = { status: 'ERROR', errorMessages: [{ code: 'BR-1', message: 'wrong' }] }
  gateway.misbehave({ kind: 'answer', status: 200, body: { validationResults } })
  await check()
  // The filter drops the rows of the onboarding step. What remains is oldest first, one row per
  // check.
  expect((await journalOf(shop)).filter(({ action }) => action.startsWith('compliance'))).toMatchObject([
    { action: 'compliance.fail', detail: { error: expect.stringContaining('No compliance credentials') } },
    { action: 'compliance.ok', detail: { invoiceTypeCode: '388', status: 'PASS', error: null } },
    { action: 'compliance.fail', detail: { status: 'ERROR', errors: ['BR-1: wrong'] } },
  ])
  expect((await shop.request('zatca:status')).device?.currentIcv).toBe(0)
})
