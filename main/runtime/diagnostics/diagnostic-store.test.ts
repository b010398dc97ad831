/*
 * Runs the journal and the upload queue against real files, in a fresh folder for each test.
 * Entries go to events.ndjson, which rotates into numbered files, and those meant for the upload
 * also wait in pending.ndjson. From there a batch is taken by scope and later removed by its event
 * ids. Small limits passed to the constructor make rotation and overflow happen after a few
 * entries.
 */
import { randomUUID } from 'node:crypto'
import { readdirSync, readFileSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import type { DiagnosticEntry } from '#contract/runtime.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { DiagnosticStore } from './diagnostic-store.ts'

let folder: string
beforeEach(() => {
  folder = temporaryFolder()
})

const fileOf = (name: string) => join(folder, name)
const linesOf = (name: string): DiagnosticEntry[] =>
  readFileSync(fileOf(name), 'utf8')
    .trim()
    .split('\n')
    .map(line => JSON.parse(line))
const messagesOf = (name: string) => linesOf(name).map(({ message }) => message)

/**
 * The level defaults to warn because an info entry would not reach the queue.
 */
function add(store: DiagnosticStore, message: string, level: DiagnosticEntry['level'] = 'warn'): void {
  const entry = { timestamp: new Date().toISOString(), level, scope: 'test', message, eventId: randomUUID() }
  store.append(entry, JSON.stringify(entry))
}

test('a full journal rotates, and the oldest of five files is dropped', () => {
  // A limit of 250 has room for one entry, so each further one rotates the files. After seven,
  // entries 7 to 3 remain and the first two are gone.
  const store = new DiagnosticStore(folder, 250, undefined, () => undefined)
  for (let n = 1; n <= 7; n++) add(store, `entry ${n}`)
  expect(messagesOf('events.ndjson')).toEqual(['entry 7'])
  expect(messagesOf('events.ndjson.1')).toEqual(['entry 6'])
  expect(messagesOf('events.ndjson.4')).toEqual(['entry 3'])
  expect(readdirSync(folder)).toHaveLength(6)
})

test('a line torn by a crash does not spoil the next one', () => {
  // Both files end in the middle of a record, without a line break.
  for (const name of ['events.ndjson', 'pending.ndjson'])
    writeFileSync(fileOf(name), '{"eventId":"a"}\n{"even')
  add(new DiagnosticStore(folder), 'next')
  // The torn piece stays on a line of its own. Were the next entry joined to it, that entry would
  // be unreadable too.
  expect(readFileSync(fileOf('events.ndjson'), 'utf8')).toMatch(/^{"eventId":"a"}\n{"even\n{"timestamp.*}\n$/)
  expect(new DiagnosticStore(folder).readPending()).toMatchObject([{ eventId: 'a' }, { message: 'next' }])
})

test('only warnings and errors of a registered device wait for the upload', () => {
  // The store asks for the scope at each append, so assigning this variable acts like registering
  // the device.
  let scope: string | undefined
  const store = new DiagnosticStore(folder, undefined, undefined, () => scope)
  add(store, 'too early')
  scope = 'desktop:1:2'
  add(store, 'plain', 'info')
  add(store, 'wrong', 'error')
  expect(linesOf('events.ndjson').map(line => Object.entries(line).at(-1))).toEqual([
    ['deliveryScope', null],
    ['deliveryScope', scope],
    ['deliveryScope', scope],
  ])
  expect(store.readPending()).toMatchObject([{ message: 'wrong', deliveryScope: scope }])
})

test('a full queue drops its oldest records and says so', () => {
  const store = new DiagnosticStore(folder, undefined, 2000, () => 'desktop:1:2')
  const size = () => statSync(fileOf('pending.ndjson')).size
  add(store, 'entry 10')
  const lineBytes = size()
  let n = 10
  // Two-digit numbers keep these lines equally long, so the loop stops when one more would pass
  // 2000 bytes. The entry after it overflows the queue.
  while (size() + lineBytes <= 2000) add(store, `entry ${++n}`)
  add(store, 'last 00')
  const [notice, ...kept] = store.readPending()
  // The loop leaves n - 9 numbered entries, and all kept records but the last are among them. If n
  // is 20 and five are kept, 11 - 4 = 7 have expired, and entries 17 to 20 remain.
  const expired = n - 9 - (kept.length - 1)
  expect(notice).toMatchObject({
    scope: 'diagnostics.retention',
    message: `Offline log queue reached its limit; ${expired} oldest queued records expired.`,
    deliveryScope: 'desktop:1:2',
  })
  // The surviving records take up less than half of the 2000 bytes, which leaves room before the
  // next overflow.
  expect(kept.length).toBe(Math.floor(999 / lineBytes))
  expect(kept.map(({ message }) => message)).toEqual([
    ...Array.from({ length: kept.length - 1 }, (_, index) => `entry ${n - kept.length + 2 + index}`),
    'last 00',
  ])
})

test('a batch holds the oldest records of its scope, and acknowledging keeps what came meanwhile', () => {
  let scope = 'desktop:1:old'
  const store = new DiagnosticStore(folder, undefined, undefined, () => scope)
  add(store, 'of the old device')
  scope = 'desktop:1:new'
  // One entry more than a batch holds, so entry 31 has to stay behind.
  for (let n = 1; n <= 31; n++) add(store, `entry ${n}`)
  const batch = store.batch(undefined, scope)
  expect([batch.length, batch[0]?.message, batch[29]?.message]).toEqual([30, 'entry 1', 'entry 30'])
  add(store, 'meanwhile')
  store.acknowledge(batch.map(({ eventId }) => eventId))
  expect(messagesOf('pending.ndjson')).toEqual(['of the old device', 'entry 31', 'meanwhile'])

  const large = 'x'.repeat(150 * 1024)
  for (const message of [large, large]) add(store, message)
  // Entry 31, "meanwhile" and one large record go together; the second large one is held back for
  // its size, not for the count.
  expect(store.batch(undefined, scope)).toHaveLength(3)
  scope = 'desktop:1:newest'
  add(store, large + large)
  // A record too large to share a batch still goes out alone, or it would never leave the queue.
  expect(store.batch(undefined, scope)).toHaveLength(1)
})

test('pruning drops old and torn lines, and leaves alone a file without them', () => {
  const store = new DiagnosticStore(folder)
  const at = (day: number) =>
    JSON.stringify({ timestamp: new Date(2026, 0, day).toISOString(), eventId: `${day}` })
  writeFileSync(fileOf('events.ndjson.2'), [at(5), at(1), '{"torn', at(6), ''].join('\n'))
  writeFileSync(fileOf('events.ndjson.3'), `${at(5)}\n`)
  // An old modification time reveals any rewrite. It is set in seconds but read back in
  // milliseconds, hence 1 and 1000.
  utimesSync(fileOf('events.ndjson.3'), 1, 1)
  // Day 34 of January rolls over to 3 February. The line of day 1 is then 33 days old and goes,
  // while days 5 and 6, at 29 and 28, stay. The torn line makes the count two.
  expect(store.prune(new Date(2026, 0, 34).getTime())).toBe(2)
  expect(readFileSync(fileOf('events.ndjson.2'), 'utf8')).toBe(`${at(5)}\n${at(6)}\n`)
  expect(statSync(fileOf('events.ndjson.3')).mtimeMs).toBe(1000)
})

test('a disk failure is counted, and never thrown to the caller', () => {
  const store = new DiagnosticStore(folder, 1)
  add(store, 'first')
  rmSync(folder, { recursive: true })
  // A plain file now has the folder's name, so nothing can be written below it and the folder
  // can't be created again.
  writeFileSync(folder, 'in the way')
  add(store, 'second')
  expect(store.status()).toEqual({ pending: 0, writeFailures: 1 })
})
