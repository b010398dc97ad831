import { expect, test } from 'vitest'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { getDiagnostics } from '#main/runtime/index.ts'
import { testPhoneServer } from './test-phone-server.ts'

const BASE = '/api/pos/sync'
const unauthorized = [401, { error: 'UNAUTHORIZED' }]
const notFound = [404, { error: 'NOT_FOUND' }]

const READS = [
  ['/branches', 'branches', []],
  ['/overview', 'overview', ['default']],
  ['/overview?branchId=b', 'overview', ['b']],
  ['/sales', 'sales', ['default', 'today']],
  ['/sales?range=week', 'sales', ['default', 'week']],
  ['/sales/s%2F1', 'sale', ['s/1']],
  ['/products', 'products', ['all', '']],
  ['/products?filter=low&q=+%D8%B4%D8%A7%D9%8A+', 'products', ['low', 'شاي']],
  ['/products/p', 'product', ['p']],
  ['/alerts', 'alerts', []],
  ['/customers', 'customers', []],
  ['/customers/c', 'customer', ['c']],
  ['/report?range=month', 'report', ['default', 'month']],
  ['/zatca', 'zatca', []],
] as const

test('every route needs the token, and is only read', async () => {
  await using shop = testPhoneServer()
  const { token } = await shop.request('pos-sync:generate-code')
  const paired = shop.phone(token)
  for (const [path, view, asked] of READS) {
    expect(await paired.send('GET', BASE + path)).toEqual([200, { shop: 'live', view, asked }])
    for (const method of ['POST', 'PUT', 'PATCH', 'DELETE'])
      expect(await paired.send(method, BASE + path)).toEqual(notFound)
    for (const stranger of [shop.phone(), shop.phone(`${token.slice(1)}0`), shop.phone('0')])
      for (const method of ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'])
        expect(await stranger.send(method, BASE + path)).toEqual(unauthorized)
  }
  for (const path of ['', '/', '/sale', '/alerts/a', '/sales/none', '/constructor', 'constructor']) {
    expect(await shop.phone().send('GET', BASE + path)).toEqual(unauthorized)
    const missing = path === '/sales/none' ? [404, null] : notFound
    expect(await paired.send('GET', BASE + path)).toEqual(missing)
  }
  for (const path of ['/', '/api', '//', '/api/pos/health'])
    expect(await shop.phone().send('GET', path)).toEqual(notFound)
})

test('the open routes, and the headers that a phone application in a browser needs', async () => {
  await using shop = testPhoneServer()
  const { token } = await shop.request('pos-sync:generate-code')
  const phone = shop.phone()
  const health = { ok: true, version: '1', name: 'ORBIPOS', demoMode: false, isDemo: false }
  expect(await phone.send('GET', `${BASE}/health`)).toEqual([200, health])
  expect(await phone.send('POST', `${BASE}/health`)).toEqual(unauthorized)
  expect(await shop.phone(token).send('POST', `${BASE}/health`)).toEqual(notFound)
  const { retail, cafe } = await shop.request('pos-sync:get-pos-codes')
  for (const [code, answer] of [
    [` ${retail} `, [200, { ok: true, track: 'retail' }]],
    [cafe, [200, { ok: true, track: 'cafe' }]],
    ['x', [401, { error: 'INVALID_POS_CODE' }]],
    [' ', [400, { error: 'VALIDATION', message: 'code required' }]],
  ])
    expect(await phone.send('POST', `${BASE}/pos/verify`, { code })).toEqual(answer)

  const origin = `http://127.0.0.1:${shop.server.port}`
  const crossOrigin = {
    'access-control-allow-origin': '*',
    'access-control-allow-headers': 'content-type, X-POS-Sync-Token, Authorization',
    'access-control-allow-methods': 'GET, POST, OPTIONS',
  }
  const preflight = await fetch(`${origin}/any`, { method: 'OPTIONS' })
  expect([preflight.status, await preflight.text()]).toEqual([204, ''])
  expect(Object.fromEntries(preflight.headers)).toMatchObject(crossOrigin)
  const headersFor = async (authorization: string) => {
    const answer = await fetch(`${origin}${BASE}/alerts`, { headers: { authorization } })
    await answer.text()
    return [answer.status, Object.fromEntries(answer.headers)]
  }
  const json = { 'content-type': 'application/json; charset=utf-8', 'cache-control': 'no-store' }
  expect(await headersFor(`Bearer  ${token} `)).toMatchObject([200, { ...crossOrigin, ...json }])
  expect(await headersFor(`bearer ${token}`)).toMatchObject([401, { ...crossOrigin, ...json }])
})

test('a view that fails is logged, and the next one is answered', async () => {
  await using shop = testPhoneServer()
  const { token } = await shop.request('pos-sync:generate-code')
  const phone = shop.phone(token)
  for (const id of ['broken', '%E0']) {
    expect(await phone.send('GET', `${BASE}/sales/${id}`)).toEqual([500, { error: 'INTERNAL' }])
    expect(getDiagnostics()[0]).toMatchObject({ level: 'error', scope: 'pos-sync' })
    expect(getDiagnostics()[0]).not.toHaveProperty('actorId') // of whoever paired the phone
  }
  expect(getDiagnostics().map(({ message }) => message)).toContain(
    'handler /sales/broken failed: Error: The disk failed',
  )
  const { ar } = failureMessages.databaseDamaged
  expect(await phone.send('GET', `${BASE}/sales/damaged`)).toEqual([
    500,
    { error: 'INTERNAL', message: expect.stringContaining(ar) },
  ])
  expect(await phone.send('GET', `${BASE}/zatca`)).toMatchObject([200, { view: 'zatca' }])
})

test('while the demo is on, phones read the demo shop', async () => {
  await using shop = testPhoneServer()
  const { token } = await shop.request('pos-sync:generate-code')
  expect(await shop.request('pos-sync:set-demo', 1)).toEqual({ demoMode: true })
  expect(await shop.phone(token).send('GET', `${BASE}/report`)).toEqual([
    200,
    { shop: 'demo', view: 'report', asked: ['branch-main', 'today'] },
  ])
  expect(await shop.phone().send('GET', `${BASE}/report`)).toEqual(unauthorized)
  expect(await shop.phone().send('GET', `${BASE}/health`)).toMatchObject([
    200,
    { demoMode: true, isDemo: true },
  ])
  expect(await shop.request('pos-sync:set-demo', '')).toEqual({ demoMode: false })
  expect(await shop.phone(token).send('GET', `${BASE}/report`)).toMatchObject([200, { shop: 'live' }])
})
