/*
 * Tests the browser's transport, first against a real service process in a test workspace and then
 * against made-up answers from `fetch`. The first test installs the API and walks one user from
 * signing in to signing out. The later ones call `invoke` directly to see which failures are
 * retried, which text a lost request ends with, and when the page hears that the session has
 * ended. They share the two mocks and the stubbed page, so each sets its own `fetch` behaviour.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { ChannelEntry } from '#contract/channel.ts'
import { channels, rowOf } from '#contract/channels.ts'
import { webFailures } from '#contract/messages/web-failures.ts'
import { PASSWORD } from '#main/testing/test-staff.ts'
import { openTestWorkspace } from '#main/testing/web-workspace.ts'
import { toAuthError } from './boundary-errors.ts'
import { ipcClient } from './ipc-client.ts'
import { installWebDesktopApi } from './web-desktop-api.ts'
import { invoke } from './web-transport.ts'

let workspace: Awaited<ReturnType<typeof openTestWorkspace>>
const signedOut = vi.fn()
const fetching = vi.fn()

beforeAll(async () => {
  // The cookie's path matches the folder of the page's base address below, under which the
  // requests are sent.
  workspace = await openTestWorkspace({ cookiePath: '/t/shop/' })
  const page = new EventTarget()
  page.addEventListener('kolven:signed-out', signedOut)
  vi.stubGlobal('window', page)
  vi.stubGlobal('document', { baseURI: 'https://shop.example/t/shop/index.html' })
  vi.stubGlobal('fetch', fetching)
})
// `void` keeps the mock from being returned: Vitest would call a returned function as clean-up
// after the test.
beforeEach(() => void signedOut.mockClear())
afterAll(() => workspace.stop())

test('the screens of a browser reach the service process as its user', async () => {
  const browser = workspace.openBrowser()
  fetching.mockImplementation((url: URL, { body, headers }) => {
    expect(url.href).toBe('https://shop.example/t/shop/api/invoke')
    return browser.post(body, headers)
  })
  // The client looks the API up at each call, so the same object fails here and works once the API
  // is installed.
  await expect(ipcClient.auth.me()).rejects.toThrow('Secure desktop bridge is unavailable')
  expect(fetching).not.toHaveBeenCalled()

  installWebDesktopApi()
  expect(await ipcClient.auth.me()).toBeNull()
  await ipcClient.auth.login({ username: ' owner ', password: PASSWORD })
  expect(await ipcClient.auth.me()).toMatchObject({ username: 'owner' })

  // `catch` passes the failure alone, so the direction stays 'ltr' and the message is English.
  const lost = await ipcClient.users.disable('nobody').catch(toAuthError)
  expect(lost).toEqual({ code: 'AUTH_NOT_FOUND', message: 'The requested user was not found.' })

  // The handler wraps whatever payload it gets, which separates undefined from null. JSON would
  // turn an undefined entry of a list into null, so the transport has to leave it out.
  workspace.router.handle('zatca:monitor', ({ payload }) => (payload === undefined ? undefined : [payload]))
  expect(await ipcClient.zatca.monitor(undefined as never)).toBeNull()
  expect(await ipcClient.zatca.monitor(null as never)).toEqual([null])
  // Five of these make 35,000,000 characters, which must end in an advice the user can follow.
  const paper = { fileName: 'a.pdf', mimeType: 'application/pdf', dataBase64: 'A'.repeat(7_000_000) } as const
  expect(
    await ipcClient.suppliers.create({ name: 'A', attachments: Array(5).fill(paper) }).catch(toAuthError),
  ).toMatchObject({ code: 'VALIDATION_FAILED', message: expect.stringContaining('fewer or smaller files') })

  await ipcClient.auth.logout()
  // Signing out on purpose isn't announced; only the next request without a session is.
  expect(signedOut).not.toHaveBeenCalled()
  await expect(ipcClient.roles.list()).rejects.toThrow('AUTH_SESSION_EXPIRED')
  expect(signedOut).toHaveBeenCalledOnce()
  // Without a session even 100,000 characters are refused for their size, and the page must still
  // hear that it is signed out, hence the second event.
  await expect(ipcClient.zatca.monitor({ search: 'x'.repeat(100_000) })).rejects.toThrow('BODY_TOO_LARGE')
  expect(signedOut).toHaveBeenCalledTimes(2)
})

/**
 * Stands for an answer whose headers arrive but whose body fails while it is read.
 */
const brokenOff = new ReadableStream({ pull: stream => stream.error(new TypeError('terminated')) })
const unreachable = () => {
  throw new TypeError('fetch failed')
}
/**
 * Matches the text that tells the user to check the invoices before repeating, as a lost write may
 * have been carried out. A lost reading gets the plain advice to try again.
 */
const lostWrite = /والفواتير/
const send = (channel: string) => invoke(rowOf(channel) as ChannelEntry)
const lostRead = /^تعذر الاتصال بالخادم\. تحقق من الاتصال وحاول مجددًا\.$/

// The last number counts the signed-out events. The same 401 is silent for 'auth:restore', which
// merely asks whether there is a session, but is announced for 'sales:get'.
test.each<[string, string, () => Response, RegExp, number]>([
  ['an unreachable server', 'users:disable', unreachable, lostWrite, 0],
  ['an answer that breaks off', 'users:disable', () => new Response(brokenOff), lostWrite, 0],
  ['a lost reading', 'sales:list-invoices', unreachable, lostRead, 0],
  ['a page in place of an answer', 'sales:get', () => new Response('<html>', { status: 502 }), /JSON/, 0],
  ['a failure without a text', 'sales:get', () => Response.json({}, { status: 500 }), /^HTTP 500$/, 0],
  ['no session yet', 'auth:restore', () => Response.json({ error: 'NO' }, { status: 401 }), /^NO$/, 0],
  ['a session that has ended', 'sales:get', () => Response.json({ error: 'NO' }, { status: 401 }), /^NO$/, 1],
])('%s', async (_, channel, answer, message, events) => {
  fetching.mockImplementation(async () => answer())
  await expect(send(channel)).rejects.toThrow(message)
  expect(signedOut).toHaveBeenCalledTimes(events)
})

test('a request with a key is sent again until it is answered, and at last says that it may be repeated', async () => {
  vi.useFakeTimers()
  const bodies = new Set<string>()
  const answers = [unreachable, () => new Response(brokenOff), () => new Response('<html>', { status: 502 })]
  // A set keeps one copy of equal bodies, so its single entry at the end proves that all four
  // sendings were identical, key included. Once the three failures are used up, the answer is 7.
  fetching.mockImplementation(async (_: URL, { body }: { body: string }) => {
    bodies.add(body)
    return (answers.shift() ?? (() => Response.json({ result: 7 })))()
  })
  // Not awaited yet: the pauses between the attempts pass only when the fake clock is run.
  const answer = invoke(channels.cashOpen, { openingBalance: 1 }, 'key')
  await vi.runAllTimersAsync()
  expect(await answer).toBe(7)
  expect([...bodies]).toEqual([
    JSON.stringify({ channel: 'cash:open', args: [{ openingBalance: 1 }], key: 'key' }),
  ])

  fetching.mockImplementation(unreachable)
  // The expectation is attached before the clock runs, or the rejection would come while nobody
  // handles it.
  const silence = expect(invoke(channels.cashOpen, {}, 'key')).rejects.toThrow(webFailures.unansweredYet.ar)
  await vi.runAllTimersAsync()
  await silence

  // the session has ended since: that doesn't say what became of the first sending
  answers.push(unreachable, () => Response.json({ error: 'NO' }, { status: 401 }))
  fetching.mockImplementation(async () => answers.shift()?.())
  // Here the key travels inside the payload and not as a third argument, and the request is sent
  // again all the same.
  const purchase = invoke(channels.purchasesComplete, { requestKey: 'key' })
  const refused = expect(purchase).rejects.toThrow(webFailures.unansweredYet.ar)
  await vi.runAllTimersAsync()
  await refused
  vi.useRealTimers()
})

test('a silent server is asked again for a look-up, but not hurried with a report', async () => {
  vi.useFakeTimers()
  // Never answers and settles only when its signal is aborted, as a real `fetch` would, so it ends
  // only if the transport sets a limit itself.
  const silence = (_: URL, { signal }: RequestInit) =>
    new Promise<never>((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)))
  const after = <Value>(ms: number, value: Value) =>
    new Promise<Value>(resolve => setTimeout(resolve, ms, value))
  const lookUp = () => invoke(channels.productsFindByBarcode, '6281000000017')

  fetching.mockImplementationOnce(silence).mockImplementation(async () => Response.json({ result: 7 }))
  const found = lookUp()
  // Four seconds must be enough to give up on the silent attempt and get the second one answered.
  await vi.advanceTimersByTimeAsync(4000)
  expect(await found).toBe(7)

  // the connection is back half a second later
  const back = performance.now() + 500
  // Depends on `performance.now` moving with the fake clock; otherwise the server would stay
  // unreachable however far the timers advance.
  fetching.mockImplementation(async () =>
    performance.now() < back ? unreachable() : Response.json({ result: 7 }),
  )
  const foundLater = lookUp()
  await vi.advanceTimersByTimeAsync(1000)
  expect(await foundLater).toBe(7)

  fetching.mockImplementation(silence)
  const lost = expect(lookUp()).rejects.toThrow(lostRead)
  // Repeating has an end: within ten seconds of silence the look-up must fail with the text for a
  // lost reading.
  await vi.advanceTimersByTimeAsync(10_000)
  await lost

  // Answers after two minutes, far beyond the look-up's limit, and the report must still wait for
  // it.
  fetching.mockImplementation(() => after(120_000, Response.json({ result: 8 })))
  const report = invoke(channels.salesListInvoices)
  await vi.advanceTimersByTimeAsync(120_000)
  expect(await report).toBe(8)

  // a long list over a slow line
  const parts = [...'{"result":[1,2,3]}']
  const slowly = new ReadableStream<Uint8Array>({
    // The stream waits for each `pull` to finish, so the 18 characters arrive in order, one a
    // second. That is longer than a silent look-up is given, but data that keeps coming mustn't be
    // cut off.
    async pull(stream) {
      const part = await after(1000, parts.shift())
      if (part) stream.enqueue(new TextEncoder().encode(part))
      else stream.close()
    },
  })
  fetching.mockImplementation(async () => new Response(slowly))
  const list = invoke(channels.customersList, {})
  await vi.runAllTimersAsync()
  expect(await list).toEqual([1, 2, 3])
  vi.useRealTimers()
})
