/*
 * Checks where diagnostics are sent and under which scope, for a registered desktop device and a
 * hosted workspace, and when there is no destination. The cases vary one shared desktop
 * configuration.
 */
import { expect, test } from 'vitest'
import { type DeliveryOptions, deliveryScopeOf, destinationOf } from './delivery.ts'

const device = { companyId: 'c', deviceId: 'd', apiKey: 'k' }
const desktop: DeliveryOptions = {
  production: true,
  backend: { baseUrl: 'https://server.example', timeoutMs: 8000 },
  readDeviceKey: () => device,
  environment: {},
}
const cloud = (url: string): DeliveryOptions => ({
  ...desktop,
  environment: {
    KOLVEN_CLOUD: '1',
    KOLVEN_TENANT_ID: 'shop',
    KOLVEN_WORKSPACE_TOKEN: 't',
    KOLVEN_DIAGNOSTICS_URL: url,
  },
})

test('a registered device sends to the central server, a hosted workspace to its host', () => {
  expect(destinationOf(desktop)).toEqual({
    url: 'https://server.example/api/v1/diagnostics/ingest.php',
    headers: { 'X-Device-Key': 'k' },
    scope: 'desktop:c:d',
  })
  // Both functions must yield the same scope, because the queue hands out records by the scope
  // they were stored with.
  expect(deliveryScopeOf(desktop)()).toBe('desktop:c:d')
  const hosted = cloud('http://127.0.0.1:81/internal/diagnostics/shop')
  expect(destinationOf(hosted)).toEqual({
    url: 'http://127.0.0.1:81/internal/diagnostics/shop',
    headers: { Authorization: 'Bearer t' },
    scope: 'cloud:shop',
  })
  expect(deliveryScopeOf(hosted)()).toBe('cloud:shop')
})

test.each([
  ['a development build', { ...desktop, production: false }],
  ['no registration', { ...desktop, readDeviceKey: () => undefined }],
  ['no server', { ...desktop, backend: { baseUrl: '', timeoutMs: 1 } }],
  ['no address of the host', cloud('')],
  ['another host', cloud('http://127.0.0.1.example/internal/diagnostics/')],
  ['another path', cloud('http://127.0.0.1/internal/diagnostics/../x')],
])('%s: no upload destination', (_name, options) => expect(destinationOf(options)).toBeUndefined())

test('the device key never goes out unencrypted', () => {
  // Everything else in the options is valid, so the call gets as far as the address check, which
  // throws instead of returning undefined.
  const backend = { baseUrl: 'http://server.com', timeoutMs: 1 }
  expect(() => destinationOf({ ...desktop, backend })).toThrow('INSECURE_BASE_URL')
})
