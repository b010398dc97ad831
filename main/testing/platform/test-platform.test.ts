/*
 * Drives the platform over real HTTP and sockets, as a shop's device would, and compares the
 * answers with the state that the platform object exposes. The first and third tests need durable
 * delivery and open a session through connect, whose token then authorises the later calls or the
 * socket. The second test polls pages of orders with the shop's own token and a stopped clock.
 * Each platform is disposed when its test ends.
 */
import { io } from 'socket.io-client'
import { expect, test } from 'vitest'
import { exchange } from '#main/runtime/index.ts'
import { testClock } from '../test-clock.ts'
import { startTestPlatform, type TestPlatform } from './test-platform.ts'

/** Asks as a device does that has opened a session. */
async function connect({ url, posToken }: TestPlatform, { apiKey }: { apiKey: string }) {
  // An empty object is truthy, so passing {} makes a POST, while leaving the body out makes a GET.
  const send = (path: string, body?: unknown, headers = {}) =>
    exchange(`${url}/api/pos/delivery${path}`, {
      method: body ? 'POST' : 'GET',
      headers,
      body,
      timeoutMs: 5000,
      longestAnswer: 1_000_000,
    })
  // Opening a session takes both secrets: the token of the shop's connection and the key of the
  // device. Later calls carry only the session token.
  const { json } = await send('/session', {}, { 'x-pos-token': posToken, 'x-device-key': apiKey })
  const { token } = Object(json)
  return {
    token,
    send: (path: string, body?: unknown) => send(path, body, { authorization: `Bearer ${token}` }),
  }
}

// Both devices belong to the same platform, so the second one's claim meets the first one's and is
// told who holds the order.
test('an order belongs to the first device that claims it, and its invoice counts once', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const [one, other] = [
    await connect(platform, platform.device),
    await connect(platform, platform.newDevice()),
  ]
  const orderId = platform.place()
  const claim = Object((await one.send(`/claims/${orderId}`, {})).json)
  expect(claim).toMatchObject({ owned: true, deviceId: platform.device.deviceId })
  expect((await other.send(`/claims/${orderId}`, {})).json).toEqual({
    owned: false,
    deviceId: claim.deviceId,
  })

  const invoice = {
    eventId: 'e1',
    orderId,
    kind: 'invoice.completed',
    claimToken: claim.claimToken,
    saleId: 's1',
    invoiceNumber: 'INV-1',
    totalCents: 1150,
    paidCents: 1150,
    paymentMethods: ['cash'],
  }
  // Events are pushed one at a time, so each result list has a single entry.
  const push = async (device: typeof one, event: object) =>
    Object((await device.send('/push', { events: [event] })).json).results
  expect(await push(one, { ...invoice, claimToken: 'x' })).toMatchObject([{ error: 'CLAIM_MISMATCH' }])
  expect(await push(other, invoice)).toMatchObject([{ applied: false, error: 'CLAIM_MISMATCH' }])
  // The same event is sent twice, as after a lost answer. Both times it is reported as applied,
  // yet the order ends up with one invoice.
  for (let i = 0; i < 2; i++) expect(await push(one, invoice)).toEqual([{ eventId: 'e1', applied: true }])
  expect(platform.order(orderId)).toMatchObject({ payment_status: 'paid', invoices: [{ saleId: 's1' }] })
})

test('a walk over pages meets every order, also one that changes behind it', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform()
  // With 20 to a page, 50 orders need at least three requests, so the walk is still under way when
  // the first order changes.
  const ids = Array.from({ length: 50 }, () => platform.place())
  const met = new Set<string>()
  let cursor: string | null = ''
  while (cursor !== null) {
    // The empty cursor of the first request adds no parameter. The loop ends when an answer has no
    // cursor header, which reads as null.
    const start = cursor && `&page_cursor=${encodeURIComponent(cursor)}`
    const query = `limit=20&updated_since=2027-03-01%2009%3A00%3A00&pagination=keyset-v1${start}`
    const answer = await exchange(`${platform.url}/api/pos/orders?${query}`, {
      headers: { 'x-pos-token': platform.posToken },
      timeoutMs: 5000,
      longestAnswer: 1_000_000,
    })
    // The status is part of the key, so an order met before and after its change counts twice,
    // while an exact repeat counts once.
    for (const { id, status } of Object(answer.json)) met.add(`${id} ${status}`)
    // Only the first page is followed by this change. The order was already met as received and
    // must turn up again, last, as ready; the set keeps the order of insertion, so the final
    // comparison proves that too.
    if (!cursor) platform.change(ids[0] ?? '', { status: 'ready' })
    await clock.advance(400)
    cursor = answer.headers.get('x-pos-next-cursor')
  }
  expect([...met]).toEqual([...ids.map(id => `${id} received`), `${ids[0]} ready`])
})

test('a device hears of an order, and again after the network has dropped its socket', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { token } = await connect(platform, platform.device)
  const socket = io(platform.url, { auth: { token }, transports: ['websocket'], reconnectionDelay: 10 })
  let [heard, connections] = [0, 0]
  socket.on('order.delivery.available', () => heard++)
  socket.on('connect', () => connections++)
  // The order is placed only once the socket is connected, because an emitted event reaches just
  // the sockets connected at that moment.
  await expect.poll(() => connections).toBe(1)
  platform.place()
  await expect.poll(() => heard).toBe(1)
  platform.dropSockets()
  // A second connection shows that the client came back by itself. The next order then brings the
  // count from 1 to 2.
  await expect.poll(() => connections).toBe(2)
  platform.place()
  await expect.poll(() => heard).toBe(2)
  socket.disconnect()
})
