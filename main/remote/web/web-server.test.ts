/*
 * Tests the web server from outside, through HTTP requests and raw sockets, on one shared
 * workspace. The order of the tests matters, because handlers registered on its router stay for
 * later tests, sign-ins add up in the throttle, and the clock is advanced only in the last test.
 * An earlier one expects the exact time 09:00:00.
 */
import { once } from 'node:events'
import { mkdirSync, writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { setTimeout as sleep } from 'node:timers/promises'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { currentWebRequest, type WebRequestContext } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { PASSWORD } from '#main/testing/test-staff.ts'
import { ORIGIN, openTestWorkspace } from '#main/testing/web-workspace.ts'
import { WebServer } from './web-server.ts'

const MINUTE_MS = 60_000
const KB = 1024
const MB = 1024 * KB
const fromScreens = { origin: ORIGIN, 'x-kolvenpos-request': '1', 'content-type': 'application/json' }
const clock = testClock()
const folder = temporaryFolder()
const rendererDir = join(folder, 'screens')

let workspace: Awaited<ReturnType<typeof openTestWorkspace>>

beforeAll(async () => {
  mkdirSync(join(rendererDir, 'assets'), { recursive: true })
  writeFileSync(join(rendererDir, 'index.html'), '<title>screens</title>')
  // The space and the `é` have to be escaped in a request, so the HEAD test finds this file only
  // if the server decodes the path.
  writeFileSync(join(rendererDir, 'assets', 'till é.js'), 'open()')
  writeFileSync(join(folder, 'screens-secret.txt'), 'secret')
  const staff = { owner: 'administrator', cashier: 'cashier' }
  workspace = await openTestWorkspace({ staff, rendererDir })
})
afterAll(async () => {
  await workspace.stop()
  clock[Symbol.dispose]()
})

/**
 * The text takes the place of an address: the throttle counts sign-ins by it and the device label
 * repeats it. Each user signs in here three times in all before the clock is advanced, well below
 * the ten that are admitted.
 */
async function signedIn(username: string) {
  const browser = workspace.openBrowser(`address of ${username}`)
  expect(await browser.call('auth:login', { username, password: PASSWORD })).toMatchObject([200, {}])
  return browser
}

test.each(['', 'http://shop.example', 'https://shop.example/', 'https://shop.example/t', 'shop.example'])(
  'the origin "%s" is refused',
  origin => {
    const inputs = { origin, rendererDir, router: workspace.router, getUser: () => null, log: () => {} }
    expect(() => new WebServer(inputs)).toThrow()
  },
)

// no body is ever sent here, so each is refused without it
test.each([
  ['/api/invoke', { host: 'evil.example' }, 421, 'WRONG_HOST'],
  ['/api/invoke?a=1', {}, 405, 'METHOD_NOT_ALLOWED'],
  ['/api/invoke', { origin: 'https://evil.example' }, 403, 'FORBIDDEN'],
  ['/api/invoke', { 'x-kolvenpos-request': '' }, 403, 'FORBIDDEN'],
  ['/api/invoke', { 'content-type': 'text/plain' }, 403, 'FORBIDDEN'],
])('POST %s with %j: %i %s', async (target, headers, status, error) => {
  // The row's headers are spread last and so replace the good ones; each row is wrong in a single
  // respect.
  const answer = await workspace.send({ method: 'POST', target, headers: { ...fromScreens, ...headers } })
  expect([answer.status, await answer.json()]).toEqual([status, { error }])
})

// The last three rows could make a server throw instead of answering: `%00` decodes to a null
// byte, which Node's file functions reject, `/%` is a broken escape, and `//` has no host to
// parse. All must end as a plain 404.
test.each([
  ['/api/invoke', 405, 'METHOD_NOT_ALLOWED'],
  ['/../screens-secret.txt', 404, 'NOT_FOUND'],
  ['/..%2fscreens-secret.txt', 404, 'NOT_FOUND'],
  ['/assets', 404, 'NOT_FOUND'],
  ['/assets/none.js', 404, 'NOT_FOUND'],
  ['/%00', 404, 'NOT_FOUND'],
  ['/%', 404, 'NOT_FOUND'],
  ['//', 404, 'NOT_FOUND'],
])('GET %s: %i %s', async (target, status, error) => {
  const answer = await workspace.send({ target })
  expect([answer.status, await answer.json()]).toEqual([status, { error }])
  expect(answer.headers.get('x-frame-options')).toBe('DENY')
})

test('serves the screens with their policy', async () => {
  const page = await workspace.send({ target: '/?lang=ar' })
  expect([page.status, await page.text()]).toEqual([200, '<title>screens</title>'])
  expect(Object.fromEntries(page.headers)).toMatchObject({
    'content-type': 'text/html; charset=utf-8',
    'content-security-policy': expect.stringContaining("script-src 'self';"),
    'cache-control': 'no-cache',
    'x-content-type-options': 'nosniff',
  })

  const script = await workspace.send({ method: 'HEAD', target: '/assets/till%20%C3%A9.js' })
  expect([script.headers.get('content-type'), await script.text()]).toEqual(['text/javascript', ''])
})

test.each(['GET / HTTP/1.1', 'GET /?a HTTP/1.1\r\nexpect: all'])(
  'a client that waits for each answer is served on one connection, one that sends ahead is cut off: %j',
  async start => {
    const request = `${start}\r\nhost: ${new URL(ORIGIN).host}\r\n\r\n`
    // A raw socket, since `fetch` can't be told to send requests ahead. The empty listener is
    // needed because a connection that is cut may end in a reset, and an `error` event that nobody
    // listens to is thrown.
    const client = connect(workspace.port, '127.0.0.1')
      .setEncoding('utf8')
      .on('error', () => {})
    let answers = ''
    client.on('data', text => {
      answers += text
    })
    for (let answered = 1; answered <= 3; answered++) {
      client.write(request)
      // Matches the page's text followed by the zero-length chunk that ends a chunked body.
      // Waiting for it means that the next request leaves only after the whole answer is in, so
      // the loop never sends ahead.
      await expect.poll(() => answers.match(/screens<.*\s+0\s+/g)).toHaveLength(answered)
    }
    client.write(request.repeat(3))
    await once(client, 'close')
    // The loop has collected three answers, so fewer than six means that at least one of the three
    // requests sent together got none.
    expect(answers.match(/^HTTP/gm)?.length).toBeLessThan(6)
  },
)

test.each([
  ['{', 400, 'BAD_REQUEST'],
  ['{"channel":"auth:me"}', 400, 'BAD_REQUEST'],
  [JSON.stringify({ channel: 'auth:me', args: Array(11).fill(1) }), 400, 'BAD_REQUEST'],
])('the body %.60s: %i %s', async (body, status, error) => {
  const answer = await workspace.openBrowser().post(body, fromScreens)
  expect([answer.status, await answer.json()]).toEqual([status, { error }])
})

test('a body may be 64 KB without a valid session, and 30 MB with one', async () => {
  // Spaces after the JSON are valid, so the call parses at any size and the length alone decides.
  const ofSize = (bytes: number) => '{"channel":"auth:me","args":[]}'.padEnd(bytes)
  const browser = await signedIn('cashier')
  // Each size goes out twice, with its length announced and in chunks. A chunked body has no
  // `content-length`, so its limit can only be enforced by counting while reading.
  const statusesOf = async (bytes: number) => [
    (await browser.post(ofSize(bytes), fromScreens)).status,
    (await browser.post(ofSize(bytes), { ...fromScreens, 'transfer-encoding': 'chunked' })).status,
  ]
  expect(await statusesOf(30 * MB)).toEqual([200, 200])
  expect(await statusesOf(30 * MB + 1)).toEqual([413, 413])

  // Kept from before the sign-out, to send the token again once its session has ended.
  const { cookie } = browser
  await browser.call('auth:logout')
  expect(await statusesOf(64 * KB)).toEqual([200, 200])
  expect(await statusesOf(64 * KB + 1)).toEqual([413, 413])
  // the cookie of an ended session counts for nothing, and the answer doesn't wait for the body
  const headers = { ...fromScreens, cookie, 'content-length': String(MB) }
  const answer = await workspace.send({ method: 'POST', target: '/api/invoke', headers })
  expect([answer.status, await answer.json()]).toEqual([413, { error: 'BODY_TOO_LARGE' }])
})

// Without a session 10 MB is far over the 64 KB limit, so the server refuses while the client is
// still writing. Closing the socket at once could cause a reset that discards the answer on its
// way.
test('a refusal arrives before the connection closes, however much is still being sent', async () => {
  const client = connect(workspace.port, '127.0.0.1')
  const headers = Object.entries({ host: new URL(ORIGIN).host, ...fromScreens, connection: 'close' })
  client.write(`POST /api/invoke HTTP/1.1\r\n${headers.map(field => `${field.join(': ')}\r\n`).join('')}`)
  client.write(`content-length: ${10 * MB}\r\n\r\n`)
  client.end(Buffer.alloc(10 * MB))
  // The `s` flag lets the dot run across the header lines, and `$` demands that the answer arrives
  // to its last byte.
  expect(await text(client)).toMatch(/^HTTP\/1.1 413 .*BODY_TOO_LARGE"}$/s)
})

// The limits are 32 levels and 250,000 values. In the second row each `{},` counts twice, for its
// bracket and its comma: 125,000 × 2 = 250,000, and the surrounding call goes past the limit. The
// third row's text is one escaped backslash; a scan that took its closing quote for an escaped one
// would miss the nesting. The row of many rows comes to about 50,000 values.
test.each([
  ['nested too deeply', `${'['.repeat(31)}${']'.repeat(31)}`, 400],
  ['of too many values', `[${'{},'.repeat(125_000)}0]`, 400],
  ['nested behind a text that ends in a backslash', `["\\\\",${'['.repeat(31)}${']'.repeat(31)}]`, 400],
  ['of many rows', JSON.stringify(Array(10_000).fill({ sku: 'A', barcodes: ['1', '2'] })), 200],
  ['with brackets, commas and quotes in a text', JSON.stringify('"[{,'.repeat(300_000)), 200],
])('a signed-in browser sends a payload %s', async (name, payload, status) => {
  const browser = workspace.openBrowser(name)
  // The session is needed for size: the last payload is about 1.5 million bytes, which would
  // otherwise be refused with 413.
  await browser.call('auth:login', { username: 'cashier', password: PASSWORD })
  // The call adds two levels of its own, the object and `args`, so 31 brackets make 33.
  const answer = await browser.post(`{"channel":"auth:me","args":[${payload}]}`, fromScreens)
  expect(answer.status).toBe(status)
})

test('a call needs an open channel, a handler, a session and sometimes a permission', async () => {
  workspace.router.handle('zatca:queue', () => 'secret', ['zatca.view'])
  workspace.router.handle('zatca:onboard', () => 'secret', ['zatca.manage'])
  workspace.router.handle('diagnostics:get', () => 'secret', ['settings.read'])
  const stranger = workspace.openBrowser()
  const closed = { error: 'هذه العملية غير متاحة عبر المتصفح.' }
  expect(await stranger.call('sync:now')).toEqual([403, closed])
  // Relies on the shared workspace having no handler for this channel. The answer is 404 and not
  // 401, as the handler is looked for before the session.
  expect(await stranger.call('sales:complete')).toEqual([404, { error: 'NOT_FOUND' }])
  expect(await stranger.call('users:list')).toEqual([401, { error: 'AUTH_SESSION_EXPIRED' }])

  const cashier = await signedIn('cashier')
  expect(await cashier.call('zatca:queue')).toEqual([403, { error: 'AUTH_FORBIDDEN' }])
  expect(await cashier.call('zatca:onboard')).toEqual([403, { error: 'AUTH_FORBIDDEN' }])
  expect(await cashier.call('diagnostics:get')).toEqual([403, { error: 'AUTH_FORBIDDEN' }])

  const owner = await signedIn('owner')
  expect(await owner.call('zatca:onboard')).toEqual([200, { result: 'secret' }])
  // The handler registered above would return `secret`; the empty list shows that it wasn't run.
  expect(await owner.call('diagnostics:get')).toEqual([200, { result: [] }])
})

test('server paths and internal errors never reach a browser', async () => {
  const { router, openBrowser, warnings } = workspace
  // Both the extra `filePath` and the handler's own `message` have to be missing from the answer
  // below.
  router.handle('database:status', () => ({ state: 'connected', filePath: '/srv/shop.db', message: '/srv' }))
  router.handle('shifts:status', () => {
    throw new Error('/srv/shop.db is locked')
  })
  const stranger = openBrowser()
  expect(await stranger.call('auth:bootstrap:status')).toEqual([200, { result: { required: false } }])
  expect(await stranger.call('database:status')).toEqual([
    200,
    {
      result: {
        state: 'connected',
        database: 'sqlite',
        message: 'Cloud workspace',
        pathLabel: 'cloud',
        checkedAt: '2027-03-01T09:00:00.000Z',
      },
    },
  ])
  const owner = await signedIn('owner')
  const failed = { error: 'تعذر إتمام العملية. تحقق من البيانات وحاول مجددًا.' }
  expect(await owner.call('shifts:status')).toEqual([400, failed])
  expect(warnings).toContain('Cloud action failed: shifts:status')
})

test('a sign-in sets the cookie, a sign-out clears it', async () => {
  const browser = workspace.openBrowser()
  const cookiesOf = async (channel: string, payload?: object) => {
    const answer = await browser.post(
      JSON.stringify({ channel, args: payload ? [payload] : [] }),
      fromScreens,
    )
    return answer.headers.getSetCookie()
  }
  const attributes = 'Path=/; HttpOnly; Secure; SameSite=Strict; Max-Age='
  // The token is 43 characters long, and 50,400 seconds are 14 hours.
  expect(await cookiesOf('auth:login', { username: 'owner', password: PASSWORD })).toEqual([
    expect.stringMatching(new RegExp(`^__Host-kolven_session=[\\w-]{43}; ${attributes}50400$`)),
  ])
  const { cookie } = browser
  // A token one character short, one too long, and a cookie whose name merely ends like the right
  // one: none may count as a session.
  for (const spoilt of [cookie.slice(0, -1), `${cookie}A`, `x${cookie}`]) {
    browser.cookie = spoilt
    expect(await browser.call('users:list', {})).toMatchObject([401, {}])
  }
  browser.cookie = `theme=dark; ${cookie}; lang=ar`
  // The total of 2 is the owner and the cashier from `beforeAll`.
  expect(await browser.call('users:list', {})).toMatchObject([200, { result: { total: 2 } }])
  expect(await cookiesOf('auth:logout')).toEqual([`__Host-kolven_session=; ${attributes}0`])
})

test('a workspace below a path has a cookie of its own', async () => {
  // Stopped at the end of this test, since `afterAll` knows only the shared workspace.
  const below = await openTestWorkspace({ cookiePath: '/t/shop/' })
  const browser = below.openBrowser()
  await browser.call('auth:login', { username: 'owner', password: PASSWORD })
  expect(browser.cookie).toMatch(/^__Secure-kolven_session=/)
  expect(await browser.call('auth:me')).toMatchObject([200, { result: { username: 'owner' } }])
  await below.stop()
})

test('browsers that call at once each act for their own user', async () => {
  const contexts: (WebRequestContext | undefined)[] = []
  const all = Promise.withResolvers<void>()
  workspace.router.handle('shifts:current', async call => {
    // `push` returns the new length, so the second call releases both. Neither can finish before
    // the other has started.
    if (contexts.push(currentWebRequest()) === 2) all.resolve()
    await all.promise
    // The user and the label are read after this pause, when both calls have been resumed; a
    // context kept in one shared variable would give both browsers the same user.
    await sleep(5)
    return [call.actor()?.username, currentWebRequest()?.deviceLabel]
  })
  const browsers = [await signedIn('owner'), await signedIn('cashier')]
  expect(await Promise.all(browsers.map(browser => browser.call('shifts:current')))).toEqual([
    [200, { result: ['owner', 'browser address of owner'] }],
    [200, { result: ['cashier', 'browser address of cashier'] }],
  ])
  // The answer has long been sent, and Node throws when a header is set after that, so `write` has
  // to notice it first.
  contexts[0]?.setSessionToken('too late') // must not throw
})

test('the eleventh sign-in within a quarter of an hour has to wait', async () => {
  const tooMany = { error: 'محاولات دخول كثيرة. حاول بعد 15 دقيقة.' }
  const browser = workspace.openBrowser('198.51.100.1')
  // An empty payload can't sign in, so 400 means that the throttle let the attempt through, and
  // 429 that it didn't.
  const signIn = async () => (await browser.call('auth:login', {}))[0]
  for (let attempt = 1; attempt <= 10; attempt++) {
    expect(await signIn()).toBe(400)
    await clock.advance(MINUTE_MS)
  }
  expect(await browser.call('auth:login', {})).toEqual([429, tooMany])
  expect(await workspace.openBrowser('198.51.100.2').call('auth:login', {})).toMatchObject([400, {}])
  await clock.advance(5 * MINUTE_MS) // the first attempt is 15 minutes old
  // The ten attempts fell on minutes 0 to 9 and the refused one on minute 10. At minute 15 nine
  // still count, so this one is admitted; had the refusal been counted, there would be ten.
  expect(await signIn()).toBe(400)
})
