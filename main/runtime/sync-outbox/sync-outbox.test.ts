/*
 * Tests the outbox from the enqueuing of events to the waits between attempts. The database tests
 * each open their own test database and read the events back in `seq` order; the tests of the
 * waits only calculate.
 */
import { asc, sql } from 'drizzle-orm'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openTestDatabase } from '#main/testing/test-database.ts'
import type { Db } from '../database/index.ts'
import { enqueueSyncEvent, ensureSyncOutboxSchema, syncEvents } from './index.ts'
import { computeBackoffMs } from './push-limits.ts'
import { retryDelay } from './retry-delay.ts'

const MINUTE = 60_000

const eventsOf = (db: Db) => db.select().from(syncEvents).orderBy(asc(syncEvents.seq)).all()

test('events are queued in insertion order, due at once', () => {
  const db = openTestDatabase()
  const payload = { id: 's1', note: `O'Neil "؟"` }
  // The sale comes second, so that its row also shows the order of insertion.
  const eventIds = db.transaction(tx => [
    enqueueSyncEvent(tx, { entityType: 'stock', entityId: 'm1', operation: 'issued', payload: {} }),
    enqueueSyncEvent(tx, { entityType: 'sale', entityId: 's1', operation: 'completed', payload }),
  ])
  const events = eventsOf(db)
  expect(events.map(event => event.eventId)).toEqual(eventIds)
  expect(events[1]).toMatchObject({
    entityType: 'sale',
    entityId: 's1',
    operation: 'completed',
    payloadJson: JSON.stringify(payload),
    status: 'PENDING',
    attemptCount: 0,
    nextRetryAt: events[1]?.createdAt,
    lastAttemptAt: null,
  })
})

test('a rolled-back change leaves no outbox event', () => {
  const db = openTestDatabase()
  const failingChange = () =>
    db.transaction(tx => {
      // The event is written before the error, so only the rollback can remove it.
      enqueueSyncEvent(tx, { entityType: 'shift', entityId: 'x', operation: 'opened', payload: {} })
      throw new Error('no')
    })
  expect(failingChange).toThrow('no')
  expect(eventsOf(db)).toEqual([])
})

test('a missing outbox is created again as the migration created it', () => {
  const db = openTestDatabase()
  const schema = () =>
    db.all(sql`SELECT "name", "sql" FROM "sqlite_schema" WHERE "tbl_name" = 'SyncEvent' ORDER BY "name"`)
  const migrated = schema()
  // The table, its six named indexes, and the index that SQLite makes for the UNIQUE `id`.
  expect(migrated).toHaveLength(8)
  db.execute('DROP TABLE "SyncEvent"')
  ensureSyncOutboxSchema(db)
  // The second call must find everything in place and change nothing.
  ensureSyncOutboxSchema(db)
  expect(schema()).toEqual(migrated)
})

// The doublings stop at ten: 60,000 ms × 1024 is 61,440,000 ms, which is still below the limit of
// 24 hours.
test.each([
  [0, 60_000],
  [1, 120_000],
  [10, 61_440_000],
  [99, 61_440_000],
])('after %i attempts an event waits %i ms', (attempts, wait) => {
  expect(computeBackoffMs(attempts)).toBe(wait)
})

// Unanswered, attempt 6 waits 30 s × 32, or 16 minutes; attempt 7 would wait 32 and is held to 30.
// Rejected, attempt 3 waits 1 minute × 8.
test.each([
  [1, true, 30_000],
  [2, true, 60_000],
  [6, true, 16 * MINUTE],
  [7, true, 30 * MINUTE],
  [5000, true, 30 * MINUTE],
  [1, false, 2 * MINUTE],
  [3, false, 8 * MINUTE],
  [5000, false, 1024 * MINUTE],
])('attempt %i, unanswered %j, waits for %i ms, give or take a fifth', (attempt, isTransient, delay) => {
  const random = vi.spyOn(Math, 'random')
  onTestFinished(() => random.mockRestore())
  // A random 0 gives the factor 0.8, the shortest wait, and 0.5 gives exactly 1.
  random.mockReturnValueOnce(0).mockReturnValueOnce(0.5)
  expect([retryDelay(attempt, isTransient), retryDelay(attempt, isTransient)]).toEqual([0.8 * delay, delay])
})
