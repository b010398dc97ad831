/*
 * Checks how two businesses on one device, a store and a café, share one ordering platform. A
 * helper opens one business at a time over a shared user data folder, and the tests switch between
 * them to see who receives orders. They compare the platform's request log before and after a step
 * to prove that a refused or inactive business sent nothing. The order of the switches matters,
 * because opening one business first stops the jobs of the other.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import type { BusinessTrack } from '#contract/business-track.ts'
import { DeviceKeyFile, getKeyFilePath, registerDevice } from '#main/remote/index.ts'
import type { Db } from '#main/runtime/index.ts'
import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

/** A device with a store and a café, of which one is open at a time. */
function testDevice(platform: TestPlatform) {
  // Both businesses get this same folder, and so the same registered device key, while each keeps
  // a database of its own.
  const userDataFolder = temporaryFolder()
  registerDevice(new DeviceKeyFile(getKeyFilePath(userDataFolder), keyring), platform.device)
  const databases = new Map<BusinessTrack, Db>()
  // Nothing is open before the first call, so the first close has nothing to do.
  let close = async () => {}
  return async (track: BusinessTrack) => {
    // The previous shop's jobs must end before the next shop opens, or both businesses would be
    // running at once.
    await close()
    // Undefined the first time a track is opened, so the shop starts with a fresh database. Later
    // calls find the stored one, and the business goes on with its earlier orders and settings.
    const db = databases.get(track)
    const options = { userDataFolder, secureStorage: keyring, getBusinessTrack: () => track }
    const shop = await openTestShop({ ...options, ...(db && { db }) })
    databases.set(track, shop.db)
    close = () => shop.jobs.stop()
    const { request } = shop
    return {
      request,
      connect: (token: string) =>
        request('online-orders:save-settings', { enabled: true, serverUrl: platform.url, token }),
      sync: () => request('online-orders:sync-now'),
      orders: async () => (await request('restaurant-orders:list-open')).map(({ label }) => label),
    }
  }
}

test.each([{ durable: true }, { durable: false }])(
  "the other business leaves a connection's orders alone, and they wait: %o",
  async options => {
    using clock = testClock()
    await using platform = await startTestPlatform(options)
    const open = testDevice(platform)
    const cafe = await open('cafe')
    await cafe.connect(platform.posToken)
    const first = platform.place()
    await cafe.sync()
    const [order] = await cafe.request('restaurant-orders:list-open')
    // From here each status change fails to reach the platform, so "preparing" is still unsent
    // when the café is left.
    platform.misbehave({ kind: 'hang-up' }, { on: 'PATCH', times: Infinity })
    await cafe.request('restaurant-orders:set-status', { orderId: order?.id ?? '', status: 'preparing' })

    const store = await open('retail')
    // Counted after the store has opened and before the platform recovers, so that whatever is
    // sent while the store is open shows up in the slice below.
    const { length } = platform.requests
    platform.behave()
    platform.place()
    // A minute passes, so that a background job of the store would have had its chance to fetch
    // the order just placed.
    await clock.advance(60_000)
    expect(await store.sync()).toMatchObject({ message: 'INACTIVE' })
    expect(await store.orders()).toEqual([])
    expect(platform.requests.slice(length)).toEqual([])
    expect(await store.request('online-orders:status')).toMatchObject({
      active: false,
      tokenSet: false,
      waitingFor: 'cafe',
    })

    const again = await open('cafe')
    await again.sync()
    // The first order was received before the switch, the second was placed while the store was
    // open. Neither is lost or doubled.
    expect(await again.orders()).toEqual(['طلب سيارة #1', 'طلب سيارة #2'])
    expect(await again.request('online-orders:status')).toMatchObject({ active: true })
    // Without durable delivery, the status that was cut off earlier is sent once the café is open
    // again, and arrives exactly once.
    if (!options.durable) await expect.poll(() => platform.order(first).statuses).toEqual(['preparing'])
  },
)

test('each business can have a connection, but not to the same orders', async () => {
  await using platform = await startTestPlatform()
  const open = testDevice(platform)
  await (await open('cafe')).connect(platform.posToken)
  const store = await open('retail')
  const refused = { message: expect.stringContaining('The other business of this device') }
  await expect(store.connect(platform.posToken)).rejects.toMatchObject(refused)
  expect(await store.request('online-orders:status')).toMatchObject({ enabled: false, tokenSet: false })
  // A different token is accepted, so the refusal above concerns the shared orders and not a
  // second connection as such.
  await store.connect('another token')
  expect(await store.request('online-orders:status')).toMatchObject({ active: true, waitingFor: 'cafe' })

  // it can be handed over: the café stops receiving, and the store goes on
  const cafe = await open('cafe')
  expect(await cafe.request('online-orders:status')).toMatchObject({ active: true, waitingFor: 'retail' })
  await cafe.request('online-orders:save-settings', { enabled: false })
  await (await open('retail')).connect(platform.posToken)
  // The refusal now works the other way round: whoever holds the connection keeps it until it is
  // switched off there.
  await expect((await open('cafe')).connect(platform.posToken)).rejects.toMatchObject(refused)
})

test('a business takes over the site of the other only once that has stopped receiving', async () => {
  await using platform = await startTestPlatform()
  // Leads the site's requests to the test platform; the variable is restored when the test ends,
  // even if it fails.
  vi.stubEnv('ORBIPOS_ORDERS_URL', platform.url)
  onTestFinished(() => void vi.unstubAllEnvs())
  const account = { code: platform.newAccountCode(), customerId: 'customer-1' }
  const open = testDevice(platform)
  const cafe = await open('cafe')
  await cafe.request('online-site:save-account', account)
  await cafe.request('online-site:provision', { slug: 'mycafe', name: 'My café' })

  const store = await open('retail')
  expect(await store.request('online-site:status')).toMatchObject({
    account: null,
    sites: [],
    waitingFor: 'cafe',
  })
  // The account is saved for each business separately: the store saw none above, although the café
  // had one.
  await store.request('online-site:save-account', account)
  const { length } = platform.requests
  await expect(store.request('online-site:reconnect')).rejects.toThrow('RECEIVED_BY_OTHER_BUSINESS')
  // The refusal comes from the device itself, before anything is asked of the platform.
  expect(platform.requests).toHaveLength(length)

  await (await open('cafe')).request('online-orders:save-settings', { enabled: false })
  expect(await (await open('retail')).request('online-site:reconnect')).toMatchObject({ slug: 'mycafe' })
  const stopped = await open('cafe')
  // Having given up the site, the café can't simply switch receiving on again while the store has
  // it.
  await expect(stopped.request('online-orders:save-settings', { enabled: true })).rejects.toMatchObject({
    message: expect.stringContaining('The other business of this device'),
  })
})
