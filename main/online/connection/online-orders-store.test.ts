import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { keyring, noStorage } from '#main/testing/test-keyring.ts'
import { OnlineOrdersStore } from './online-orders-store.ts'
import { testMapping } from './test-mapping.ts'

const WALK = { cursor: '2027-03-01 09:00:00', pageCursor: 'next', pageLatest: '2027-03-01 09:30:00' }
const START = { cursor: null, pageCursor: null, pageLatest: null }

function openStore(content?: string) {
  const file = join(temporaryFolder(), 'online-orders.json')
  if (content !== undefined) writeFileSync(file, content)
  const open = (storage = keyring) => new OnlineOrdersStore(file, storage)
  return { store: open(), open, read: () => readFileSync(file, 'utf8') }
}

test('a token is stored encrypted or not at all', async () => {
  const { store, open, read } = openStore()
  await store.saveSettings({ serverUrl: 'https://orders.example', token: 'secret-token-1234' })
  expect(read()).not.toContain('secret-token')
  expect(open().token()).toBe('secret-token-1234')
  expect(open().settings).toMatchObject({ tokenSet: true, tokenHint: '…1234' })

  const unsafe = open(noStorage)
  await expect(unsafe.saveSettings({ enabled: true, token: 'other' })).rejects.toThrow(
    'SECURE_STORAGE_UNAVAILABLE',
  )
  expect(unsafe.settings).toMatchObject({ enabled: false, tokenHint: '…1234' })
  await store.saveSettings({ token: '' })
  expect(open().settings).toMatchObject({ tokenSet: false, tokenHint: null })
})

test.each([
  [{ token: 'secret' }, START],
  [{ token: null }, START],
  [{ serverUrl: 'https://other.example' }, START],
  [{ serverUrl: 'https://orders.example', enabled: false, code: 'C1' }, WALK],
])('after %o is saved the pull stands at %o', async (settings, position) => {
  const { store, open } = openStore()
  await store.saveSettings({ serverUrl: 'https://orders.example', token: 'secret' })
  store.checkpointPull(store.position, WALK)
  const running = store.position
  await store.saveSettings(settings)
  expect(open().position).toEqual(position)
  // a pull that was under way may only go on if it still stands where it did
  expect(store.checkpointPull(running, { ...WALK, pageCursor: 'last' })).toBe(position === WALK)
})

test('a shop counts as connected from the first time on, whatever is saved anew', async () => {
  using clock = testClock('2027-03-01T09:00:00.000Z')
  const { store, open } = openStore()
  const changes = [
    { enabled: true, serverUrl: 'https://orders.example', token: 'first', code: 'C1' },
    { enabled: false, token: null },
    { enabled: true, token: 'second' },
    { serverUrl: 'https://moved.example', code: 'C1' },
    { serverUrl: 'https://other.example', code: null },
  ]
  const since: (string | undefined)[] = []
  for (const change of changes) {
    await store.saveSettings(change)
    since.push(open().connectedSince?.slice(11, 16))
    await clock.advance(60_000)
  }
  expect(since).toEqual(['09:00', '09:00', '09:00', '09:00', '09:04'])
})

test('a connection from before that was noted is no new one', async () => {
  const { store, open, read } = openStore()
  await store.saveSettings({ enabled: true, serverUrl: 'https://orders.example', token: 'first' })
  const { connectedTo, connectedSince, ...earlier } = JSON.parse(read())
  const { store: updated } = openStore(JSON.stringify(earlier))
  await updated.saveSettings({ token: 'second' })
  expect([open().connectedSince, updated.connectedSince]).toEqual([connectedSince, null])
})

test('the oldest records go first, and the file is plain JSON that later versions may add to', async () => {
  const { store, open, read } = openStore('{"version": 1, "later": [1]}')
  for (let i = 0; i <= 2000; i++) store.upsertMapping(testMapping({ onlineOrderId: `${i}` }))
  store.upsertMapping(testMapping({ onlineOrderId: '1', paymentStatus: 'paid' }))
  store.queuePush('7', 'ready')
  await store.save()
  const stored = JSON.parse(read())
  expect(read()).toBe(JSON.stringify(stored, null, 2))
  expect(stored).toMatchObject({ later: [1], pendingPushes: [{ onlineOrderId: '7', status: 'ready' }] })
  const reopened = open()
  expect(reopened.listMappings()).toEqual(store.listMappings())
  expect(reopened.listMappings().map(({ onlineOrderId }) => onlineOrderId)).toEqual(
    Array.from({ length: 2000 }, (_, index) => `${2000 - index}`),
  )
  expect(reopened.findByKitchenOrder('kitchen-of-0')).toBeUndefined()
  expect(reopened.findByKitchenOrder('kitchen-of-1')).toMatchObject({ paymentStatus: 'paid' })
})

test('an open order stays however many come after it, and only those that are finished go', () => {
  const { store } = openStore()
  const keep = (onlineOrderId: string, posStatus: 'pending' | 'completed') =>
    store.upsertMapping(testMapping({ onlineOrderId, posStatus }))
  keep('open', 'pending')
  keep('finished', 'completed')
  for (let i = 0; i < 1999; i++) keep(`${i}`, 'pending')
  expect(['open', 'finished', '0'].map(id => store.findMapping(id) !== undefined)).toEqual([
    true,
    false,
    true,
  ])
  keep('last', 'completed') // nothing but the oldest can go
  expect(['open', '0', 'last'].map(id => store.findMapping(id) !== undefined)).toEqual([false, true, true])
})

test.each([
  ['', {}],
  ['[]', {}],
  ['{"enabled": "yes", "code": "C1"}', { code: 'C1' }],
  ['{"serverUrl": "http://orders.example"}', {}],
  [
    '{"enabled": true, "serverUrl": "https://orders.example/x"}',
    { enabled: true, serverUrl: 'https://orders.example' },
  ],
])('of the file %s only what is sound counts', (content, settings) => {
  const nothing = { enabled: false, serverUrl: null, tokenSet: false, tokenHint: null, code: null }
  expect(openStore(content).store.settings).toEqual({ ...nothing, ...settings })
})

test('a damaged file is a reason why no order comes, and a missing one is not', () => {
  const reasonOf = (content?: string) => openStore(content).store.telemetry.lastError
  expect(['', '\0\0', '{"enabled": true', '{}', undefined].map(reasonOf)).toEqual([
    'CONNECTION_DAMAGED',
    'CONNECTION_DAMAGED',
    'CONNECTION_DAMAGED',
    null,
    null,
  ])
})

test('records and pushes that nothing could be done with are left out', () => {
  const good = testMapping()
  const push = { onlineOrderId: 'order-1', status: 'ready', attempts: 0, nextAttemptAt: '', lastError: null }
  const { store } = openStore(
    JSON.stringify({
      mappings: [{ ...good, posStatus: 'lost' }, { onlineOrderId: 'order-2' }, good],
      pendingPushes: [{ ...push, status: 'pending' }, push],
    }),
  )
  expect(store.listMappings()).toEqual([good])
  expect(store.allPushes()).toEqual([push])
})
