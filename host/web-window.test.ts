import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import type { AnyWindow, WebWindow, WebWindowOptions } from './desktop-host.ts'
import { createTestHost, windowOptions } from './test-window.ts'

const { host, remove } = createTestHost()
const onAllClosed = vi.fn()
host.onAllWindowsClosed(onAllClosed)
const requested: string[] = []
const server = createServer(({ url, headers }, response) => {
  requested.push(`http://${headers.host}${url}`)
  if (url === '/elsewhere') return response.writeHead(302, { Location: `${other}/redirected` }).end()
  if (url === '/tables/print') return response.writeHead(302, { Location: '/users' }).end()
  if (url === '/worker.js')
    return response
      .writeHead(200, { 'Content-Type': 'text/javascript' })
      .end(`addEventListener('fetch', event => event.respondWith(fetch(event.request)))`)
  if (url === '/broken') return response.destroy()
  if (url === '/never') return
  // holds this process, so that all the browser's news of the page are read at once
  if (url === '/while-busy')
    response.on('finish', () => Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 1000))
  response.setHeader('Content-Type', 'text/html')
  response.end(`<title>Site</title><body><script>
    const states = () => Promise.all(['microphone', 'camera', 'notifications', 'geolocation']
      .map(async name => (await navigator.permissions.query({ name })).state))
  </script>`)
})
let origin: string
/** The same server under another name. */
let other: string
const opened: AnyWindow[] = []

beforeAll(async () => {
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  origin = `http://127.0.0.1:${port}`
  other = `http://localhost:${port}`
})
afterEach(async () => {
  await Promise.all(opened.splice(0).map(window => window.close()))
  onAllClosed.mockClear()
  requested.length = 0
})
afterAll(() => {
  server.close().closeAllConnections()
  remove()
})

async function openSite(changes: Partial<WebWindowOptions> = {}): Promise<WebWindow> {
  const options = {
    title: 'Site',
    width: 820,
    height: 620,
    background: '#fff',
    origin,
    session: 'persist:site',
  }
  const window = await host.openWebWindow({ ...options, ...changes })
  opened.push(window)
  await window.load(`${changes.origin ?? origin}${changes.pages?.[0] ?? '/'}`)
  return window
}

async function openOwn(answer: string) {
  const window = await host.openWindow(windowOptions({ answer: async () => answer }))
  opened.push(window)
  await window.loaded
  return window
}

test('every window has its own life, and only the last one to close is reported', async () => {
  const [main, second, site] = await Promise.all([openOwn('main'), openOwn('second'), openSite()])
  const onClosed = vi.fn()
  second.onClosed(onClosed)
  expect(await second.evaluate('desktopApi.test.ask()')).toBe('second')
  await second.close()
  expect(onClosed).toHaveBeenCalledOnce()
  expect([main.closed, second.closed, site.closed]).toEqual([false, true, false])
  expect(await main.evaluate('desktopApi.test.ask()')).toBe('main')

  await main.close()
  expect(await site.evaluate('[document.title, typeof desktopApi]')).toEqual(['Site', 'undefined'])
  expect(onAllClosed).not.toHaveBeenCalled()
  // as the user does, behind the host's back
  void site.evaluate('setTimeout(close)')
  await expect.poll(() => onAllClosed).toHaveBeenCalledOnce()
  expect(site.closed).toBe(true)
})

test('the windows of a session share storage and cookies, which outlive them and reach no other session', async () => {
  const stored = `[localStorage.getItem('token'), document.cookie]`
  const [tables, voice] = await Promise.all([openSite(), openSite({ width: 700, height: 500 })])
  expect(await voice.evaluate('[outerWidth, outerHeight]')).toEqual([700, 500])
  await tables.evaluate(`localStorage.setItem('token', 'سر'); document.cookie = 'a=1; max-age=600'`)
  await tables.close()
  await expect.poll(() => voice.evaluate(stored)).toEqual(['سر', 'a=1'])

  // not awaited: the next window opens while the browser is still ending
  void voice.close()
  expect(await (await openSite()).evaluate(stored)).toEqual(['سر', 'a=1'])
  expect(await (await openSite({ session: undefined })).evaluate(stored)).toEqual([null, ''])
})

test("only the last origin has its permissions, and can't hand the microphone on to another", async () => {
  const permissions = ['media', 'notifications'] as const
  const refused = ['denied', 'denied', 'denied', 'denied']
  const first = await openSite({ permissions })
  expect(await first.evaluate('states()')).toEqual(['granted', 'granted', 'granted', 'denied'])
  const inFrames = await first.evaluate(`['${origin}', '${other}'].map(src => {
    const frame = Object.assign(document.createElement('iframe'), { src, allow: 'microphone; camera' })
    const { featurePolicy } = document.body.appendChild(frame)
    return [featurePolicy.allowsFeature('microphone'), featurePolicy.allowsFeature('camera')]
  })`)
  expect(inFrames).toEqual([
    [true, true],
    [false, false],
  ])

  const moved = await openSite({ origin: other, permissions })
  expect(await moved.evaluate('states()')).toEqual(['granted', 'granted', 'granted', 'denied'])
  await expect.poll(() => first.evaluate('states()')).toEqual(refused)
})

test('a site goes nowhere else and opens no window, and says where it wanted to go', async () => {
  const [onLeave, onNewWindow] = [vi.fn(), vi.fn()]
  const site = await openSite({ onLeave, onNewWindow })
  await site.evaluate(`
    document.body.innerHTML = '<a target="_blank" href="${other}/link"></a>'
    document.querySelector('a').click()
    open('/script')
    location.href = '${other}/away'
    location.href = '/elsewhere'`)
  await expect.poll(() => requested).toContain(`${origin}/elsewhere`)
  // the browser delays the script until the pending navigation has ended
  expect(await site.evaluate('location.href')).toBe(`${origin}/`)
  expect(onLeave.mock.calls).toEqual([[`${other}/away`]])
  expect(onNewWindow.mock.calls).toEqual([[`${other}/link`], [`${origin}/script`]])
  expect(requested.filter(address => address.startsWith(other))).toEqual([])
})

test('a window of a single page is led to no other by a redirect, even if a service worker fetches it', async () => {
  const site = await openSite({ pages: ['/tables'] })
  await site.evaluate(
    `navigator.serviceWorker.register('/worker.js').then(() => navigator.serviceWorker.ready)`,
  )
  await site.load(`${origin}/tables`)
  await site.evaluate(`location.href = '/tables/print'`)
  await expect.poll(() => requested).toContain(`${origin}/tables/print`)
  await site.evaluate('new Promise(resolve => setTimeout(resolve, 500))').catch(String)
  expect(await site.evaluate('location.pathname')).toBe('/tables')
})

test('a script after loading signs in, and never runs on a page that failed to load', async () => {
  const site = await openSite({ permissions: ['media'] })
  await site.load(`${origin}/login`)
  await site.evaluate(`sessionStorage.setItem('user', 'noura'); location.replace('/tables')`)
  const place = () => site.evaluate(`[location.pathname, sessionStorage.getItem('user')]`).catch(String)
  await expect.poll(place).toEqual(['/tables', 'noura'])

  await expect(site.load(`${origin}/elsewhere`)).rejects.toThrow('could not be loaded')
  await expect(site.load(`${origin}/broken`)).rejects.toThrow('could not be loaded')
  await expect.poll(place).toContain('shows no page of')
})

test('a page that has loaded while this process was busy counts as loaded', async () => {
  const site = await openSite()
  await site.load(`${origin}/while-busy`)
  expect(await site.evaluate('location.pathname')).toBe('/while-busy')
})

test.each([
  ['the last window', 0],
  ['one of two', 1],
])('closing %s while it loads is no failure', async (_, others) => {
  if (others) await openSite()
  const site = await openSite()
  const loading = site.load(`${origin}/never`)
  await expect.poll(() => requested).toContain(`${origin}/never`)
  await site.close()
  await expect(loading).resolves.toBeUndefined()
})
