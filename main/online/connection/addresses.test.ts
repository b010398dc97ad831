import { expect, test } from 'vitest'
import { normalizeServerUrl, safeAddress } from './addresses.ts'

const PLAIN = { ORBIPOS_ALLOW_HTTP: '1' }

test.each([
  [' https://orders.example:443/api?x=1#y ', 'https://orders.example', 'https://orders.example/api?x=1#y'],
  ['https://orders.example:8443/', 'https://orders.example:8443', 'https://orders.example:8443'],
  ['http://127.0.0.1:3000/menu/', 'http://127.0.0.1:3000', 'http://127.0.0.1:3000/menu'],
  ['http://orders.example', undefined, undefined, 'http://orders.example'],
  ['http://localhost.example', undefined, undefined, 'http://localhost.example'],
  ['https://user:secret@orders.example', undefined, undefined],
  ['javascript:alert(1)', undefined, undefined],
  ['orders.example', undefined, undefined],
])('%s is stored as %s and opened as %s', (text, server, address, plain = address) => {
  expect(normalizeServerUrl(text)).toBe(server)
  expect([safeAddress(text, {}), safeAddress(text, PLAIN)]).toEqual([address, plain])
})
