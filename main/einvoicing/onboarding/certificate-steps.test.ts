/*
 * Drives the onboarding requests of a test shop against a local test gateway and compares three
 * views of the outcome: the reply to the caller, the journal rows and the requests that reached
 * the gateway. Each test opens its own gateway and shop, so journal positions and request counts
 * start afresh. Faults are provoked from outside the code under test, through SQLite triggers,
 * deleted settings and prepared gateway answers. The first step must have succeeded before the
 * second can be asked for, which is why most tests call start before finish.
 */
import { expect, test } from 'vitest'
import { getDiagnostics } from '#main/runtime/index.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { testInvoice } from '#main/testing/test-invoice.ts'
import { openOnboardedShop } from '#main/testing/test-onboarded-shop.ts'
import { journalOf, shopWithDevice } from './test-portal.ts'

/**
 * The order counts, because labels are compared as ordered lists: invoice, credit note, debit
 * note, with the standard kind before the simplified one.
 */
const STANDARD = ['standard invoice', 'standard credit note', 'standard debit note']
const SIMPLIFIED = ['simplified invoice', 'simplified credit note', 'simplified debit note']

// The expected documents follow from the type string: '0111' yields the simplified three alone, so
// its last two digits add no samples.
test.each([
  ['1100', [...STANDARD, ...SIMPLIFIED]],
  ['1000', STANDARD],
  ['0111', SIMPLIFIED],
])('a device for the invoice types %s is onboarded in two journaled steps', async (invoiceType, labels) => {
  await using gateway = await startTestGateway()
  const shop = await shopWithDevice(gateway, { invoiceType })
  const { deviceId, request } = shop
  const otp = gateway.newOtp('production')
  // The spaces around the code must not cause a refusal, and the masked form in the journal still
  // counts six characters.
  const started = await shop.start(` ${otp} `)
  expect(started).toMatchObject({ success: true, data: { verification: { ok: true, warnings: [] } } })
  // After the first step the device holds a compliance certificate, with which the connection test
  // still fails. It succeeds once the second step has fetched the production certificate.
  expect((await request('zatca:status')).certificate?.type).toBe('compliance')
  expect(await request('zatca:test-connection', { deviceId })).toMatchObject({ success: false })

  const compliance = labels.map(label => ({ label, passed: true, errors: [], warnings: [] }))
  expect(await shop.finish()).toMatchObject({ success: true, data: { compliance } })
  expect(await request('zatca:test-connection', { deviceId })).toEqual({ success: true })
  // The samples leave the device's counter at 0 and its last hash null, so the first real invoice
  // starts the chain. The status shows 80 characters of the token and then three dots.
  expect(await request('zatca:status')).toMatchObject({
    device: { currentIcv: 0, lastPih: null },
    certificate: { type: 'production', binarySecurityToken: expect.stringMatching(/^.{80}\.\.\.$/) },
  })

  // The journal must not hold the code itself: a code ending in 4 is written as five dots, the 4
  // and its length.
  const opening = {
    environment: 'production',
    actor: { name: 'owner' },
    otpMasked: `•••••${otp.at(-1)} (6 خانات)`,
    vatNumber: '310122393500003',
    invoiceTypes: invoiceType,
  }
  const certificate = { parsed: true, keyCheck: { match: true } }
  // An array given to toMatchObject must have the same length, so this is the whole journal in
  // order. The sample rows stand between the start and the end of the second step.
  expect(await journalOf(shop)).toMatchObject([
    { action: 'device.create.ok', deviceId },
    { action: 'ccsid.start', deviceId, detail: opening },
    { action: 'ccsid.ok', detail: { ...opening, requestId: started.data?.requestId, certificate } },
    { action: 'pcsid.start' },
    ...labels.map(document => ({ action: 'compliance.ok', detail: { environment: 'production', document } })),
    { action: 'pcsid.ok', detail: { ms: expect.any(Number), certificate, compliance } },
  ])
})

test('the sandbox gives both certificates in one step, with warnings about its sample', async () => {
  await using gateway = await startTestGateway()
  const shop = await shopWithDevice(gateway, { environment: 'sandbox' })
  expect((await shop.request('zatca:onboard', { deviceId: shop.deviceId, otp: '608417' })).success).toBe(true)
  // The exact list shows that no sample document was sent between the two certificates.
  expect(gateway.requests.map(({ call }) => call)).toEqual(['POST /compliance', 'POST /production/csids'])
  expect((await journalOf(shop)).at(-1)).toMatchObject({
    action: 'onboard.ok',
    detail: { certificateWarnings: expect.arrayContaining([expect.stringContaining('شهادة نموذجية')]) },
  })
})

test('a refused step names every reason, leaves one row and calls nobody', async () => {
  await using gateway = await startTestGateway()
  const shop = await shopWithDevice(gateway)
  const { deviceId, request } = shop
  expect(await request('zatca:start-onboarding', { deviceId: 'nobody', otp: '1' })).toEqual({
    success: false,
    error: 'الجهاز غير موجود.',
  })
  expect(await shop.finish()).toMatchObject({ error: expect.stringMatching(/^الخطوة 1 لم تكتمل/) })
  // Without settings, and with a code one digit short, the renewal below meets three obstacles at
  // once. The reply has to join them all with spaces instead of stopping at the first.
  shop.db.execute('DELETE FROM "ZatcaConfiguration"')
  const reasons = [
    'رمز OTP يجب أن يكون 6 أرقام بالضبط كما يظهر في بوابة «فاتورة».',
    'إعدادات الربط غير موجودة — أنشئ الجهاز أولًا.',
    'لا توجد شهادة إنتاج لتجديدها — أكمل الربط أولًا.',
  ]
  expect(await request('zatca:renew', { deviceId, otp: '12345' })).toEqual({
    success: false,
    error: reasons.join(' '),
  })
  // The first row, from creating the device, is cut off. An unknown device has no environment to
  // record, hence the null.
  expect((await journalOf(shop)).slice(1)).toMatchObject([
    { action: 'ccsid.refused', deviceId: 'nobody', detail: { environment: null } },
    { action: 'pcsid.refused' },
    { action: 'renew.refused', detail: { otpMasked: '••••5 (5 خانات)', reasons } },
  ])
  expect(gateway.requests).toEqual([])
})

test('a second step is refused while one runs, and a step that throws frees the way', async () => {
  await using gateway = await startTestGateway()
  const shop = await shopWithDevice(gateway)
  // The insert fails after the gateway has answered, so the step breaks off by throwing and not by
  // a refusal.
  shop.db.execute(
    `CREATE TRIGGER "full" BEFORE INSERT ON "ZatcaCertificate" BEGIN SELECT raise(ABORT, 'disk full'); END`,
  )
  // The first call is still waiting when the second arrives. The first rejects with the database
  // error, while the second resolves to an ordinary refusal that names the running step.
  expect(await Promise.allSettled([shop.start(), shop.start()])).toMatchObject([
    { status: 'rejected' },
    { value: { success: false, error: expect.stringContaining('قيد التنفيذ (ccsid)') } },
  ])
  expect(gateway.requests).toHaveLength(1)
  // The refusal is journaled before the failure because it is written while the first step is
  // still under way.
  expect((await journalOf(shop)).slice(1)).toMatchObject([
    { action: 'ccsid.start' },
    { action: 'ccsid.refused' },
    { action: 'ccsid.fail', detail: { ms: expect.any(Number), error: expect.stringContaining('disk full') } },
  ])
  shop.db.execute('DROP TRIGGER "full"')
  // This succeeds only if the step that threw has given up its place in the gate.
  expect((await shop.start()).success).toBe(true)
})

test('a journal that cannot be written costs no certificate', async () => {
  await using gateway = await startTestGateway()
  const shop = await shopWithDevice(gateway)
  shop.db.execute(
    `CREATE TRIGGER "full" BEFORE INSERT ON "ZatcaAuditLog" BEGIN SELECT raise(ABORT, 'disk full'); END`,
  )
  // The step goes on without its journal rows, and the lost write shows up in the diagnostics
  // instead.
  expect((await shop.start()).success).toBe(true)
  expect(getDiagnostics().map(({ message }) => message)).toContainEqual(
    expect.stringMatching(/^onboarding journal write failed: .*disk full/),
  )
})

test('all samples are checked though some fail, and the production certificate waits until all pass', async () => {
  await using gateway = await startTestGateway()
  const shop = await shopWithDevice(gateway)
  await shop.start()
  const on = '/compliance/invoices'
  const answer = (status: number, validationResults: object) =>
    gateway.misbehave({ kind: 'answer', status, body: { validationResults } }, { on })
  const errorMessages = [{ code: 'BR-1', message: 'wrong' }, 'also wrong']
  // The prepared answers are used in sending order, one for each sample. This one mixes a coded
  // message with a bare string, which must come out as "BR-1: wrong" and "also wrong".
  answer(400, { status: 'ERROR', errorMessages })
  // An ERROR status without messages still fails the sample, which leaves nothing after its label
  // in the joined error.
  answer(200, { status: 'ERROR' })
  // Listed errors outweigh a PASS status.
  answer(200, { status: 'PASS', errorMessages })
  // Warnings alone let the fourth sample pass, and a null error list counts as empty.
  answer(202, { status: 'WARNING', errorMessages: null, warningMessages: [{ code: 'BR-2', message: 'odd' }] })
  gateway.misbehave({ kind: 'rubbish', content: '<html>Sign in</html>' }, { on })

  const result = await shop.finish()
  expect(result).toMatchObject({
    success: false,
    error:
      'Compliance checks failed — standard invoice: BR-1: wrong; also wrong | standard credit note:  | ' +
      'standard debit note: BR-1: wrong; also wrong | ' +
      'simplified credit note: compliance check response missing validationResults',
  })
  expect(result.data?.compliance?.[3]).toMatchObject({ passed: true, warnings: ['BR-2: odd'] })
  // The three rows cut off are the device's creation and the start and end of the first step. The
  // sixth sample has no prepared answer and passes.
  expect((await journalOf(shop)).slice(3).map(({ action }) => action)).toEqual([
    'pcsid.start',
    ...['fail', 'fail', 'fail', 'ok', 'fail', 'ok'].map(outcome => `compliance.${outcome}`),
    'pcsid.fail',
  ])
  expect(gateway.requests.map(({ call }) => call)).not.toContain('POST /production/csids')
  // The second step can be repeated after a failure without a new code or a new first step.
  expect((await shop.finish()).success).toBe(true)
})

test('renewals and signings take their turns, and each renewal names the certificate that it replaced', async () => {
  await using gateway = await startTestGateway()
  const { deviceId, request } = await openOnboardedShop(gateway)
  const renew = () => request('zatca:renew', { deviceId, otp: gateway.newOtp('production') })
  const invoice = testInvoice({ previousInvoiceHash: undefined })
  // All three are issued together and must run in this order, so the invoice is signed between the
  // two renewals.
  const [first, submitted, second] = await Promise.all([
    renew(),
    request('zatca:submit', { deviceId, invoice }),
    renew(),
  ])
  expect([first.success, second.success]).toEqual([true, true])
  // The second renewal replaces what the first one fetched, which holds only if its earlier state
  // is read after its turn has come.
  expect(second.data?.previousCertificate).toEqual(first.data?.verification?.certificate)
  expect(second.data?.previousCertificate).not.toEqual(second.data?.verification?.certificate)
  expect(submitted).toMatchObject({ data: { accepted: true } })
  const [withOld, reported, withNew] = gateway.requests.slice(-3)
  expect(reported?.call).toContain('reporting')
  // The report and the second renewal both authenticate with the certificate from the first
  // renewal. The first renewal still used the one before it.
  expect(reported?.headers.authorization).toBe(withNew?.headers.authorization)
  expect(reported?.headers.authorization).not.toBe(withOld?.headers.authorization)
  expect(await request('zatca:status')).toMatchObject({
    device: { currentIcv: 1 },
    certificate: { expiresAt: second.data?.expiresAt },
  })
})
