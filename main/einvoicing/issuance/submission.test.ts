/*
 * Sales made in a test till go to a local test gateway, and the tests compare each answer with
 * what is then stored of the invoice and its attempts. The till opens with NO_HAND_OFF, so nothing
 * is sent until a test calls attemptSale, process or submitOnce. A fault given to misbehave spoils
 * one request, after which the gateway answers as usual, so it has to be set just before the send
 * that it is for. The last tests need no gateway: they check how long answers are shortened and
 * how the QR code is found in an invoice's XML.
 */
import { expect, test } from 'vitest'
import { validationResults } from '#main/testing/gateway/answers.ts'
import type { Fault } from '#main/testing/gateway/faults.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { chainAt } from '#main/testing/test-chain.ts'
import { extractQrFromInvoiceXml } from './cleared-qr.ts'
import { type StoredAnswer, submissionBody } from './stored-answer.ts'
import { submitOnce } from './submit-once.ts'
import { allRecords, attemptsOf, NO_HAND_OFF, openTill } from './test-till.ts'

const FINDING = { code: 'BR-1', message: 'Look again' }
/**
 * Without a body the fault is a bare status, which shows what the status alone decides.
 */
const answer = (status: number, body?: unknown): Fault => ({ kind: 'answer', status, body })
const withErrors = { validationResults: validationResults([FINDING], []) }

test('each answer settles the invoice or leaves it waiting, and says whether the gateway is out', async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway, NO_HAND_OFF)
  // The body can overrule a good status: 200 with errors or with NOT_REPORTED is a rejection. An
  // answer that can't be understood leaves the invoice submitted without counting as an outage.
  const cases: [Fault, status: string, httpStatus: string, isGatewayOut: boolean][] = [
    [{ kind: 'warn', warnings: [FINDING] }, 'accepted', '202', false],
    [answer(200, {}), 'accepted', '200', false],
    [answer(409), 'accepted', '409', false],
    [answer(400, withErrors), 'rejected', '400', false],
    [answer(200, withErrors), 'rejected', '200', false],
    [answer(200, { reportingStatus: 'NOT_REPORTED' }), 'rejected', '200', false],
    [answer(202, { clearanceStatus: 'NOT_CLEARED', clearedInvoice: 'eA==' }), 'rejected', '202', false],
    [{ kind: 'rubbish', content: '<html>Sign in to the hotel network</html>' }, 'submitted', '200', false],
    [answer(200, ['REPORTED']), 'submitted', '200', false],
    [answer(204), 'submitted', '204', false],
    [{ kind: 'redirect', to: 'http://127.0.0.1:1/' }, 'submitted', '307', false],
    [answer(413), 'submitted', '413', false],
    [{ kind: 'hang-up' }, 'submitted', '0', true],
    ...[401, 403, 406, 429, 500, 503].map((status): (typeof cases)[number] => [
      answer(status),
      'submitted',
      String(status),
      true,
    ]),
  ]
  for (const [fault, status, responseStatus, isGatewayOut] of cases) {
    gateway.misbehave(fault)
    const attempt = await till.einvoicing.issuance.attemptSale((await till.sellTea()).id)
    const record = allRecords(till.db).at(-1)
    // An invoice that still waits is stored as submitted, but its attempt row says failed.
    const outcome = status === 'submitted' ? 'failed' : status
    // The record holds no cleared XML in any case, not even after the NOT_CLEARED answer that
    // carries one, because only an accepted invoice takes it.
    expect({ attempt, record, rows: attemptsOf(till.db, record?.id) }, JSON.stringify(fault)).toMatchObject({
      attempt: { outcome: { status, accepted: status === 'accepted' }, isGatewayOut },
      record: { status, clearedXmlBase64: null },
      rows: [{ attemptNumber: 1, responseStatus, outcome }],
    })
  }

  // Each case made one sale with one attempt, so a body has the same index here as its case has
  // above.
  const bodies = allRecords(till.db).map(({ id }) => attemptsOf(till.db, id)[0]?.responseBody ?? '')
  // The text is compared and not the parsed object, so a change in the order of the keys fails
  // here.
  expect(bodies[0]).toBe(
    '{"type":"reporting","accepted":true,"httpStatus":202,"zatcaStatus":"REPORTED","validationStatus":"WARNING",' +
      '"error":null,"errors":[],"warnings":[{"type":"WARNING","category":"TEST_GATEWAY","status":"WARNING",' +
      '"code":"BR-1","message":"Look again"}],"info":[]}',
  )
  // Indexes 3 and 4 are the two cases with errors in the body, one answered with 400 and one with
  // 200.
  for (const rejection of bodies.slice(3, 5))
    expect(JSON.parse(rejection)).toMatchObject({ accepted: false, errors: [FINDING] })
})

test('an invoice whose answer was lost is sent again as it was signed', async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway, NO_HAND_OFF)
  // The gateway takes the invoice but the till hears nothing, so attempt 1 is stored with status
  // 0.
  gateway.misbehave({ kind: 'lose-answer' })
  await till.process(await till.sellTea())
  const id = allRecords(till.db)[0]?.id ?? ''
  expect(await till.request('zatca:resend', { id })).toMatchObject({
    status: 'accepted',
    invoiceId: id,
    icv: 1,
  })
  // The gateway already has the invoice when it comes again and answers 409, which counts as
  // accepted.
  expect(attemptsOf(till.db, id)).toMatchObject([
    { attemptNumber: 1, responseStatus: '0', outcome: 'failed' },
    { attemptNumber: 2, responseStatus: '409', outcome: 'accepted' },
  ])
  // The counter stands in the gateway's chain once: sending again used no new one.
  expect(chainAt(gateway)).toEqual([1])
})

test('late answers change no settled status, but one that brings the cleared invoice is kept', async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway, NO_HAND_OFF)
  gateway.misbehave(answer(503))
  await till.process(await till.sellTea('standard'))
  const [waiting] = allRecords(till.db)
  if (!waiting) throw new Error('The sale has no e-invoice')

  // all these attempts began while it was waiting
  for (const fault of [
    answer(409),
    answer(503),
    answer(400),
    undefined,
    answer(200, { clearedInvoice: 'eA==' }),
  ]) {
    // The undefined entry sets no fault, so that attempt gets the normal answer with the cleared
    // invoice.
    if (fault) gateway.misbehave(fault)
    // The same old record is passed each time, still marked as submitted. The result is right only
    // because the status is read again from the database when the answer is stored.
    const { outcome } = await submitOnce(till.db, till.einvoicing.manager, waiting)
    expect(outcome).toMatchObject({ status: 'accepted', accepted: true })
  }
  const [settled] = allRecords(till.db)
  expect(settled?.status).toBe('accepted')
  // The QR code from signing gives way to the one inside the cleared invoice.
  expect(settled?.qrBase64).not.toBe(waiting.qrBase64)
  // The last answer brought a second cleared invoice, which decodes to a bare x. Finding the QR
  // code in the stored XML proves that the first one was kept.
  expect(atob(settled?.clearedXmlBase64 ?? '')).toContain(settled?.qrBase64)
  // One attempt came from process and five from the loop. Those that changed nothing on the
  // invoice are stored too.
  expect(attemptsOf(till.db, waiting.id).map(row => row.attemptNumber)).toEqual([1, 2, 3, 4, 5, 6])
})

// Forty messages of 1000 characters pass the limit of 30,000, while twenty of 400 fit. Shortening
// messages doesn't help against an error of 40,000 characters, so there the lists become null and
// the error keeps 2000.
test.each<[string, Partial<StoredAnswer>, object]>([
  [
    'many long messages',
    { warnings: Array(40).fill({ code: 'BR-1', message: 'x'.repeat(1000) }) },
    { warnings: Array(20).fill({ code: 'BR-1', message: 'x'.repeat(400) }), error: 'Refused' },
  ],
  ['an endless error', { error: 'x'.repeat(40_000) }, { warnings: null, error: 'x'.repeat(2000) }],
])('an answer with %s is stored shortened', (_, long, expected) => {
  const statuses = { accepted: false, httpStatus: 400, zatcaStatus: null, validationStatus: null }
  const body = submissionBody({
    ...statuses,
    error: 'Refused',
    errors: null,
    warnings: [],
    info: null,
    ...long,
  })
  expect(body.length).toBeLessThanOrEqual(30_000)
  expect(JSON.parse(body)).toMatchObject({ ...expected, truncated: true })
})

const embedded = (text: string) =>
  `<cbc:EmbeddedDocumentBinaryObject mimeCode="text/plain">${text}</cbc:EmbeddedDocumentBinaryObject>`

// The first case has a text before the reference, spaces around QR and a blank text after it, and
// all are passed over. In the others the only text comes too early, or the reference is merely
// similar.
test.each([
  [
    `<cbc:ID>PIH</cbc:ID>${embedded('hash')}<cbc:ID> QR\n</cbc:ID>${embedded(' ')}${embedded('\n code ')}`,
    'code',
  ],
  [`${embedded('hash')}<cbc:ID>QR</cbc:ID>`, null],
  [`<cbc:ID>QR-1</cbc:ID>${embedded('hash')}`, null],
])('the QR code is the first embedded text after its reference: %#', (xml, qr) => {
  expect(extractQrFromInvoiceXml(btoa(xml))).toBe(qr)
})
