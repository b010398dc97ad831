/*
 * Runs a whole till against a test platform, and in most tests a test gateway for its invoices,
 * through the same requests that the screens use. Saving the settings starts receiving at once, so
 * what then happens in the background is awaited with `expect.poll`, while
 * `online-orders:sync-now` returns when its exchange is over. The `durable` option of the platform
 * decides whether orders are delivered or polled. Faults are switched on at the platform, and the
 * till is judged by its status, its kitchen list and what the platform and the gateway received.
 */
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { DeviceKeyFile, getKeyFilePath, registerDevice } from '#main/remote/index.ts'
import { getDiagnostics } from '#main/runtime/index.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { SECRET } from '#main/testing/platform/secrets.ts'
import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { chainAt } from '#main/testing/test-chain.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { keyring, lockedKeyring } from '#main/testing/test-keyring.ts'
import { openOnboardedShop } from '#main/testing/test-onboarded-shop.ts'
import { signInWith } from '#main/testing/test-role.ts'
import { openTestShop, type TestShopOptions } from '#main/testing/test-shop.ts'

const CAFE: TestShopOptions = { getBusinessTrack: () => 'cafe', secureStorage: keyring }

/** A café with a registered till that issues e-invoices, and that has been connected in the settings. */
async function openConnectedCafe(
  gateway: Awaited<ReturnType<typeof startTestGateway>>,
  platform: TestPlatform,
) {
  const shop = await openOnboardedShop(gateway, CAFE)
  // The device has to be registered before the settings are saved, because saving them starts the
  // first exchange.
  const keyFile = new DeviceKeyFile(getKeyFilePath(shop.userDataFolder), keyring)
  registerDevice(keyFile, platform.device)
  // The path, the query and the blanks are there on purpose: the address is cut down to the
  // server's and the token is trimmed, as when both are pasted from a mail.
  await shop.request('online-orders:save-settings', {
    enabled: true,
    serverUrl: `${platform.url}/pos?from=mail`,
    token: ` ${platform.posToken} `,
  })
  return shop
}
type ConnectedCafe = Awaited<ReturnType<typeof openConnectedCafe>>

async function firstOrder({ request }: ConnectedCafe) {
  // A delivered order arrives by itself some time after it was placed, so the list is asked until
  // it is there.
  await expect.poll(() => request('restaurant-orders:list-open')).toHaveLength(1)
  const [order] = await request('restaurant-orders:list-open')
  if (!order) throw new Error('The kitchen has no order')
  return order
}

async function serve({ request }: ConnectedCafe, orderId: string): Promise<void> {
  for (const status of ['preparing', 'ready', 'completed'] as const)
    await request('restaurant-orders:set-status', { orderId, status })
}

const ORDER = { items: [{ product_name: 'كركديه', quantity: 2, total_price: 23 }], notes: 'بدون سكر' }

test('delivered orders reach the kitchen at once; handed over, they are sold for cash and the platform is told', async () => {
  await using gateway = await startTestGateway()
  await using platform = await startTestPlatform({ durable: true })
  const cafe = await openConnectedCafe(gateway, platform)
  // The till must be listening before the order is placed; otherwise the first exchange might
  // fetch it and the announcement would go untested.
  await expect.poll(() => platform.listeners).toBe(1)

  const id = platform.place(ORDER)
  const order = await firstOrder(cafe)
  expect(order).toMatchObject({
    label: 'طلب سيارة #1',
    total: 23,
    lines: [{ productName: 'كركديه', quantity: 2 }],
    orderNotes: { customerNote: 'بدون سكر' },
  })
  await serve(cafe, order.id)
  // Nobody opened a ticket here. Moving the order to `completed` is what sells it, for the full
  // 23.00 in cash, and the invoice is then reported to the platform.
  await expect
    .poll(() => platform.order(id).invoices)
    .toMatchObject([{ totalCents: 2300, paidCents: 2300, paymentMethods: ['cash'] }])
  await expect.poll(() => chainAt(gateway)).toEqual([1])
  expect(await cafe.request('online-orders:status')).toMatchObject({
    active: true,
    protocol: 'durable-v2',
    connection: 'connected',
    pendingOrders: 0,
    failures: [],
  })
  expect(secretsIn(cafe)).toEqual([])
})

test('polled orders come with the next pull; their statuses go back, and a paid one is sold once', async () => {
  await using gateway = await startTestGateway()
  await using platform = await startTestPlatform()
  const cafe = await openConnectedCafe(gateway, platform)
  const id = platform.place(ORDER)
  await cafe.request('online-orders:sync-now')

  const order = await firstOrder(cafe)
  expect(order).toMatchObject({
    total: 23,
    lines: [{ quantity: 2 }],
    orderNotes: { customerNote: 'بدون سكر' },
  })
  // The ticket is opened while the order is still unpaid, and stays open until the payment arrives
  // below.
  const { saleId } = await cafe.request('online-orders:checkout', order.id)
  expect(await cafe.request('online-orders:status')).toMatchObject({ pendingOrders: 1, failures: [] })
  await serve(cafe, order.id)
  // Statuses go out in a job of their own after the request has returned, hence the polling. Their
  // order counts, as the platform would otherwise end on an earlier one.
  await expect.poll(() => platform.order(id).statuses).toEqual(['preparing', 'ready', 'completed'])

  platform.change(id, { payment_status: 'paid' })
  for (const _ of [1, 2]) expect(await cafe.request('online-orders:sync-now')).toMatchObject({ ok: true })
  await expect.poll(() => chainAt(gateway)).toEqual([1])
  // The id is that of the ticket opened before the payment: the paid order was sold through it,
  // not through a second sale.
  expect(await cafe.request('online-orders:list')).toMatchObject([{ onlineOrderId: id, saleId }])
  expect(secretsIn(cafe)).toEqual([])
})

test('new orders don’t wait while the platform is slow to take a status', async () => {
  await using gateway = await startTestGateway()
  await using platform = await startTestPlatform()
  const cafe = await openConnectedCafe(gateway, platform)
  platform.place(ORDER)
  await cafe.request('online-orders:sync-now')
  // Only status updates get no answer; fetching orders still works.
  platform.misbehave({ kind: 'silence' }, { on: 'PATCH' })
  const { id: orderId } = await firstOrder(cafe)
  await cafe.request('restaurant-orders:set-status', { orderId, status: 'preparing' })
  // Goes on only once the update is under way, so that both syncs below really run beside it.
  await expect.poll(() => platform.requests.at(-1)?.call).toContain('PATCH')
  // The first order is still open, so one more each time makes 2 and then 3.
  for (const orders of [2, 3]) {
    platform.place(ORDER)
    await cafe.request('online-orders:sync-now')
    expect(await cafe.request('restaurant-orders:list-open')).toHaveLength(orders)
  }
  // The unanswered status still counts as pending, and waiting for it is no error of the
  // connection.
  expect(await cafe.request('online-orders:status')).toMatchObject({ pendingPushes: 1, lastError: null })
})

test('switched off, nothing is received and the connection is closed; the test button still answers', async () => {
  await using gateway = await startTestGateway()
  await using platform = await startTestPlatform({ durable: true })
  const { request } = await openConnectedCafe(gateway, platform)
  await expect.poll(() => platform.listeners).toBe(1)

  // Leaves address and token out, which keeps them, so the test button below still has something
  // to test.
  await request('online-orders:save-settings', { enabled: false })
  await expect.poll(() => platform.listeners).toBe(0)
  platform.place(ORDER)
  expect(await request('online-orders:sync-now')).toMatchObject({ ok: false, message: 'INACTIVE' })
  // While receiving is off, the test asks the server directly and doesn't go through a sync, so
  // the order placed above stays out of the kitchen.
  expect(await request('online-orders:test')).toEqual({ ok: true, message: 'OK' })
  expect(await request('restaurant-orders:list-open')).toEqual([])
  // Refused before the id is looked up, which is why one that doesn't exist will do.
  await expect(request('online-orders:checkout', 'any')).rejects.toThrow('Start it in the settings')

  await expect(
    request('online-orders:save-settings', { serverUrl: 'http://shop.example' }),
  ).rejects.toMatchObject({ message: 'رابط الخادم يجب أن يبدأ بـ https:// (Server URL must be https).' })
  // The address is checked before anything is stored, so the refused one has left the earlier one
  // in place.
  expect(await request('online-orders:status')).toMatchObject({ enabled: false, serverUrl: platform.url })
})

test('a connection that fails before durable delivery was found says why, and since when', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform()
  const { request } = await openTestShop(CAFE)
  const connect = (token: string) =>
    request('online-orders:save-settings', { enabled: true, serverUrl: platform.url, token })
  await connect(platform.posToken)
  expect(await request('online-orders:sync-now')).toMatchObject({ ok: true })

  // Without an end to the fault, a retry could succeed and clear the error before it is read.
  platform.misbehave({ kind: 'hang-up' }, { times: Infinity })
  // Moves time on, so that the error is clearly later than the last good pull.
  await clock.advance(60_000)
  expect(await request('online-orders:sync-now')).toMatchObject({ ok: false })
  const { lastError, lastErrorAt, lastPullAt } = await request('online-orders:status')
  // While it is unknown what the server offers, the till doesn't fall back to polling, and the
  // failed search for durable delivery is what the status reports.
  expect(lastError).toBe('DELIVERY_CONNECTION_FAILED')
  expect(Date.parse(lastErrorAt ?? '')).toBeGreaterThan(Date.parse(lastPullAt ?? ''))

  platform.behave()
  platform.durable = true
  // The platform answers again and now offers durable delivery, so what is left to fail is the
  // token, and the reason must change with it.
  await connect('a mistyped token')
  await request('online-orders:sync-now')
  expect(await request('online-orders:status')).toMatchObject({ lastError: 'DELIVERY_AUTH_REQUIRED' })
})

test("a cashier's indicator hears how the connection is, but not the code on which the platform acts", async () => {
  await using platform = await startTestPlatform()
  // Has to be set before the shop opens, so that its services find the test platform from the
  // start.
  vi.stubEnv('ORBIPOS_ORDERS_URL', platform.url)
  onTestFinished(() => void vi.unstubAllEnvs())
  const shop = await openTestShop(CAFE)
  const account = { code: platform.newAccountCode(), customerId: 'customer-1' }
  await shop.request('online-site:save-account', account)
  await shop.request('online-site:provision', { slug: 'mycafe', name: 'قهوتي' })
  const statuses = async () =>
    JSON.stringify([await shop.request('online-orders:status'), await shop.request('online-site:status')])
  // Whoever set up the account does get its code back.
  expect(await statuses()).toContain(account.code)
  // From here on the requests come from somebody with the one permission that the status asks for.
  await signInWith(shop, 'sales.read')
  expect(await statuses()).not.toMatch(`${account.code}|${account.customerId}|…`)
  expect(await shop.request('online-orders:status')).toMatchObject({ active: true, tokenSet: true })
})

/** Where secrets of the platform lie in the clear. */
function secretsIn({ userDataFolder }: ConnectedCafe): string[] {
  // The listing goes into subfolders and names these too, so whatever isn't a file is dropped
  // before reading.
  const files = readdirSync(userDataFolder, { recursive: true, encoding: 'utf8' })
    .map(name => join(userDataFolder, name))
    .filter(path => statSync(path).isFile())
  // Without a file to search, an empty result would prove nothing.
  expect(files).not.toEqual([])
  // Searched as raw bytes, so the database counts as well as text files.
  const found = files.filter(path => readFileSync(path).includes(SECRET))
  return JSON.stringify(getDiagnostics()).includes(SECRET) ? [...found, 'the log'] : found
}

test("a token that this computer can't open is told as such, and the platform isn't asked without one", async () => {
  await using gateway = await startTestGateway()
  await using platform = await startTestPlatform({ durable: true })
  const { db, userDataFolder, jobs } = await openConnectedCafe(gateway, platform)
  // The first shop must be quiet before the requests are counted, or its own exchanges would add
  // to the number.
  await jobs.stop()
  const asked = platform.requests.length

  // The same database and folder, but a keyring that won't open: the settings are there and the
  // stored token can't be read.
  const { request } = await openTestShop({ ...CAFE, db, userDataFolder, secureStorage: lockedKeyring })
  const reason = 'POS_TOKEN_UNREADABLE'
  expect(await request('online-orders:test')).toEqual({ ok: false, message: reason })
  expect(await request('online-orders:sync-now')).toMatchObject({ ok: false, message: reason })
  expect(await request('online-orders:status')).toMatchObject({ lastError: reason })
  // The count hasn't moved, so neither the test nor the sync sent a request without a token.
  expect(platform.requests).toHaveLength(asked)
})
