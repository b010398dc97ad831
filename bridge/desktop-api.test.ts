/*
 * Checks the API that `createDesktopApi` builds from the channel table, with a recording `invoke`
 * in place of a host. A call goes through the request check, then to `invoke`, and its answer
 * through the result check, so the tests look at both what was sent and what was handed back.
 * Refused requests must leave the list of sent ones empty.
 */
import { expect, test, vi } from 'vitest'
import { channels } from '#contract/channels.ts'
import type { DesktopApi } from '#contract/desktop-api.ts'
import { createDesktopApi } from './desktop-api.ts'

/** A desktop API that returns `answer` for every request, and the list of requests sent. */
function apiAnswering(answer?: unknown) {
  // The mock's call list is handed out as `sent`: one array for each request, the channel first
  // and then the payload, if there is one.
  const invoke = vi.fn(async (..._request: unknown[]) => answer)
  // Makes a new function at each call, so that the last test can tell by identity that the
  // unsubscriber is passed on.
  const subscribe = vi.fn(() => () => {})
  return {
    api: createDesktopApi((row, ...args) => invoke(row.channel, ...args), subscribe),
    sent: invoke.mock.calls,
    subscribe,
  }
}

test('has a member for every channel and says whether it is isolated', () => {
  const { api } = apiAnswering()
  const members = Object.entries(api).flatMap(([group, one]) =>
    Object.keys(one).map(name => `${group}.${name}`),
  )
  // Sorted, since order doesn't matter. Two channels with the same `api` name would fail here: the
  // table lists the name twice, the built object once.
  expect(members.sort()).toEqual(
    [...Object.values(channels).map(row => row.api), 'security.contextIsolation'].sort(),
  )
  expect(api.security.contextIsolation).toBe(true)
})

// The answers are chosen to show the conversion: 7 becomes '7', 'x' is dropped, and an absent user
// becomes null. The id 'a b' is sent as it is, and the refusal comes only from the answer {}. ' g1
// ' is trimmed by its schema, while the barcode ' 1 ' keeps its spaces.
test.each<
  [string, (api: DesktopApi) => Promise<unknown>, sent: unknown[], answer: unknown, handedBack: unknown]
>([
  ['no payload', api => api.app.getVersion(), ['app:version'], 7, '7'],
  ['nothing back', api => api.auth.logout(), ['auth:logout'], 'x', undefined],
  ['nobody', api => api.auth.me(), ['auth:me'], undefined, null],
  [
    'an unchecked id',
    api => api.sales.get('a b').catch(() => 'refused'),
    ['sales:get', 'a b'],
    {},
    'refused',
  ],
  ['any text', api => api.products.findByBarcode(' 1 '), ['products:find-by-barcode', ' 1 '], null, null],
  ['anything', api => api.zatca.monitor([1] as never), ['zatca:monitor', [1]], { a: 1 }, { a: 1 }],
  ['a default', api => api.printing.testPrint(), ['printing:test-print', {}], undefined, { ok: true }],
  [
    'named arguments',
    api => api.modifiers.setProductGroups('p1', [' g1 ']),
    ['modifiers:set-product-groups', { productId: 'p1', groupIds: ['g1'] }],
    undefined,
    { ok: true },
  ],
  [
    'a list of ids',
    api => api.inventory.expiredOnly(['p 1']),
    ['inventory:expired-only', ['p 1']],
    ['p 1'],
    ['p 1'],
  ],
])('sends and hands back %s', async (_, call, request, answer, handedBack) => {
  const { api, sent } = apiAnswering(answer)
  expect(await call(api)).toEqual(handedBack)
  // The outer list has one entry, so a second request would fail the test too.
  expect(sent).toEqual([request])
})

test('strips unknown fields, and fills in the default file format', async () => {
  const { api, sent } = apiAnswering({})
  const extra = { name: 'Noura', vip: true }
  await expect(api.customers.create(extra)).rejects.toThrow() // {} is no customer
  await expect(api.products.downloadImportTemplate()).rejects.toThrow()
  // Both calls reject because of their answers, which are checked after sending, so both requests
  // are still recorded.
  expect(sent).toEqual([
    ['customers:create', expect.not.objectContaining({ vip: true })],
    ['products:import-template', { format: 'xlsx' }],
  ])
})

// The check throws inside an async function, so the caller gets a rejected promise, not an
// exception at the call.
test.each<[string, (api: DesktopApi) => Promise<unknown>, message: RegExp]>([
  ['a spoilt id', api => api.products.disable('a b'), /Invalid id/],
  ['a spoilt id in a record', api => api.modifiers.getProductModifiers('a b'), /Invalid id/],
  // @ts-expect-error a list needs its query
  ['no query', api => api.users.list(), /expected object/],
  // @ts-expect-error only the service process reads an absent one as empty
  ['no accounting query', api => api.accounting.journal(), /expected object/],
])('sends nothing for %s', async (_, call, message) => {
  const { api, sent } = apiAnswering()
  await expect(call(api)).rejects.toThrow(message)
  expect(sent).toEqual([])
})

test('listens for import progress until told to stop', () => {
  const { api, subscribe } = apiAnswering()
  const listener = vi.fn()
  expect(api.products.onImportProgress(listener)).toBe(subscribe.mock.results[0]?.value)
  expect(subscribe).toHaveBeenCalledWith('products:import-progress', expect.any(Function))
})
