/*
 * Follows events from real changes in a shop to the server. The first test pushes after each
 * change while the server loses answers, hangs up or refuses, and then compares both sides event
 * by event. The second goes through the request handlers, to check which permission allows what.
 */
import { ne } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { type Db, RequestRouter, registerHandlers, syncEvents } from '#main/runtime/index.ts'
import { startTestCentral } from '#main/testing/central/test-central.ts'
import type { Fault } from '#main/testing/loopback/faults.ts'
import { testClient } from '#main/testing/test-client.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { signInWith } from '#main/testing/test-role.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { centralSyncHandlers } from './handlers.ts'
import { pushDueEvents } from './push-events.ts'
import { SyncWorker } from './sync-worker.ts'
import { dayOfTrade } from './test-day.ts'

const MINUTE = 60_000

const countWaiting = (db: Db) =>
  db.select().from(syncEvents).where(ne(syncEvents.status, 'SYNCED')).all().length

test('after a day with an unreliable server, it holds every event as it was written, each once', async () => {
  using clock = testClock()
  await using central = await startTestCentral()
  const shop = await openTestShop()
  const server = { backend: central.backend, deviceKey: () => central.device }
  const push = () => pushDueEvents(shop.db, server, new AbortController().signal)

  // These two types are refused all day, until `behave` below.
  central.refuse(({ entity_type }) => ['product', 'shift'].includes(entity_type), 'Unknown branch')
  const troubles: Fault[] = [{ kind: 'lose-answer' }, { kind: 'hang-up' }, { kind: 'answer', status: 503 }]
  let duplicates = 0
  let changes = 0
  for await (const _announced of dayOfTrade(shop)) {
    // The first three of every five changes meet a fault, and the other two find a working server.
    // After a lost answer the events are sent again and come back as duplicates.
    const trouble = troubles[changes++ % 5]
    if (trouble) central.misbehave(trouble)
    duplicates += (await push()).duplicate
    await clock.advance(MINUTE)
  }
  // Shows that the faults left something to catch up on, or the rest would prove little.
  expect(countWaiting(shop.db)).toBeGreaterThan(0)

  central.behave()
  // `pushDueEvents` doesn't end retry waits as `syncNow` does, so the clock has to pass them
  // first.
  for (let hour = 0; hour < 3; hour++) {
    await clock.advance(60 * MINUTE)
    duplicates += (await push()).duplicate
  }
  expect(countWaiting(shop.db)).toBe(0)
  const written = shop.db.select().from(syncEvents).orderBy(syncEvents.seq).all()
  const held = new Map(central.events.map(event => [event.event_id, event]))
  // The server holds times in UTC to the second: `2027-03-01T09:00:00.000Z` becomes `2027-03-01
  // 09:00:00`.
  expect(written.map(({ eventId }) => held.get(eventId))).toEqual(
    written.map(event => ({
      event_id: event.eventId,
      entity_type: event.entityType,
      entity_id: event.entityId,
      operation: event.operation,
      occurred_at: event.occurredAt.slice(0, 19).replace('T', ' '),
      payload: JSON.parse(event.payloadJson),
    })),
  )
  // Equal sizes rule out an event at the server that the shop never wrote.
  expect(held.size).toBe(written.length)
  expect(duplicates).toBeGreaterThan(0)
})

test('whoever may only look at sales sees how far the server is behind, and can’t push', async () => {
  await using central = await startTestCentral()
  const { db, jobs, access, ...shop } = await openTestShop()
  const sync = new SyncWorker({ db, jobs, backend: central.backend, deviceKey: () => central.device })
  const router = new RequestRouter()
  router.resolveActorsWith(() => access.authorization.getAuthenticatedUser())
  registerHandlers(router, centralSyncHandlers(sync))
  const { request } = testClient(router)
  await shop.request('customers:create', { name: 'Noor' })
  expect(await request('sync:now')).toMatchObject({ applied: 1 })
  // This second customer is the one event still pending when the role changes.
  await shop.request('customers:create', { name: 'Sami' })

  await signInWith(shop, 'sales.read')
  expect(await request('sync:status')).toMatchObject({ enabled: true, pending: 1, failed: 0 })
  await expect(request('sync:now')).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
  // Still only the first customer: the forbidden request sent nothing.
  expect(central.events).toHaveLength(1)
})
