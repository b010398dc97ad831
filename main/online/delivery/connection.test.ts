/*
 * Checks the connection to the ordering platform: who may receive credentials, when the server is
 * asked again, how failures are waited out, and what wakes or ends the polling. A poll gives
 * undefined while no durable delivery is offered, otherwise `ok` with a code when it failed. Where
 * waiting matters a test clock is moved by hand between polls, so the sequence of polls and
 * advances is what is being tested.
 */
import { expect, test, vi } from 'vitest'
import { z } from 'zod'
import { countRows } from '#main/runtime/index.ts'
import { allRows } from '#main/testing/all-rows.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { PlatformClock } from '../order/platform-clock.ts'
import { onlineOrderInbox, onlineOrderSyncStates } from '../tables.ts'
import { DeliveryServer } from './delivery-server.ts'
import { openTestDelivery } from './test-delivery.ts'

// A host matches when it is the trusted domain or ends in a dot and that domain; the same letters
// without the dot, or with more labels behind them, don't count. Another port or plain http is
// refused too, though localhost passes with both.
test.each([
  ['https://shop.example.com', 'example.com', true],
  ['https://example.com', 'example.com', true],
  ['http://localhost:8080', '', true],
  ['https://example.com', '', false],
  ['https://badexample.com', 'example.com', false],
  ['https://example.com.bad.net', 'example.com', false],
  ['https://example.com:8443', 'example.com', false],
  ['http://example.com', 'example.com', false],
])('%s with the trusted domain "%s" gets our secrets: %s', async (url, domain, isTrusted) => {
  // Nothing leaves the machine. The 401 becomes `DELIVERY_AUTH_REQUIRED`, an error that shows the
  // request was sent.
  const sent = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('', { status: 401 }))
  const server = new DeliveryServer(url, domain, new PlatformClock(), new AbortController().signal)
  const request = { path: '/session', headers: { 'x-device-key': 'secret' }, body: {}, otherwise: '' }
  const error = isTrusted ? 'DELIVERY_AUTH_REQUIRED' : 'UNTRUSTED_DELIVERY_SERVER'
  await expect(server.ask({ ...request, answer: z.unknown() })).rejects.toThrow(error)
  // The error alone wouldn't prove that the secrets stayed here; the count of requests does.
  expect(sent).toHaveBeenCalledTimes(isTrusted ? 1 : 0)
  sent.mockRestore()
})

test('a server without durable delivery is asked once a minute, also after it had failed', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform()
  using shop = await openTestDelivery(platform)
  platform.misbehave({ kind: 'hang-up' })
  expect(await shop.poll()).toMatchObject({ ok: false, message: 'DELIVERY_CONNECTION_FAILED' })
  // So soon after the failure nothing is asked, and the error remains visible.
  expect([await shop.poll(), shop.sync.status().lastError]).toEqual([undefined, 'DELIVERY_CONNECTION_FAILED'])
  await clock.advance(3000)
  for (let i = 0; i < 2; i++) expect(await shop.poll()).toBeUndefined()
  // Two requests in all: the one hung up on, and one after three seconds that found no durable
  // delivery. The other polls sent none. A server without it isn't an error, so `lastError` is
  // cleared.
  expect([shop.sync.active, shop.sync.status().lastError, platform.requests.length]).toEqual([false, null, 2])

  platform.durable = true
  // As long as `ASK_AGAIN_MS.withoutDelivery`; before that the new offer would go unnoticed.
  await clock.advance(60_000)
  expect(await shop.poll()).toMatchObject({ ok: true })
  expect(shop.sync.active).toBe(true)
})

test('a server that gives durable delivery up is noticed while the shop trades', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  await shop.poll()
  platform.durable = false
  // `DeliveryConnection` doesn't ask what is offered within 30 seconds of the last answer, so that
  // time has to pass before the loss can be confirmed.
  await clock.advance(30_000)
  expect(await shop.poll()).toMatchObject({ message: 'DELIVERY_HTTP_404' })
  await clock.advance(3000)
  // The first 404 was a failure. Once its pause of about two seconds is over, the server is asked
  // what it offers, and a 404 there simply means nothing.
  expect([await shop.poll(), shop.sync.active, shop.sync.status().lastError]).toEqual([
    undefined,
    false,
    null,
  ])
  await expect.poll(() => platform.listeners).toBe(0)
})

test('after failures it waits longer and longer, up to two minutes; an ended session is renewed', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  await shop.poll()
  await expect.poll(shop.announcements).toBe(1)
  platform.misbehave({ kind: 'answer', status: 500 }, { times: 8 })
  // The pause doubles from 2 to 64 seconds and then stays at 120, where doubling would give 128.
  for (const seconds of [2, 4, 8, 16, 32, 64, 120, 120]) {
    expect(await shop.poll()).toMatchObject({ message: 'DELIVERY_HTTP_500' })
    // After 79% of the pause it still holds, and after 79 + 42 = 121% it is over. For 2 seconds
    // that is 1580 and 2420 ms, which leaves room for a pause that varies by a fifth.
    await clock.advance(seconds * 790)
    expect(await shop.poll()).toMatchObject({ message: 'BACKOFF' })
    await clock.advance(seconds * 420)
  }
  // Eight failures with the same code are logged once.
  expect(shop.logged).toEqual(['DELIVERY_HTTP_500'])

  await shop.poll()
  platform.endSessions()
  expect(await shop.poll()).toMatchObject({ message: 'DELIVERY_AUTH_REQUIRED' })
  // With `true` the poll goes ahead despite the failure just before. The old session is over, so
  // `open` signs in again.
  expect(await shop.poll(true)).toMatchObject({ ok: true })
})

test('the platform wakes it up until it is stopped, also after the network was gone', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const end = new AbortController()
  const poll = () => shop.sync.poll({ signal: end.signal })
  await poll()
  await expect.poll(shop.announcements).toBe(1)
  platform.place()
  await expect.poll(shop.announcements).toBe(2)

  // what failed meanwhile is tried at once when the socket is back
  platform.misbehave({ kind: 'hang-up' })
  await poll()
  // The first poll met the hang-up; this one only waits.
  expect(await poll()).toMatchObject({ message: 'BACKOFF' })
  platform.dropSockets()
  await expect.poll(shop.announcements).toBe(3)
  // No clock was moved: the returning socket ended the pause. The order created is the one placed
  // before the failure.
  expect(await poll()).toMatchObject({ ok: true, created: 1 })

  platform.misbehave({ kind: 'silence' })
  const received = platform.requests.length
  const hanging = poll()
  // The request has to be under way, since aborting must break off a running one too.
  await expect.poll(() => platform.requests.length).toBeGreaterThan(received)
  end.abort()
  await expect(hanging).rejects.toThrow()
  await expect.poll(() => platform.listeners).toBe(0)
})

test('other credentials begin anew at once, and none of them is stored, shown or logged', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  platform.place({ payment_status: 'paid', payment_method: 'card' })
  await shop.poll()
  // The list is built from left to right, so it holds the token from before the replacement and
  // the new one.
  const tokens = [platform.posToken, platform.replacePosToken(), platform.device.apiKey, 'session-']
  platform.endSessions()
  for (let i = 0; i < 2; i++) expect(await shop.poll()).toMatchObject({ ok: false })
  await shop.store.saveSettings({ token: platform.posToken })
  // The pause after the failed polls doesn't apply to the new credentials.
  expect(await shop.poll()).toMatchObject({ ok: true })
  const kept = JSON.stringify([allRows(shop.db), shop.sync.status(), shop.sync.diagnostics(), shop.logged])
  expect(tokens.filter(token => kept.includes(token))).toEqual([])
})

test('a test of the connection signs in and takes nothing', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  platform.place()
  expect(await shop.sync.testConnection()).toEqual({ ok: true, message: 'OK' })
  platform.replacePosToken()
  expect(await shop.sync.testConnection()).toEqual({ ok: false, message: 'DELIVERY_AUTH_REQUIRED' })
  // Neither an order nor a sync state was written, so the first real poll still starts from
  // nothing.
  expect([onlineOrderInbox, onlineOrderSyncStates].map(table => countRows(shop.db, table))).toEqual([0, 0])
  expect([platform.listeners, shop.sync.active]).toEqual([0, false])
})

test('a device that isn’t registered receives nothing', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform, { isRegistered: false })
  // `#signIn` throws this when there is no device key, before it asks for a session.
  expect(await shop.poll()).toMatchObject({ ok: false, message: 'REGISTERED_DEVICE_REQUIRED' })
})
