import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Fault } from '#main/testing/gateway/faults.ts'
import { startTestGateway, type TestGateway } from '#main/testing/gateway/test-gateway.ts'
import { unwrap } from '../result.ts'
import { errorOf } from '../test-tools.ts'
import { type APIClientConfig, ZATCAAPIClient } from './api-client.ts'
import * as calls from './calls.ts'
import { parseCsidResponse } from './csid-response.ts'
import { environmentAddress } from './gateway-address.ts'

let gateway: TestGateway
beforeEach(async () => {
  gateway = await startTestGateway()
})
afterEach(async () => {
  vi.unstubAllEnvs()
  await gateway[Symbol.asyncDispose]()
})

const INVOICE = { invoiceHash: 'hash', uuid: 'uuid', invoice: 'xml' }
const ISSUED = { requestID: 7, binarySecurityToken: 'token', secret: 'secret', tokenType: 'X509v3' }
const authorization = `Basic ${Buffer.from('token:سر').toString('base64')}`

const client = (config?: Partial<APIClientConfig>) =>
  new ZATCAAPIClient({
    env: 'production',
    baseUrl: gateway.baseUrl,
    certificate: 'token',
    secret: 'سر',
    ...config,
  })

function reportInto(fault: Fault, config?: Partial<APIClientConfig>) {
  gateway.misbehave(fault)
  return calls.reportInvoice(client(config), INVOICE)
}

test.each<[string, (client: ZATCAAPIClient) => unknown, object, object]>([
  [
    'POST /compliance',
    to => calls.issueComplianceCSID(to, 'csr', '123456'),
    { otp: '123456' },
    { csr: 'csr' },
  ],
  [
    'POST /production/csids',
    to => calls.issueProductionCSID(to, 7),
    { authorization },
    { compliance_request_id: '7' },
  ],
  [
    'PATCH /production/csids',
    to => calls.renewProductionCSID(to, 'csr', '1'),
    { authorization, otp: '1' },
    { csr: 'csr' },
  ],
  ['POST /compliance/invoices', to => calls.checkInvoiceCompliance(to, INVOICE), { authorization }, INVOICE],
  [
    'POST /invoices/clearance/single',
    to => calls.clearInvoice(to, INVOICE),
    { authorization, 'clearance-status': '1' },
    INVOICE,
  ],
  ['POST /invoices/reporting/single', to => calls.reportInvoice(to, INVOICE), { authorization }, INVOICE],
])('what %s sends', async (call, send, headers, body) => {
  await send(client())
  expect(gateway.requests).toMatchObject([{ env: 'production', call, body: JSON.stringify(body) }])
  const sent = Object.entries(gateway.requests[0]?.headers ?? {})
  expect(
    sent.filter(([name]) =>
      /^(accept(-version|-language)?|content-type|authorization|otp|clearance-status)$/.test(name),
    ),
  ).toEqual(
    Object.entries({
      'accept-version': 'V2',
      'accept-language': 'en',
      'content-type': 'application/json',
      accept: 'application/json',
      ...headers,
    }),
  )
})

test('nothing is sent without a secret, and a bad password is not repeated in the message', async () => {
  expect(errorOf(await calls.reportInvoice(client({ secret: '' }), INVOICE))).toMatchObject({
    code: 'CONFIGURATION_ERROR',
    message:
      'Certificate and secret are required for authenticated requests. Complete onboarding first or call updateCredentials().',
  })
  expect(errorOf(await calls.issueComplianceCSID(client(), 'csr', '123456\r\nX: 1')).message).not.toContain(
    '123456',
  )
  expect(gateway.requests).toEqual([])
})

test('any 2xx answer succeeds with its status, as JSON or as text', async () => {
  expect(await reportInto({ kind: 'answer', status: 202, body: { a: 1 } })).toEqual({
    success: true,
    data: { a: 1 },
    status: 202,
  })
  expect(await reportInto({ kind: 'rubbish', content: '<html>' })).toEqual({
    success: true,
    data: '<html>',
    status: 200,
  })
})

const TWO = [
  { code: 'BR-1', message: 'one' },
  { code: null, message: 'two' },
]
test.each([
  [400, { validationResults: { errorMessages: TWO }, errors: [{ message: 'other' }] }, 'BR-1: one; two', TWO],
  [400, { errors: TWO }, 'BR-1: one; two', TWO],
  [400, { errors: ['only a text'] }, 'only a text', [{ message: 'only a text' }]],
  [400, { errors: 'no list' }, 'ZATCA API request failed with status 400', []],
  [500, undefined, 'ZATCA API request failed with status 500', []],
  [401, { errors: TWO }, 'Authentication failed — invalid binarySecurityToken or secret', undefined],
  [406, { errors: TWO }, 'Not acceptable — check the Accept-Version header (must be V2)', undefined],
])('a refusal with %i and %j', async (status, body, message, zatcaErrors) => {
  expect(errorOf(await reportInto({ kind: 'answer', status, body }))).toMatchObject({
    code: 'API_ERROR',
    message,
    statusCode: status,
    response: body ?? '',
    zatcaErrors,
  })
})

test.each([301, 303, 307, 308])('a redirect with %i is a refusal, and is not followed', async status => {
  const error = errorOf(await reportInto({ kind: 'redirect', status, to: `${gateway.baseUrl}/elsewhere` }))
  expect(error).toMatchObject({ statusCode: status })
  expect(gateway.requests).toHaveLength(1)
})

test.each<[Fault, number, RegExp]>([
  [{ kind: 'silence' }, 100, /^Request timed out after 100ms$/],
  [{ kind: 'slow', ms: 20_000 }, 100, /^Request timed out after 100ms$/],
  [{ kind: 'stall' }, 200, /^Request timed out after 200ms$/],
  [{ kind: 'hang-up' }, 20_000, /^Network error: (?!fetch failed)/],
  [{ kind: 'flood' }, 20_000, /^Network error: the answer is longer than/],
])('%j is no answer', async (fault, timeoutMs, message) => {
  expect(errorOf(await reportInto(fault, { timeoutMs }))).toMatchObject({
    statusCode: 0,
    response: undefined,
    message: expect.stringMatching(message),
  })
})

test('a gateway that is not there says why', async () => {
  const stranded = client()
  await gateway[Symbol.asyncDispose]()
  expect(errorOf(await calls.reportInvoice(stranded, INVOICE))).toMatchObject({
    statusCode: 0,
    message: expect.stringMatching(/^Network error: .*ECONNREFUSED/),
  })
})

test('the request id may be a text, and only a production certificate keeps its token type', async () => {
  gateway.misbehave({ kind: 'answer', status: 200, body: { ...ISSUED, requestID: '7' } }, { times: 2 })
  const pair = { requestId: 7, binarySecurityToken: 'token', secret: 'secret' }
  expect(unwrap(await calls.issueComplianceCSID(client(), 'csr', '1'))).toStrictEqual(pair)
  expect(unwrap(await calls.issueProductionCSID(client(), 7))).toStrictEqual({ ...pair, tokenType: 'X509v3' })
})

test.each<[unknown, string]>([
  ...[0, -1, 1.5, 'seven', undefined, true, '9007199254740993'].map((requestID): [unknown, string] => [
    { ...ISSUED, requestID },
    `Invalid requestID in renewal response: ${requestID}`,
  ]),
  ['<html>', 'Invalid requestID in renewal response: undefined'],
  [{ ...ISSUED, secret: '' }, 'renewal response missing binarySecurityToken or secret'],
  [{ ...ISSUED, binarySecurityToken: {} }, 'renewal response missing binarySecurityToken or secret'],
])('%j is no certificate', (body, message) => {
  expect(errorOf(parseCsidResponse(body, 'renewal'))).toMatchObject({
    message,
    statusCode: 200,
    response: body,
  })
})

test.each([
  ['https://gateway.example', 'https://gateway.example'],
  ['https://gateway.example:8443/through/', 'https://gateway.example:8443/through'],
  ['http://localhost:81', 'http://localhost:81'],
  ['http://127.8.0.1', 'http://127.8.0.1'],
  ['http://[::1]', 'http://[::1]'],
  ['http://gateway.example', undefined],
  ['http://192.168.1.2', undefined],
  ['http://127.0.0.1.example', undefined],
  ['http://localhost@gateway.example', undefined],
  ['https://user:password@gateway.example', undefined],
  ['https://gateway.example/?', undefined],
  ['ftp://localhost', undefined],
  ['gateway.example', undefined],
  ['', undefined],
])('the base address %j', (setting, base) => {
  expect(environmentAddress(setting, 'production')).toMatchObject(
    base ? { data: `${base}/e-invoicing/core` } : { error: { code: 'CONFIGURATION_ERROR' } },
  )
})

test('the address is the setting at the time of construction, and an unsafe one sends nothing', async () => {
  vi.stubEnv('KOLVEN_ZATCA_URL', gateway.baseUrl)
  const early = client({ baseUrl: undefined })
  // this address would reach the gateway too, but is not the loopback's
  vi.stubEnv('KOLVEN_ZATCA_URL', gateway.baseUrl.replace('127.0.0.1', '0.0.0.0'))
  expect(errorOf(await calls.reportInvoice(client({ baseUrl: undefined }), INVOICE)).code).toBe(
    'CONFIGURATION_ERROR',
  )
  expect(gateway.requests).toHaveLength(0)
  await calls.reportInvoice(early, INVOICE)
  expect(gateway.requests).toHaveLength(1)
})
