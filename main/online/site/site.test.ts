import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { OnlineSite } from '#contract/online.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { noStorage } from '#main/testing/test-keyring.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { SINGLE_SITE_FILE, SITES_FILE } from './sites-file.ts'
import { openTestSite } from './test-site.ts'

const CAFE = { slug: 'mycafe', name: 'قهوتي' }
const at = '2027-01-01T08:00:00.000Z'

const siteOf = (fields: Partial<OnlineSite>): OnlineSite => ({
  id: 'site-1',
  slug: 'mycafe',
  name: 'My café',
  siteUrl: 'https://mycafe.example',
  adminUrl: 'https://mycafe.example/admin',
  serverUrl: 'https://orders.example',
  adminUsername: 'mycafe.admin',
  code: 'old-code',
  customerId: 'customer-1',
  provisionedAt: at,
  syncedAt: at,
  menuSyncedAt: at,
  menuProducts: 7,
  ...fields,
})

test('a new site delivers its orders here and shows the menu; its admin login is stored nowhere', async () => {
  await using platform = await startTestPlatform()
  const { ask, request, store, storedSites, dataFolder } = await openTestSite(platform)
  await createProduct({ request }, { name: 'Tea', nameAr: 'شاي', sellingPrice: 11.5 })
  expect(await ask('online-site:check-slug', { slug: ' MyCafe ' })).toMatchObject({
    slug: 'mycafe',
    available: true,
  })

  const { site, admin, menu } = await ask('online-site:provision', { slug: 'MyCafe', name: CAFE.name })
  expect(menu).toEqual({ products: 1, categories: 1, warnings: 0 })
  expect(platform.menuOf('mycafe')).toMatchObject([{ name: 'شاي', price: 11.5 }])
  expect(admin).toEqual(platform.sites[0]?.admin)
  const { posToken, code } = platform.sites[0] ?? {}
  expect(store.settings).toMatchObject({ enabled: true, serverUrl: platform.url, code })
  expect(store.token()).toBe(posToken)

  const status = await ask('online-site:status')
  expect(status).toMatchObject({ site: { id: site.id, menuProducts: 1 }, account: { code } })
  expect(status.sites).toEqual(storedSites())
  const files = readdirSync(dataFolder, { withFileTypes: true }).filter(file => file.isFile())
  const onDisk = files.map(({ name }) => readFileSync(join(dataFolder, name), 'utf8')).join()
  expect(onDisk).toContain('mycafe.admin')
  for (const secret of [admin?.password, posToken]) expect(onDisk).not.toContain(secret)

  // the first password is lost, and the connection was taken over by hand
  expect(await ask('online-site:reset-admin')).toEqual(platform.sites[0]?.admin)
  await store.saveSettings({ serverUrl: 'https://other.example', token: 'of another server', code: null })
  const sent = platform.requests.length
  await expect(ask('online-site:sync-menu')).rejects.toThrow('ONLINE_SITE:NOT_CONNECTED')
  expect(platform.requests).toHaveLength(sent)
  expect(await ask('online-site:reconnect')).toMatchObject({ id: site.id, menuProducts: 1 })
  expect(await ask('online-site:sync-menu')).toEqual(menu)
})

test('after a lost answer the site is asked for again, and there is one', async () => {
  await using platform = await startTestPlatform()
  const { ask, storedSites } = await openTestSite(platform)
  platform.misbehave({ kind: 'lose-answer' })
  await expect(ask('online-site:provision', CAFE)).rejects.toThrow('ONLINE_SITE:PLATFORM_UNREACHABLE')
  expect(storedSites()).toEqual([])
  // the menu can follow later
  platform.misbehave({ kind: 'answer', status: 500 }, { on: 'POST /menu/sync' })
  expect(await ask('online-site:provision', CAFE)).toMatchObject({ site: { slug: 'mycafe' }, menu: null })
  expect(platform.sites).toHaveLength(1)
  expect(storedSites()).toHaveLength(1)
})

test.each([
  ['PLATFORM_NOT_SET', { platformUrl: '' }],
  ['ACCOUNT_CODE_MISSING', { account: null }],
  ['SECURE_STORAGE_UNAVAILABLE', { secureStorage: noStorage }],
])('%s is said before anything is sent', async (code, options) => {
  await using platform = await startTestPlatform()
  const { ask } = await openTestSite(platform, options)
  await expect(ask('online-site:provision', CAFE)).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message: `ONLINE_SITE:${code}`,
  })
  expect(platform.requests).toEqual([])
})

const changed = (fields: object) => ({
  kind: 'alter' as const,
  change: (answer: { status: number; body?: unknown }) => ({
    ...answer,
    body: { ...Object(answer.body), ...fields },
  }),
})

test.each([
  ['RATE_LIMITED', { kind: 'answer', status: 429, body: { error: 'RATE_LIMITED' } }],
  ['HTTP_502', { kind: 'rubbish', content: '<h1>Bad gateway</h1>', status: 502 }],
  ['PLATFORM_UNREACHABLE', { kind: 'redirect', to: 'https://elsewhere.example/' }],
  ['PLATFORM_UNREACHABLE', { kind: 'flood' }],
  ['PLATFORM_ANSWER_INVALID', { kind: 'rubbish', content: 'null' }],
  ['PLATFORM_ANSWER_INVALID', changed({ restaurant: null })],
  ['PLATFORM_ANSWER_INVALID', changed({ siteUrl: 'javascript:alert(1)' })],
  ['PLATFORM_ANSWER_INVALID', changed({ adminUrl: 'http://mycafe.example/admin' })],
  ['PLATFORM_ANSWER_INVALID', changed({ serverUrl: 'https://user:password@orders.example' })],
] as const)('%s after %o: the receiver and the list stay as they were', async (code, fault) => {
  await using platform = await startTestPlatform()
  const { ask, store, storedSites } = await openTestSite(platform)
  platform.misbehave(fault)
  await expect(ask('online-site:provision', CAFE)).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message: `ONLINE_SITE:${code}`,
  })
  expect(store.settings).toMatchObject({ enabled: false, serverUrl: null, tokenSet: false })
  expect(storedSites()).toEqual([])
})

test('a site goes with its owner from one account code to another, and to nobody else', async () => {
  using _ = testClock() // an answer waits for its re-binding, however long that takes
  await using platform = await startTestPlatform()
  const { ask, store, storedSites } = await openTestSite(platform)
  await ask('online-site:provision', CAFE)
  const [first] = storedSites()

  const code = platform.newAccountCode()
  const moved = await ask('online-site:save-account', { code, customerId: 'customer-1' })
  expect(moved.site).toMatchObject({ id: first?.id, code, provisionedAt: first?.provisionedAt })
  expect(store.settings.code).toBe(code)
  expect(platform.sites[0]?.code).toBe(code)

  // another owner takes over the till
  const theirs = { code: platform.newAccountCode('customer-2'), customerId: 'customer-2' }
  expect(await ask('online-site:save-account', theirs)).toMatchObject({ site: null, sites: [{ code }] })
  const keep = (siteId = '') => ask('online-site:keep-site', { siteId })
  await expect(keep(first?.id)).rejects.toThrow('ONLINE_SITE:SITE_BELONGS_TO_ANOTHER_CUSTOMER')
  await expect(keep('unknown')).rejects.toThrow('ONLINE_SITE:NO_SITE')
  await ask('online-site:provision', { slug: 'theirs', name: 'Theirs' })
  expect(storedSites().map(({ slug, customerId }) => [slug, customerId])).toEqual([
    ['theirs', 'customer-2'],
    ['mycafe', 'customer-1'],
  ])

  // and returns it. The first site is no longer the latest, so it is bound by hand
  const back = { code: platform.newAccountCode(), customerId: 'customer-1' }
  expect(await ask('online-site:save-account', back)).toMatchObject({ site: null })
  expect(await keep('mycafe')).toMatchObject({ site: { id: first?.id, code: back.code }, admin: null })
  expect(await ask('online-site:status')).toMatchObject({ site: { slug: 'mycafe', menuProducts: 0 } })
})

test('a site whose owner is named later goes with them too', async () => {
  using _ = testClock()
  await using platform = await startTestPlatform()
  const code = platform.newAccountCode()
  const { ask } = await openTestSite(platform, { account: { code, customerId: null } })
  await ask('online-site:provision', CAFE)
  await ask('online-site:save-account', { code, customerId: 'customer-1' })
  const next = { code: platform.newAccountCode(), customerId: 'customer-1' }
  expect(await ask('online-site:save-account', next)).toMatchObject({ site: { slug: 'mycafe', ...next } })
})

test('a site on an old domain asks for its new address once a run, however that ends', async () => {
  using _ = testClock()
  await using platform = await startTestPlatform()
  const { ask, restart, store } = await openTestSite(platform)
  platform.misbehave(changed({ siteUrl: 'https://mycafe.old.example' }))
  await ask('online-site:provision', CAFE)
  const token = store.token()
  const moves = () => platform.requests.filter(({ body }) => body.includes('site_id')).length

  platform.misbehave({ kind: 'answer', status: 503 }, { on: 'POST /provision' })
  await ask('online-site:status')
  await expect.poll(moves).toBe(1)
  // each of these is answered after the one before has ended
  const account = (await ask('online-site:status')).account
  expect(await ask('online-site:save-account', account)).toMatchObject({
    site: { siteUrl: 'https://mycafe.old.example' },
  })
  expect([moves(), store.token()]).toEqual([1, token])

  await store.saveSettings({ enabled: false })
  const again = restart()
  expect(await again('online-site:save-account', account)).toMatchObject({
    site: { siteUrl: `${platform.url}/sites/mycafe` },
  })
  expect(moves()).toBe(2)
  expect(store.token()).not.toBe(token)
  expect(store.settings.enabled).toBe(false)
})

test('the file of a single site is read until there is a list', async () => {
  await using platform = await startTestPlatform()
  const old = siteOf({ id: '', code: 'old-code', customerId: null })
  const { ask, storedSites } = await openTestSite(platform, { files: { [SINGLE_SITE_FILE]: old } })
  expect(await ask('online-site:status')).toMatchObject({ site: null, sites: [old] })
  expect(storedSites()).toEqual([])
  // without an id, it is known by its name
  const { site } = await ask('online-site:provision', CAFE)
  expect(storedSites()).toMatchObject([{ id: site.id, provisionedAt: at }])
})

test.each([
  ['no list', { slug: 'mycafe' }, []],
  ['entries that name no site', [null, { slug: 1 }, siteOf({}), { slug: 'a', siteUrl: 2 }], [siteOf({})]],
])('of a sites file with %s the rest counts', async (_, content, sites) => {
  await using platform = await startTestPlatform()
  const { ask } = await openTestSite(platform, { files: { [SITES_FILE]: content }, platformUrl: '' })
  expect((await ask('online-site:status')).sites).toEqual(sites)
})
