/*
 * Exercises a host window from both ends: functions run inside the page through inPage, while
 * mocks on the host's side answer its requests and note the addresses it tries to leave for. One
 * window serves all the tests, so page globals, added pages and changed mocks outlive the test
 * that made them. Requests double as a barrier: messages keep their order, so once one is
 * answered, whatever the page sent before it has arrived.
 */
import { setTimeout as delay } from 'node:timers/promises'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { HostWindow } from './desktop-host.ts'
import { address, createTestHost, html, inPage, windowOptions } from './test-window.ts'

interface TestApi {
  test: {
    ask(...payload: unknown[]): Promise<unknown>
    askLong(...payload: unknown[]): Promise<unknown>
    check(text: string): Promise<never>
    onNews(listener: (news: unknown) => void): () => void
  }
  security: { contextIsolation: boolean }
}
/**
 * Exists only inside the page. Functions given to inPage run there, so they can't use variables of
 * this module; values such as payloads have to go in as an argument.
 */
declare const desktopApi: TestApi

/**
 * The tests below depend on these sources: data: and blob: for the images, data: for the second
 * iframe, and 'unsafe-inline' for the script inside it.
 */
const policy =
  "default-src 'self'; script-src 'self' 'unsafe-inline'; img-src 'self' data: blob:; frame-src 'self' data:"
/**
 * Looked up anew at each request, so a test can add pages while the window is open. The script in
 * the head notes the API and the globals before any other script of the page could change them.
 */
const pages: Record<string, string> = {
  '/': `<title>Page</title><script src="/first.js"></script><body>
    <a id="away" href="https://example.com/shop?a=1">away</a>
    <a id="plain" href="http://example.com/">plain</a>
    <a id="mail" href="mailto:help@example.com">mail</a>
    <a id="window" target="_blank" href="https://example.com/">window</a>
    <a id="inside" href="/#part">inside</a>`,
  '/first.js': 'globalThis.first = { api: typeof desktopApi, globals: Object.getOwnPropertyNames(window) }',
}

const { host, remove } = createTestHost()
/**
 * Echoes the first argument whatever the channel, so a test can compare what comes back with what
 * it sent.
 */
const answer = vi.fn(async (_channel: string, [payload]: readonly unknown[]) => payload)
const onLeave = vi.fn()
let window: HostWindow

beforeAll(async () => {
  window = await host.openWindow(
    windowOptions({
      answer,
      onLeave,
      headers: { 'Content-Security-Policy': policy, 'X-Test': 'ours' },
      // A path without a page gives undefined, which the page sees as a 404.
      serve: async path => (path in pages ? html(pages[path] as string) : undefined),
    }),
  )
  await window.loaded
})
// Forgets the recorded calls but keeps the implementations, so a test that replaces one has to put
// it back.
beforeEach(() => void vi.clearAllMocks())
afterAll(async () => {
  await window.close()
  remove()
})

test('the blank page is removed from the history', async () => {
  await expect.poll(() => inPage(window, () => history.length)).toBe(1)
})

test('the page has its API before its first script, and nothing else of the host', async () => {
  const page = await inPage(window, () => {
    const { first } = globalThis as unknown as { first: { api: string; globals: string[] } }
    // Looks for names that would give away a helper of the host; the API itself must be the only
    // match.
    const ours = first.globals.filter(name => /desktop|kolven|host|bridge/i.test(name))
    return { api: first.api, ours, isolated: desktopApi.security.contextIsolation, isSecureContext }
  })
  expect(page).toEqual({ api: 'object', ours: ['desktopApi'], isolated: true, isSecureContext: true })
})

// JSON.parse makes "__proto__" an ordinary key of its own, where an object literal would set the
// prototype. The pattern of the long text is 8 UTF-16 units, 880,000 in all, and a cut can fall
// between the two halves of its emoji.
test.each([
  ['text', 'نص "quoted" \u2028 `$` \\'],
  ['a record', { list: [1, null, { deep: true }] }],
  ['a key that would set a prototype', JSON.parse('{"__proto__": {"admin": true}}')],
  ['a key that only ends like it', { 'a"__proto__': 1 }],
  ['a text that goes in pieces, cut at every place of its pattern', 'ق😀"abcd'.repeat(110_000)],
  ['null', null],
])('a request and its answer carry %s', async (_, payload) => {
  // The payload enters and leaves the page as JSON text, so that only the request in between has
  // to carry the value itself. Comparing texts also shows a lost "__proto__" key or a changed
  // order.
  const answered = await inPage(
    window,
    async text => JSON.stringify(await desktopApi.test.ask(JSON.parse(text as string))),
    JSON.stringify(payload),
  )
  expect(answered).toBe(JSON.stringify(payload))
})

test('answers in pieces arrive whole, also two at once, and one that breaks off fails', async () => {
  const rows = (length: number) => Array.from({ length }, (_, row) => [row, 'ق"', null])
  // Sized around the limits of piecesOf. The title has 210,000 units, and its cut at 200,000
  // splits an emoji; 1001 rows make four full slices and one of a single row, 251 make two, and 2
  // stay in the outline.
  const tables = [
    { title: 'ق😀'.repeat(70_000), sections: [{ rows: rows(1001) }, { rows: rows(2) }, { rows: rows(251) }] },
    rows(600),
  ]
  const answered = await inPage(
    window,
    all => Promise.all(all.map(table => desktopApi.test.askLong(table))),
    tables,
  )
  expect(answered).toEqual(tables)

  // JSON can't hold a BigInt. As item 601 it falls into the third slice, so the failure comes
  // after earlier pieces are made, and the call must still reject instead of waiting for the rest.
  answer.mockResolvedValueOnce([...rows(600), 1n])
  expect(await inPage(window, () => desktopApi.test.askLong(null).catch(String))).toContain('BigInt')
})

test('an absent payload stays absent, and so does an absent answer', async () => {
  const kind = await inPage(window, async () => typeof (await desktopApi.test.ask(undefined)))
  // An empty list, not [undefined] or [null]: the handler can tell that nothing was sent.
  expect(answer).toHaveBeenCalledWith('ask', [])
  expect(kind).toBe('undefined')
})

test('answers are matched to their requests, whatever their order', async () => {
  answer.mockImplementation(async (_, [ms]) => {
    await delay(ms as number)
    return ms
  })
  // The answers come back in the order 1, 30, 60, so matching them by arrival would give the wrong
  // list.
  const answers = await inPage(window, () => Promise.all([60, 1, 30].map(ms => desktopApi.test.ask(ms))))
  // Puts the echo back for the tests that follow, since clearing the mocks doesn't.
  answer.mockImplementation(async (_, [payload]) => payload)
  expect(answers).toEqual([60, 1, 30])
})

test('an error that crosses into the page keeps its text and nothing else', async () => {
  // A message that is itself JSON with a line break must arrive unchanged, while the RangeError
  // becomes a plain Error and the extra property stays behind.
  answer.mockRejectedValueOnce(Object.assign(new RangeError('{"code":"X",\n"message":"no"}'), { secret: 1 }))
  const errors = await inPage(window, () => {
    const describe = (error: Error) => [error.constructor === Error, error.message, Object.keys(error)]
    return Promise.all(
      [desktopApi.test.ask(1), desktopApi.test.check('here')].map(call => call.catch(describe)),
    )
  })
  expect(errors).toEqual([
    [true, '{"code":"X",\n"message":"no"}', []],
    [true, 'checked here', []],
  ])
})

test('what the service process pushes reaches every listener until it unsubscribes', async () => {
  // messages are ordered: once this request is answered, the subscriptions have arrived
  await inPage(window, () => {
    const heard: unknown[] = []
    const ends = ['a', 'b'].map(name => desktopApi.test.onNews(news => heard.push([name, news])))
    Object.assign(globalThis, { heard, ends })
    return desktopApi.test.ask()
  })
  const heard = () => inPage(window, () => (globalThis as unknown as { heard: unknown[] }).heard)
  window.push('news', { done: 1 })
  // Nobody listens to this channel, so the 4 entries awaited below are two pieces of news for two
  // listeners each.
  window.push('other', 'not for them')
  window.push('news', { done: 2 })
  await expect.poll(heard).toHaveLength(4)
  await inPage(window, () => {
    const { ends } = globalThis as unknown as { ends: (() => void)[] }
    // Ends only the listener "a"; the third piece of news then adds one entry, not two.
    ends[0]?.()
    return desktopApi.test.ask()
  })
  window.push('news', { done: 3 })
  await expect.poll(heard).toHaveLength(5)
  expect(await heard()).toEqual([
    ['a', { done: 1 }],
    ['b', { done: 1 }],
    ['a', { done: 2 }],
    ['b', { done: 2 }],
    ['b', { done: 3 }],
  ])
})

test('an iframe gets no API, whatever its origin', async () => {
  pages['/frame'] = '<script src="/tell.js"></script>'
  pages['/tell.js'] = 'parent.postMessage(typeof desktopApi, "*")'
  // One frame has the page's own origin, the other an opaque one. In both, typeof gives
  // 'undefined' for a missing name where a plain use would throw.
  const sources = ['/frame', 'data:text/html,<script>parent.postMessage(typeof desktopApi, "*")</script>']
  const kinds = await inPage(
    window,
    urls =>
      Promise.all(
        (urls as string[]).map(url => {
          const frame = document.body.appendChild(document.createElement('iframe'))
          frame.src = url
          // Both frames post to the same window, so the source decides which promise a message
          // settles.
          return new Promise(resolve =>
            addEventListener('message', event => event.source === frame.contentWindow && resolve(event.data)),
          )
        }),
      ),
    sources,
  )
  expect(kinds).toEqual(['undefined', 'undefined'])
})

test('every response carries the given headers, and other origins are refused', async () => {
  const seen = await inPage(window, async () => {
    const ours = await fetch('/')
    const missing = await fetch('/missing.js')
    const image = (src: string) =>
      new Promise(resolve => {
        // The handlers may follow the source, because load and error events fire only after the
        // current script has run.
        const picture = Object.assign(new Image(), { src })
        picture.onload = () => resolve('loaded')
        picture.onerror = () => resolve('refused')
      })
    const pixel = 'R0lGODlhAQABAAAAACwAAAAAAQABAAA='
    const blob = new Blob([Uint8Array.from(atob(pixel), char => char.charCodeAt(0))])
    return {
      headers: ['content-type', 'x-test', 'content-security-policy'].map(name => ours.headers.get(name)),
      missing: [missing.status, missing.headers.get('x-test')],
      elsewhere: await fetch('https://example.com/').catch(() => 'refused'),
      images: await Promise.all([
        image(`data:image/gif;base64,${pixel}`),
        image(URL.createObjectURL(blob)),
        image('https://example.com/a.gif'),
      ]),
    }
  })
  expect(seen).toEqual({
    headers: ['text/html; charset=utf-8', 'ours', policy],
    missing: [404, 'ours'],
    elsewhere: 'refused',
    images: ['loaded', 'loaded', 'refused'],
  })
})

// The second column is what onLeave must receive: web and mail links that lead away are reported,
// while a new window and a jump within the page are not.
test.each([
  ['away', ['https://example.com/shop?a=1']],
  ['plain', ['http://example.com/']],
  ['mail', ['mailto:help@example.com']],
  ['window', []],
  ['inside', []],
])('the link "%s" does not navigate the window', async (id, left) => {
  await inPage(window, id => document.getElementById(id as string)?.click(), id)
  // Waits until a report caused by the click would have arrived; without it, the empty lists could
  // pass too early.
  await inPage(window, () => desktopApi.test.ask())
  expect(onLeave.mock.calls.flat()).toEqual(left)
  expect(await inPage(window, () => location.origin)).toBe(new URL(address).origin)
})

test('scripts can neither navigate away nor open a window', async () => {
  const opened = await inPage(window, () => {
    // Assigning an address doesn't stop the script, so the same run can also try to open a window.
    location.href = 'https://example.com/'
    // A refused window is null. The text is returned because a window object couldn't leave the
    // page as a value.
    return String(open('/'))
  })
  // messages are ordered: once this request is answered, the page's report has arrived
  await inPage(window, () => desktopApi.test.ask())
  expect(opened).toBe('null')
  expect(await inPage(window, () => document.title)).toBe('Page')
  expect(onLeave.mock.calls).toEqual([['https://example.com/']])
})

test('evaluate rejects with the message of the error in the page', async () => {
  // The pattern is anchored at both ends, so a prefix such as "Error: " or a stack behind the
  // message would fail the test.
  await expect(window.evaluate('Promise.reject(new Error("no such thing"))')).rejects.toThrow(
    /^no such thing$/,
  )
})
