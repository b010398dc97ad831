/*
 * Pins how environment variables become the central server's address and time-out, which addresses
 * count as insecure, and how a machine is named. Each case passes its own environment object, so
 * the variables of the process running the tests don't matter.
 */
import { expect, test } from 'vitest'
import { assertSecureBaseUrl, isInsecureBaseUrl, resolveBackendConfig } from './backend-config.ts'
import { checkinDeviceUid, defaultMachineIdProvider } from './machine-id.ts'

// The first row falls back on `CENTRAL_SERVER_URL`, so its expected address depends on that
// constant. The third loses just one of its two "/api/v1" endings, and "1500ms" gives 1500 because
// parsing stops at the first non-digit.
test.each([
  [undefined, '', undefined, 8000],
  ['  https://a.example:81//API/v1///', 'https://a.example:81', '1500ms', 1500],
  ['https://a.example/api/v1/api/v1', 'https://a.example/api/v1', 'soon', 8000],
  ['/api/v1', '', '0', 8000],
  ['https://a.example', 'https://a.example', '-5', 8000],
])('address %j is %j, time-out %j is %i', (address, baseUrl, timeout, timeoutMs) =>
  expect(resolveBackendConfig({ ORBIPOS_API_URL: address, ORBIPOS_API_TIMEOUT_MS: timeout })).toEqual({
    baseUrl,
    timeoutMs,
  }),
)

test.each([
  ['https://anywhere.com', false],
  ['http://LOCALHOST:8080', false],
  ['http://[::1]', false],
  ['http://till.test', false],
  ['http://127.0.0.1/x', false],
  ['http://10.1.2.3', false],
  ['http://192.168.0.1', false],
  ['http://172.16.0.1', false],
  ['http://172.31.0.1', false],
  ['http://172.15.0.1', true],
  ['http://172.32.0.1', true],
  ['http://10.evil.com', true],
  ['http://127.0.0.1.evil.com', true],
  ['http://localhost@evil.com', true],
  ['http://anywhere.com', true],
  ['ftp://localhost', true],
  ['anywhere.com', true],
])('%s is insecure: %j', (address, insecure) => expect(isInsecureBaseUrl(address)).toBe(insecure))

test('an insecure address is refused unless it is allowed with exactly "1"', () => {
  const config = { baseUrl: 'http://anywhere.com', timeoutMs: 1 }
  expect(() => assertSecureBaseUrl(config, { ORBIPOS_ALLOW_HTTP: 'true' })).toThrow('INSECURE_BASE_URL')
  assertSecureBaseUrl(config, { ORBIPOS_ALLOW_HTTP: '1' })
  // An empty address passes even without the permission, because there is no server to reach.
  assertSecureBaseUrl({ ...config, baseUrl: '' }, {})
})

test('the machine is known by its name, a hosted workspace by its tenant', () => {
  expect(defaultMachineIdProvider({ COMPUTERNAME: '', HOSTNAME: 'till-1' })).toBe('till-1')
  expect(defaultMachineIdProvider({ COMPUTERNAME: '' })).toBe('default')
  expect(defaultMachineIdProvider({ KOLVEN_CLOUD: '1', KOLVEN_TENANT_ID: 'shop-7' })).toBe(
    'kolven-cloud-shop-7',
  )
  // A hosted workspace must fail on a missing or malformed tenant instead of falling back on
  // "default", as a machine without a name does.
  for (const KOLVEN_TENANT_ID of [undefined, 'ab', '-abc', 'Shop'])
    expect(() => defaultMachineIdProvider({ KOLVEN_CLOUD: '1', KOLVEN_TENANT_ID })).toThrow(
      'KOLVEN_TENANT_ID',
    )
  // the ordering site has stored this form
  expect(checkinDeviceUid('default')).toBe('M-2afcde4cb2be7045e53788da8d8c7882')
})
