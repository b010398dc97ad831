/*
 * Runs the worker against a test server, with an outbox that is filled directly instead of by
 * trade. A test queues events, tells the server how to misbehave or whom to refuse, and starts a
 * push through `syncNow` or by moving the clock. Then it compares the counts, the rows of the
 * outbox and what the server received. A fault is used up by one request, while a refusal stays
 * until `behave`.
 */
import { expect, onTestFinished, test } from 'vitest'
import { BackgroundJobs, type Db, enqueueSyncEvent, nowMs, syncEvents } from '#main/runtime/index.ts'
import { startTestCentral, type TestCentral } from '#main/testing/central/test-central.ts'
import type { Fault } from '#main/testing/loopback/faults.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestDatabase } from '#main/testing/test-database.ts'
import { type CentralSyncOptions, SyncWorker } from './sync-worker.ts'

const MINUTE = 60_000

const enqueue = (db: Db, ...entityIds: readonly string[]): string[] =>
  db.transaction(tx =>
    entityIds.map(entityId =>
      enqueueSyncEvent(tx, {
        entityType: 'customer',
        entityId,
        operation: 'updated',
        payload: { id: entityId },
      }),
    ),
  )
const eventsOf = (db: Db) => db.select().from(syncEvents).orderBy(syncEvents.seq).all()

/** The worker as a start of the application makes it. */
function startSync(db: Db, central: TestCentral, options: Partial<CentralSyncOptions> = {}) {
  // Each call has jobs of its own, so a second call on the same database stands for a restart.
  const jobs = new BackgroundJobs()
  onTestFinished(() => jobs.stop())
  const { backend, device } = central
  const sync = new SyncWorker({ db, jobs, backend, deviceKey: () => device, ...options })
  return { jobs, sync }
}

/**
 * Plain HTTP to another host is refused before a request is made, but the events still count an
 * attempt.
 */
const FAR_AWAY = { backend: { baseUrl: 'http://far.away', timeoutMs: 8000 } }
/** Its file is deleted while a push begins. */
function deletedKey(): Partial<CentralSyncOptions> {
  // `pop` hands the key out once: `isConnected` gets it, and `post` then finds none.
  const keys = [{ deviceId: 'd', companyId: 'c', apiKey: 'k' }]
  return { deviceKey: () => keys.pop() }
}

// A row with a `kind` is a fault of the server; the others are options for the worker.
test.each<[error: string, Fault | Partial<CentralSyncOptions>]>([
  ['SYNC_TIMEOUT', { kind: 'silence' }],
  ['SYNC_TIMEOUT', { kind: 'stall' }],
  ['SYNC_NETWORK: unexpected redirect', { kind: 'redirect', to: 'http://127.0.0.1:1/' }],
  ['SYNC_NETWORK: The answer is too long.', { kind: 'flood' }],
  ['SYNC_RATE_LIMITED', { kind: 'answer', status: 429 }],
  ['SYNC_SERVER_HTTP_503', { kind: 'answer', status: 503, body: { results: [] } }],
  ['SYNC_BAD_RESPONSE: HTTP 401', { kind: 'answer', status: 401 }],
  ['SYNC_BAD_RESPONSE: HTTP 201', { kind: 'answer', status: 201, body: { results: [] } }],
  ['SYNC_BAD_RESPONSE: HTTP 200', { kind: 'rubbish', content: '<b>Fatal error</b>' }],
  ['SYNC_DEVICE_NOT_REGISTERED', deletedKey()],
  ['INSECURE_BASE_URL: production requires HTTPS (or set ORBIPOS_ALLOW_HTTP=1 for isolated dev)', FAR_AWAY],
])('%s: the whole push is tried again after about 30 seconds', async (error, trouble) => {
  using clock = testClock()
  await using central = await startTestCentral()
  const db = openTestDatabase()
  enqueue(db, 'noor', 'sami')
  if ('kind' in trouble) central.misbehave(trouble)
  const { sync } = startSync(db, central, 'kind' in trouble ? {} : trouble)
  const startedAt = nowMs()
  const run = sync.syncNow()
  // The request has to arrive before the clock moves, or its timeout might not be running yet.
  if (error === 'SYNC_TIMEOUT') {
    await expect.poll(() => central.requests).toHaveLength(1)
    await clock.advance(8000)
  }
  // Unanswered events are not failed ones: they go back to waiting, so they appear only under
  // `pending`.
  expect(await run).toEqual({ applied: 0, duplicate: 0, failed: 0, pending: 2 })
  for (const event of eventsOf(db)) {
    expect(event).toMatchObject({ status: 'PENDING', attemptCount: 1, syncedAt: null, error })
    // 30 seconds, give or take a fifth: 24,000 to 36,000 ms.
    const wait = Date.parse(event.nextRetryAt) - startedAt
    expect(wait).toBeGreaterThanOrEqual(24_000)
    expect(wait).toBeLessThan(36_000)
  }
  expect(await sync.getStatus()).toMatchObject({ pending: 2, lastError: error })
})

test('once the server answers again, the last error is its own, while older events still wait', async () => {
  using clock = testClock()
  await using central = await startTestCentral()
  const db = openTestDatabase()
  const { sync } = startSync(db, central)
  enqueue(db, 'late')
  // After this many attempts the next wait is longer than the minute below, so `late` is still
  // pending when `refused` gets its answer.
  db.execute('UPDATE "SyncEvent" SET "attemptCount" = 5')
  central.misbehave({ kind: 'answer', status: 503 })
  await sync.syncNow()
  enqueue(db, 'refused')
  central.refuse(({ entity_id }) => entity_id === 'refused', 'No such customer')
  await clock.advance(60_000)
  // Moving the clock starts the push but does not wait for its answer, hence the poll.
  await expect.poll(sync.getStatus.bind(sync)).toMatchObject({ pending: 1, lastError: 'No such customer' })
})

test('each event has the outcome that the server names for it, exactly once', async () => {
  using _clock = testClock()
  await using central = await startTestCentral()
  const db = openTestDatabase()
  // The id of `new` is skipped: its result is taken unchanged from the server's own answer.
  const [known, , refused, silent, twice, missing] = enqueue(
    db,
    ...['known', 'new', 'refused', 'silent', 'twice', 'missing'],
  )
  const ack = (event_id = '', status = 'APPLIED', error?: unknown) => ({ event_id, status, error })
  central.misbehave({
    kind: 'alter',
    // `null` and `noise` don't fit the schema and are dropped, and `somebody else` matches no
    // event. For `silent`, the lower-case status is not `APPLIED`, and an error that is no text
    // becomes `UNKNOWN`. `twice` has two results and `missing` has none, which are both taken as a
    // refusal.
    change: ({ body }) => ({
      status: 200,
      body: {
        results: [
          ...[null, 'noise', ack('somebody else')],
          ...[ack(known, 'DUPLICATE'), Object(body).results[1], ack(refused, 'REJECTED', 'No such shop')],
          ...[ack(silent, 'applied', { code: 7 }), ack(twice), ack(twice)],
        ],
      },
    }),
  })
  const { sync } = startSync(db, central)
  expect(await sync.getStatus()).toEqual({
    enabled: true,
    pending: 6,
    failed: 0,
    lastSyncedAt: null,
    lastError: null,
  })
  expect(await sync.syncNow()).toEqual({ applied: 1, duplicate: 1, failed: 4, pending: 0 })
  // The clock stands still at its start, so the attempt and the answer have the same time.
  const now = '2027-03-01T09:00:00.000Z'
  const synced = { status: 'SYNCED', attemptCount: 1, lastAttemptAt: now, syncedAt: now, error: null }
  const failed = { status: 'FAILED', attemptCount: 1, lastAttemptAt: now, syncedAt: null }
  expect(eventsOf(db)).toMatchObject([
    synced,
    synced,
    { ...failed, error: 'No such shop' },
    { ...failed, error: 'UNKNOWN' },
    { ...failed, error: 'SYNC_MISSING_OR_AMBIGUOUS_ACK' },
    { ...failed, eventId: missing, error: 'SYNC_MISSING_OR_AMBIGUOUS_ACK' },
  ])
  expect(await sync.getStatus()).toMatchObject({ pending: 0, failed: 4, lastSyncedAt: now })
  // The server had taken all six events, and only its answer was altered. `syncNow` makes the four
  // failed ones due at once, and their unchanged ids are recognised as duplicates.
  expect(await sync.syncNow()).toEqual({ applied: 0, duplicate: 4, failed: 0, pending: 0 })
})

test('events leave in the order they were written, 50 a minute, also after the clock was set back', async () => {
  await using central = await startTestCentral()
  const db = openTestDatabase()
  const names = Array.from({ length: 120 }, (_, index) => `c${index}`)
  // The block ends the wrong clock before the right one is set. The first 70 events are therefore
  // dated 2031 and the 50 after them earlier, so sorting by time would send them in the wrong
  // order.
  {
    using _wrongClock = testClock('2031-01-01T00:00:00.000Z')
    enqueue(db, ...names.slice(0, 70))
  }
  using clock = testClock()
  enqueue(db, ...names.slice(70))
  startSync(db, central)
  // `events` is the total so far, not the size of one push.
  const sent = async (afterMs: number, events: number) => {
    await clock.advance(afterMs)
    await expect.poll(() => eventsOf(db).filter(({ status }) => status === 'SYNCED')).toHaveLength(events)
    expect(central.events.map(({ entity_id }) => entity_id)).toEqual(names.slice(0, events))
  }
  // The first push comes 5 seconds after the start and the others a minute apart: 50, 100, and
  // then the last 20.
  await sent(5000, 50)
  await sent(MINUTE, 100)
  await sent(MINUTE, 120)
})

test('an event whose payload or time is damaged still names its record', async () => {
  using _clock = testClock()
  await using central = await startTestCentral()
  const db = openTestDatabase()
  enqueue(db, 'noor', 'sami')
  // The first payload is broken JSON; the second is valid but no object. Both are sent as `{}`.
  // `soon` is no date for SQLite, so the time of the push takes its place.
  db.execute(`UPDATE "SyncEvent" SET "payloadJson" = iif("seq" = 1, '{"id":', '7'), "occurredAt" = 'soon'`)
  expect(await startSync(db, central).sync.syncNow()).toMatchObject({ applied: 2 })
  const damaged = { payload: {}, occurred_at: '2027-03-01 09:00:00' }
  expect(central.events).toMatchObject([
    { entity_id: 'noor', ...damaged },
    { entity_id: 'sami', ...damaged },
  ])
})

test('long events leave in smaller pushes, one that is too long by itself', async () => {
  await using central = await startTestCentral()
  const db = openTestDatabase()
  enqueue(db, 'endless', 'long', 'short', 'long', 'short')
  // `hex` writes two characters for each byte: 1,200,000 for `endless` and 600,000 for each
  // `long`. The first goes alone, and then each `long` takes the `short` after it along.
  db.execute(`
    UPDATE "SyncEvent" SET "payloadJson" = json_object('note', hex(zeroblob(iif("seq" = 1, 600000, 300000))))
    WHERE "entityId" <> 'short'`)
  const { sync } = startSync(db, central)
  const applied = [await sync.syncNow(), await sync.syncNow(), await sync.syncNow()].map(run => run.applied)
  expect(applied).toEqual([1, 2, 2])
})

test('a push that was cut off by a shutdown is sent again two minutes later', async () => {
  using clock = testClock()
  await using central = await startTestCentral()
  const db = openTestDatabase()
  const statuses = () => eventsOf(db).map(({ status, error }) => [status, error])
  enqueue(db, 'noor')
  // An answer that takes an hour keeps the push open until the shutdown.
  central.misbehave({ kind: 'slow', ms: 3_600_000 })
  const { jobs } = startSync(db, central)
  await clock.advance(5000)
  await expect.poll(() => central.requests).toHaveLength(1)
  await jobs.stop()
  // The abort leaves the row as it was when the request began, since nobody knows whether the
  // server got it.
  expect(statuses()).toEqual([['SYNCING', null]])

  // One millisecond short of two minutes the event still counts as under way. `syncNow` reports 0
  // because it counts only `PENDING`, while the status counts `SYNCING` as well.
  await clock.advance(119_999)
  const restarted = startSync(db, central).sync
  expect(await restarted.syncNow()).toEqual({ applied: 0, duplicate: 0, failed: 0, pending: 0 })
  expect(await restarted.getStatus()).toMatchObject({ pending: 1 })
  await clock.advance(1)
  // The recovered event goes out in the same run. It meets this fault and has to wait again, until
  // the next `syncNow` ends the wait.
  central.misbehave({ kind: 'answer', status: 500 })
  expect(await restarted.syncNow()).toMatchObject({ pending: 1 })
  expect(await restarted.syncNow()).toMatchObject({ applied: 1 })
})

test('who asks during a push gets the next one, which leaves no event waiting for its retry', async () => {
  using clock = testClock()
  await using central = await startTestCentral()
  const db = openTestDatabase()
  enqueue(db, 'noor', 'sami')
  central.refuse(({ entity_id }) => entity_id === 'noor', 'Not yet')
  const { sync, jobs } = startSync(db, central)
  await sync.syncNow()
  central.behave()
  enqueue(db, 'huda')
  central.misbehave({ kind: 'silence' })
  await clock.advance(5000)
  await expect.poll(() => central.requests).toHaveLength(2)
  // Both callers join the same next push, which is why there are three requests in the end and not
  // four.
  const asked = [sync.syncNow(), sync.syncNow()]
  // The timeout ends the silent push, and only then does the requested one begin. It takes the
  // refused `noor` along with `huda`.
  await clock.advance(8000)
  const result = { applied: 2, duplicate: 0, failed: 0, pending: 0 }
  expect(await Promise.all(asked)).toEqual([result, result])
  expect(central.requests).toHaveLength(3)

  await jobs.stop()
  // After a stop no run would ever answer the caller, so the promise is rejected instead of
  // staying open.
  await expect(sync.syncNow()).rejects.toThrow('closing')
  jobs.resume()
  expect(await sync.syncNow()).toEqual({ applied: 0, duplicate: 0, failed: 0, pending: 0 })
})

test('nothing is sent until there is a server and the device is registered', async () => {
  await using central = await startTestCentral()
  const db = openTestDatabase()
  enqueue(db, 'noor')
  // The worker asks for the key at each use, so assigning it later is enough to connect.
  let device: typeof central.device | undefined
  const { sync } = startSync(db, central, { deviceKey: () => device })
  const alone = startSync(db, central, { backend: { baseUrl: '', timeoutMs: 8000 } }).sync
  for (const off of [sync, alone]) {
    expect(await off.syncNow()).toEqual({ applied: 0, duplicate: 0, failed: 0, pending: 1 })
    expect(await off.getStatus()).toMatchObject({ enabled: false, pending: 1 })
  }
  // Being switched off costs no attempt, so the events don't begin with a retry wait.
  expect([central.requests, eventsOf(db)]).toMatchObject([[], [{ status: 'PENDING', attemptCount: 0 }]])
  device = central.device
  expect(await sync.syncNow()).toMatchObject({ applied: 1, pending: 0 })
})
