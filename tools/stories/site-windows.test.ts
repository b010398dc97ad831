/*
 * Drives a shop's site through real web windows: each test starts a test platform, provisions a
 * site on it and asks the shop to open pages. What a page shows is read by evaluating scripts in
 * its window, while the platform's recorded requests and a mocked browser opener show what left
 * it. The platform is told to misbehave just before the step that should meet the trouble, so the
 * order of those calls matters. Both tests share one window host, which is removed after the last
 * of them.
 */
import { afterAll, expect, test, vi } from 'vitest'
import type { WebWindow, WebWindowOptions } from '#host/desktop-host.ts'
import { createTestHost } from '#host/test-window.ts'
import { openTestSite } from '#main/online/site/test-site.ts'
import { getDiagnostics } from '#main/runtime/index.ts'
import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { signInWith } from '#main/testing/test-role.ts'

const { host, remove } = createTestHost()
afterAll(remove)

/** A shop with a site, whose pages show in real windows. */
async function openSiteInBrowser(platform: TestPlatform) {
  // Windows are kept in the order they were opened, and the tests pick them by position.
  const windows: WebWindow[] = []
  // Only records the address and reports success, so no browser starts and nothing is requested
  // from the address.
  const openInBrowser = vi.fn(async (_address: string) => true)
  const shop = await openTestSite(platform, {
    openInBrowser,
    async openWebWindow(options: WebWindowOptions) {
      const window = await host.openWebWindow(options)
      windows.push(window)
      return window
    },
  })
  // The slug returns in the name the pages show: mycafe signs in as mycafe.admin.
  await shop.ask('online-site:provision', { slug: 'mycafe', name: 'قهوتي' })
  return { ...shop, windows, openInBrowser }
}

/**
 * Made for polling: a window that isn't there yet gives undefined, and an evaluation that fails,
 * such as on a missing element, gives its error as text. Neither equals the expected text, so the
 * poll goes on.
 */
const textIn = (window: WebWindow | undefined, id: string) =>
  window?.evaluate(`document.getElementById('${id}').textContent`).catch(String)

test("the site's pages are signed in on its own origin alone, lead nowhere else and have no bridge", async () => {
  await using platform = await startTestPlatform()
  const { ask, windows, openInBrowser } = await openSiteInBrowser(platform)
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
  // Each call is a list of its arguments, here one address. The calls are sorted because the two
  // clicks may be reported in either order.
  const elsewhere = [[`${platform.otherOrigin}/elsewhere`], [`${platform.otherOrigin}/window`]]
  await expect.poll(() => openInBrowser.mock.calls.toSorted()).toEqual(elsewhere)
  expect(await tables?.evaluate('location.pathname')).toBe('/admin/tables')

  // the windows share the sign-in
  platform.misbehave({ kind: 'answer', status: 404 }, { on: 'admin-session' })
  // With the session request answered by 404, this window can only be signed in by what the first
  // one left behind.
  await ask('online-site:open', { kind: 'voice' })
  const [, voice] = windows
  await expect.poll(() => textIn(voice, 'staff')).toBe('Signed in as mycafe.admin')

  // a sign-in page that leads away takes neither the window nor the token along
  platform.misbehave({ kind: 'redirect', to: `${platform.otherOrigin}/login` }, { on: 'GET /admin/login' })
  await ask('online-site:open', { kind: 'tables' })
  await expect.poll(() => getDiagnostics().map(({ scope }) => scope)).toContain('online-site:window')
  expect(await tables?.evaluate('location.pathname')).toBe('/admin/tables')
  // The host includes the port, as the Host header does, so the two can be compared directly.
  const { host: otherHost } = new URL(platform.otherOrigin)
  // This covers the whole test so far, since the two clicks above reached only the mock.
  expect(platform.requests.filter(({ headers }) => headers.host === otherHost)).toEqual([])

  // the site moves, and its new origin knows nothing of the old sign-in
  const adminUrl = `${platform.otherOrigin}/admin`
  platform.misbehave({
    kind: 'alter',
    // Only adminUrl is replaced and the rest of the answer stays. Object() makes a body of any
    // type one that can be spread.
    change: answer => ({ ...answer, body: { ...Object(answer.body), adminUrl } }),
  })
  await ask('online-site:reconnect')
  // Without a new session, the page on the new origin can show a sign-in only if the old one had
  // come along.
  platform.misbehave({ kind: 'answer', status: 404 }, { on: 'admin-session' })
  await ask('online-site:open', { kind: 'tables' })
  // Position 2 is the third window opened, which counts on the redirected attempt having added
  // none.
  await expect.poll(() => textIn(windows[2], 'staff')).toBe('Nobody is signed in')
  await expect.poll(() => tables?.closed).toBe(true)
  await Promise.all(windows.map(window => window.close()))
})

test("a cashier's window can't leave its page for the administration, whichever way it tries", async () => {
  await using platform = await startTestPlatform()
  const shop = await openSiteInBrowser(platform)
  const { ask, windows, openInBrowser } = shop
  await signInWith(shop, 'sales.read')
  // The refusal comes from the shop, before any window is involved.
  await expect(ask('online-site:open', { kind: 'admin' })).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
  await ask('online-site:open', { kind: 'tables' })
  const [tables] = windows
  // The page is signed in as the site's administrator although the shop's user may only read
  // sales. The window itself therefore has to keep to its page.
  const isSignedIn = () => expect.poll(() => textIn(tables, 'staff')).toBe('Signed in as mycafe.admin')
  await isSignedIn()

  // Marks where the attempts begin, so that the requests of the regular opening are left out
  // below.
  const asked = platform.requests.length
  // JSON.stringify turns the markup into a quoted script string, so the quotes inside it need no
  // escaping by hand.
  const add = (html: string) => `document.body.insertAdjacentHTML('beforeend', ${JSON.stringify(html)})`
  // Two addresses only look as if they belong to the page: tables-of-others merely begins with the
  // same letters, and /admin/tables/../users resolves to /admin/users.
  for (const attempt of [
    `${add('<a id="link" href="/admin/users">Users</a>')}; document.getElementById('link').click()`,
    `${add('<a id="other" href="/admin" target="_blank">All</a>')}; document.getElementById('other').click()`,
    `location.href = '/admin/tables-of-others'`,
    `location.assign('/admin/tables/../users')`,
    `window.open('/admin/users')`,
    `${add('<form id="get" action="/admin/users"></form>')}; document.getElementById('get').submit()`,
    `${add('<form id="post" method="post" action="/admin/users"></form>')}; document.getElementById('post').submit()`,
  ]) {
    await tables?.evaluate(attempt)
    // A navigation that doesn't happen gives nothing to poll for, so each attempt gets 100 ms to
    // take effect.
    await tables?.evaluate('new Promise(resolve => setTimeout(resolve, 100))')
    expect(await tables?.evaluate('location.pathname'), attempt).toBe('/admin/tables')
  }
  // The print page lies below the window's own page and may be asked for, but its answer points to
  // the users page.
  platform.misbehave(
    { kind: 'redirect', to: `${platform.url}/admin/users` },
    { on: 'GET /admin/tables/print' },
  )
  await tables?.evaluate(`location.href = '/admin/tables/print'`)
  await expect.poll(() => platform.requests.map(({ call }) => call)).toContain('GET /admin/tables/print')
  const pages = platform.requests.slice(asked).map(({ call }) => call)
  // The one request is for the print page: the redirect wasn't followed, and none of the attempts
  // in the loop reached the server.
  expect(pages.filter(call => call.includes('/admin'))).toEqual(['GET /admin/tables/print'])
  expect(openInBrowser.mock.calls).toEqual([])

  // pages that draw themselves, without asking the server
  await tables?.evaluate(`history.pushState(null, '', '/admin/users'); document.body.textContent = 'Users'`)
  // The script had wiped the body, so the staff text can only return if the page is loaded again.
  await isSignedIn()
  expect(await tables?.evaluate('location.pathname')).toBe('/admin/tables')
  // A path below /admin/tables may stay, and its query and fragment are not part of pathname.
  await tables?.evaluate(`history.pushState(null, '', '/admin/tables/7?print#top')`)
  expect(await tables?.evaluate('location.pathname')).toBe('/admin/tables/7')
  await Promise.all(windows.map(window => window.close()))
})
