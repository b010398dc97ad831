/*
 * Sends requests to one shared test workspace and checks the status, error text and headers that
 * come back. `beforeAll` writes a small folder of screens and opens the workspace on it;
 * `afterAll` stops the workspace before it removes the folder. The cases go from requests refused
 * for their target or headers, through served files and bad bodies, to calls refused for their
 * channel, session or permission.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { toIpcError } from '#main/runtime/index.ts'
import { PASSWORD } from '#main/testing/test-staff.ts'
import { ORIGIN, openTestWorkspace } from '#main/testing/web-workspace.ts'
import { WebServer } from './web-server.ts'

type Workspace = Awaited<ReturnType<typeof openTestWorkspace>>

const MINUTE_MS = 60_000
const CLOSED = 'هذه العملية غير متاحة عبر المتصفح.'
const TOO_MANY = 'محاولات دخول كثيرة. حاول بعد 15 دقيقة.'
/**
 * What a call from the screens carries. The 403 rows below spoil one of these three headers at a
 * time and leave the others intact.
 */
const fromPage = { origin: ORIGIN, 'x-kolvenpos-request': '1', 'content-type': 'application/json' }
const clock = { now: Date.parse('2027-03-01T09:00:00Z') }

let folder: string
let workspace: Workspace

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'workspace-'))
  const rendererDir = join(folder, 'screens')
  mkdirSync(join(rendererDir, 'assets'), { recursive: true })
  writeFileSync(join(rendererDir, 'index.html'), '<title>screens</title>')
  writeFileSync(join(rendererDir, 'assets', 'till é.js'), 'open()')
  // Lies beside `screens`, and its name begins with that folder's name, so comparing paths by
  // their leading text alone would take it for a file inside.
  writeFileSync(join(folder, 'screens-secret.txt'), 'secret')
  const staff = { owner: 'administrator', cashier: 'cashier' }
  workspace = await openTestWorkspace({ staff, rendererDir, now: () => clock.now })
})
afterAll(async () => {
  await workspace.stop()
  rmSync(folder, { recursive: true })
})

/**
 * The default is evaluated at each call, when `beforeAll` has already set `workspace`. A failed
 * sign-in ends the test here and not in some later assertion.
 */
const signedIn = async (username: string, { openBrowser } = workspace) => {
  const browser = openBrowser(`${username}'s house`)
  expect(await browser.call('auth:login', { username, password: PASSWORD })).toMatchObject([200, {}])
  return browser
}

// The rows are an empty text, plain http, a trailing slash, a path and a missing scheme; the
// constructor itself has to throw for each.
test.each(['', 'http://shop.example', 'https://shop.example/', 'https://shop.example/t', 'shop.example'])(
  'the origin %j is refused',
  origin => {
    const { router } = workspace
    const inputs = { origin, rendererDir: folder, router, getUser: () => null, log: () => {} }
    expect(() => new WebServer(inputs)).toThrow()
  },
)

// a POST here never sends its body, so each of these is refused without it
test.each([
  [421, 'WRONG_HOST', { method: 'POST', target: '/api/invoke', headers: { ...fromPage, host: 'evil.example' } }],
  [421, 'WRONG_HOST', { headers: { host: '127.0.0.1' } }],
  [405, 'METHOD_NOT_ALLOWED', { target: '/api/invoke', headers: fromPage }],
  [405, 'METHOD_NOT_ALLOWED', { method: 'POST', target: '/api/invoke?a=1', headers: fromPage }],
  [403, 'FORBIDDEN', { method: 'POST', target: '/api/invoke', headers: { ...fromPage, origin: 'null' } }],
  [403, 'FORBIDDEN', { method: 'POST', target: '/api/invoke', headers: { ...fromPage, 'x-kolvenpos-request': '' } }],
  [403, 'FORBIDDEN', { method: 'POST', target: '/api/invoke', headers: { ...fromPage, 'content-type': 'text/plain' } }],
  [404, 'NOT_FOUND', { target: '/../screens-secret.txt' }],
  [404, 'NOT_FOUND', { target: '/..%2fscreens-secret.txt' }],
  [404, 'NOT_FOUND', { target: '/%2e%2e/screens-secret.txt' }],
  [404, 'NOT_FOUND', { target: '/assets' }],
  [404, 'NOT_FOUND', { target: '/assets/none.js' }],
  [404, 'NOT_FOUND', { target: '/%00' }],
  [404, 'NOT_FOUND', { target: '/%' }],
])('answers %i %s to %j', async (status, error, sending) => {
  const answer = await workspace.send(sending)
  expect([answer.status, await answer.json()]).toEqual([status, { error }])
  // Refusals must carry this header too, whichever check turned the request down.
  expect(answer.headers.get('x-frame-options')).toBe('DENY')
})

test('serves the screens with their policy', async () => {
  const page = await workspace.send({ target: '/?lang=ar' })
  expect([page.status, await page.text()]).toEqual([200, '<title>screens</title>'])
  expect(page.headers.get('content-type')).toBe('text/html; charset=utf-8')
  expect(page.headers.get('content-security-policy')).toContain("script-src 'self';")
  expect(page.headers.get('x-content-type-options')).toBe('nosniff')

  // `%20` and `%C3%A9` stand for the space and the `é` in the file's name, so the file is found
  // only if the path is decoded. HEAD brings the type but an empty body.
  const script = await workspace.send({ method: 'HEAD', target: '/assets/till%20%C3%A9.js' })
  expect([script.status, script.headers.get('content-type'), await script.text()]).toEqual([200, 'text/javascript', ''])
})

// The last body is 31,457,281 spaces, one byte over the limit. It must fail for its length with
// 413, not as bad JSON with 400.
test.each([
  ['not JSON', '{', 400, 'BAD_REQUEST'],
  ['no arguments', '{"channel":"auth:me"}', 400, 'BAD_REQUEST'],
  ['eleven arguments', JSON.stringify({ channel: 'auth:me', args: Array(11).fill(1) }), 400, 'BAD_REQUEST'],
  ['over 30 MiB', Buffer.alloc(30 * 1024 * 1024 + 1, ' '), 413, 'BODY_TOO_LARGE'],
])('refuses a body that is %s', async (_, body, status, error) => {
  const answer = await workspace.openBrowser().post(body, fromPage)
  expect([answer.status, await answer.json()]).toEqual([status, { error }])
})

// The order of the checks shows in the strangers' rows: a closed channel gives 403 and a channel
// without a handler 404, both without asking for a session; only then comes 401.
test.each([
  [null, 'sync:now', 403, CLOSED],
  [null, 'products:export', 403, CLOSED],
  [null, 'sales:complete', 404, 'NOT_FOUND'], // no sales here
  [null, 'users:list', 401, 'AUTH_SESSION_EXPIRED'],
  ['cashier', 'zatca:onboard', 403, 'AUTH_FORBIDDEN'],
  ['cashier', 'diagnostics:get', 403, 'AUTH_FORBIDDEN'],
])('%s calling %s is answered %i %s', async (username, channel, status, error) => {
  const browser = username ? await signedIn(username) : workspace.openBrowser()
  expect(await browser.call(channel)).toEqual([status, { error }])
})
