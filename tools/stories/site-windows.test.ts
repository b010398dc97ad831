import { afterAll, expect, test, vi } from 'vitest'
import type { WebWindow, WebWindowOptions } from '#host/desktop-host.ts'
import { createTestHost } from '#host/test-window.ts'
import { openTestSite } from '#main/online/site/test-site.ts'
import { getDiagnostics } from '#main/runtime/index.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'

const { host, remove } = createTestHost()
afterAll(remove)

test("the site's pages are signed in on its own origin alone, lead nowhere else and have no bridge", async () => {
  await using platform = await startTestPlatform()
  const windows: WebWindow[] = []
  const openInBrowser = vi.fn(async (_address: string) => true)
  const { ask } = await openTestSite(platform, {
    openInBrowser,
    async openWebWindow(options: WebWindowOptions) {
      const window = await host.openWebWindow(options)
      windows.push(window)
      return window
    },
  })
  const textIn = (window: WebWindow | undefined, id: string) =>
    window?.evaluate(`document.getElementById('${id}').textContent`).catch(String)
  await ask('online-site:provision', { slug: 'mycafe', name: 'قهوتي' })

  await ask('online-site:open', { kind: 'tables' })
  const [tables] = windows
  await expect.poll(() => textIn(tables, 'staff')).toBe('Signed in as mycafe.admin')
  expect(await tables?.evaluate('[location.pathname, document.title, typeof desktopApi]')).toEqual([
    '/admin/tables',
    'Tables and QR codes',
    'undefined',
  ])
  await expect
    .poll(() => textIn(tables, 'permissions'))
    .toBe('microphone granted, camera granted, notifications granted, geolocation denied')

  await tables?.evaluate(`document.querySelector('a').click()`)
  await tables?.evaluate(`document.querySelectorAll('button')[1].click()`)
  const elsewhere = [[`${platform.otherOrigin}/elsewhere`], [`${platform.otherOrigin}/window`]]
  await expect.poll(() => openInBrowser.mock.calls.toSorted()).toEqual(elsewhere)
  expect(await tables?.evaluate('location.pathname')).toBe('/admin/tables')

  // the windows share the sign-in
  platform.misbehave({ kind: 'answer', status: 404 }, { on: 'admin-session' })
  await ask('online-site:open', { kind: 'voice' })
  const [, voice] = windows
  await expect.poll(() => textIn(voice, 'staff')).toBe('Signed in as mycafe.admin')

  // a sign-in page that leads away takes neither the window nor the token along
  platform.misbehave({ kind: 'redirect', to: `${platform.otherOrigin}/login` }, { on: 'GET /admin/login' })
  await ask('online-site:open', { kind: 'tables' })
  await expect.poll(() => getDiagnostics().map(({ scope }) => scope)).toContain('online-site:window')
  expect(await tables?.evaluate('location.pathname')).toBe('/admin/tables')
  const { host: otherHost } = new URL(platform.otherOrigin)
  expect(platform.requests.filter(({ headers }) => headers.host === otherHost)).toEqual([])

  // the site moves, and its new origin knows nothing of the old sign-in
  const adminUrl = `${platform.otherOrigin}/admin`
  platform.misbehave({
    kind: 'alter',
    change: answer => ({ ...answer, body: { ...Object(answer.body), adminUrl } }),
  })
  await ask('online-site:reconnect')
  platform.misbehave({ kind: 'answer', status: 404 }, { on: 'admin-session' })
  await ask('online-site:open', { kind: 'tables' })
  await expect.poll(() => textIn(windows[2], 'staff')).toBe('Nobody is signed in')
  await expect.poll(() => tables?.closed).toBe(true)
  await Promise.all(windows.map(window => window.close()))
})
