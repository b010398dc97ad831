import { expect, onTestFinished, test, vi } from 'vitest'
import type { WebWindow, WebWindowOptions } from '#host/desktop-host.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { signInWith } from '#main/testing/test-role.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { openTestSite } from './test-site.ts'

/** Windows that note what is done with them. */
function scriptedHost() {
  const done: string[] = []
  const opened: WebWindowOptions[] = []
  const openWebWindow = async (options: WebWindowOptions): Promise<WebWindow> => {
    const number = opened.push(options)
    let closed = false
    const listeners: (() => void)[] = []
    return {
      get closed() {
        return closed
      },
      onClosed: listener => void listeners.push(listener),
      async close() {
        closed = true
        done.push(`${number} closed`)
        for (const listener of listeners) listener()
      },
      load: async address => void done.push(`${number} loads ${new URL(address).pathname}`),
      evaluate: async script =>
        void done.push(`${number} ${script.includes('staff_token') ? 'signs in' : script}`),
      focus: () => void done.push(`${number} in front`),
    }
  }
  return { done, opened, openWebWindow, openInBrowser: vi.fn(async () => true) }
}

test('each kind has one window, until the site moves to another origin', async () => {
  await using platform = await startTestPlatform()
  const host = scriptedHost()
  const { ask } = await openTestSite(platform, host)
  const open = (kind: string) => ask('online-site:open', { kind })
  await expect(open('tables')).rejects.toThrow('ONLINE_SITE:NO_SITE')
  await ask('online-site:provision', { slug: 'mycafe', name: 'My café' })
  // two presses
  expect(await Promise.all([open('tables'), open('tables')])).toEqual([{ opened: true }, { opened: true }])
  await open('voice')
  expect(host.opened.map(({ title, origin }) => [title, origin])).toEqual([
    ['KOLVENPOS — الطاولات ورموز QR', platform.url],
    ['KOLVENPOS — النظام الصوتي', platform.url],
  ])
  host.done.length = 0

  // a platform that signs nobody in
  platform.misbehave({ kind: 'answer', status: 404 }, { on: 'admin-session' })
  await open('tables')
  expect(host.done).toEqual(['1 in front', '1 loads /admin/tables'])

  platform.misbehave({
    kind: 'alter',
    change: answer => ({
      ...answer,
      body: { ...Object(answer.body), adminUrl: `${platform.otherOrigin}/staff/` },
    }),
  })
  await ask('online-site:reconnect')
  host.done.length = 0
  await open('tables')
  await expect
    .poll(() => host.done.toSorted())
    .toEqual(['1 closed', '3 in front', '3 loads /admin/login', '3 signs in'])
  expect(host.opened[2]?.origin).toBe(platform.otherOrigin)
  await open('tables')
  expect(host.opened).toHaveLength(3)
})

test('customers see the site in the browser, and so does whoever follows a link out of a window', async () => {
  await using platform = await startTestPlatform()
  const { opened, openInBrowser, openWebWindow } = scriptedHost()
  const { ask } = await openTestSite(platform, { openInBrowser, openWebWindow })
  await ask('online-site:provision', { slug: 'mycafe', name: 'My café' })
  await ask('online-site:open', { kind: 'site' })
  expect(opened).toEqual([])
  await ask('online-site:open', { kind: 'admin' })
  opened[0]?.onLeave?.('https://elsewhere.example/')
  opened[0]?.onNewWindow?.('mailto:someone@elsewhere.example')
  expect(openInBrowser.mock.calls).toEqual([[`${platform.url}/sites/mycafe`], ['https://elsewhere.example/']])
  openInBrowser.mockResolvedValue(false)
  await expect(ask('online-site:open', { kind: 'site' })).rejects.toThrow('ONLINE_SITE:PAGE_NOT_OPENED')
})

test("each of the site's pages needs its own right", async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestSite(platform)
  await signInWith(shop, 'sales.read')
  const open = (kind: string) => shop.ask('online-site:open', { kind })
  for (const kind of ['voice', 'admin'])
    await expect(open(kind)).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
  await expect(open('tables')).rejects.toThrow('ONLINE_SITE:NO_SITE')
  await expect(open('other')).rejects.toMatchObject({ code: 'VALIDATION_FAILED' })
})

test("an administrator's window isn't handed to a cashier, whose own opens no page of the administration", async () => {
  await using platform = await startTestPlatform()
  const host = scriptedHost()
  const shop = await openTestSite(platform, host)
  const open = () => shop.ask('online-site:open', { kind: 'tables' })
  await shop.ask('online-site:provision', { slug: 'mycafe', name: 'My café' })
  await open()
  await signInWith(shop, 'sales.read')
  await open()
  await expect.poll(() => host.done).toContain('1 closed')
  await open()
  expect(host.opened.map(({ pages }) => pages)).toEqual([undefined, ['/admin/tables', '/admin/login']])

  host.opened[1]?.onNewWindow?.(`${platform.url}/admin?from=tables`)
  host.opened[1]?.onLeave?.(`${platform.url}/sites/mycafe`)
  expect(host.openInBrowser.mock.calls).toEqual([[`${platform.url}/sites/mycafe`]])
})

test.each(['auth:logout', 'auth:login'] as const)(
  'the administration closes at the next %s',
  async channel => {
    await using platform = await startTestPlatform()
    vi.stubEnv('ORBIPOS_ORDERS_URL', platform.url)
    onTestFinished(() => void vi.unstubAllEnvs())
    const host = scriptedHost()
    const { request, signIn } = await openTestShop({ ...host, secureStorage: keyring })
    await request('online-site:save-account', { code: platform.newAccountCode(), customerId: null })
    await request('online-site:provision', { slug: 'mycafe', name: 'My café' })
    await request('online-site:open', { kind: 'admin' })
    await (channel === 'auth:login' ? signIn('owner') : request(channel))
    await expect.poll(() => host.done).toContain('1 closed')
  },
)
