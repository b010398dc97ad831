import { asc, sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { openTestDatabase } from '#main/testing/test-database.ts'
import type { Db } from '../database/index.ts'
import { computeBackoffMs, enqueueSyncEvent, ensureSyncOutboxSchema, syncEvents } from './index.ts'

const eventsOf = (db: Db) => db.select().from(syncEvents).orderBy(asc(syncEvents.seq)).all()

test('events are queued in insertion order, due at once', () => {
  const db = openTestDatabase()
  const payload = { id: 's1', note: `O'Neil "؟"` }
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
  expect(migrated).toHaveLength(8)
  db.execute('DROP TABLE "SyncEvent"')
  ensureSyncOutboxSchema(db)
  ensureSyncOutboxSchema(db)
  expect(schema()).toEqual(migrated)
})

test.each([
  [0, 60_000],
  [1, 120_000],
  [10, 61_440_000],
  [99, 61_440_000],
])('after %i attempts an event waits %i ms', (attempts, wait) => {
  expect(computeBackoffMs(attempts)).toBe(wait)
})
