import { randomUUID } from 'node:crypto'
import { sql } from 'drizzle-orm'
import { isoNow, newId, type Tx } from '../database/index.ts'
import type { SyncEvent } from './event-kinds.ts'
import { syncEvents } from './tables.ts'

/** Puts a change on its way to the central server, in the transaction that makes it. */
export function enqueueSyncEvent(tx: Tx, event: SyncEvent): string {
  const eventId = randomUUID() // the central server's key for it, not one of our ids
  const now = isoNow()
  // plain SQL: a sale writes one event a line, and this takes a third of the time of a built query
  tx.run(sql`INSERT INTO ${syncEvents} (
    "id", "eventId", "entityType", "entityId", "operation", "payloadJson",
    "occurredAt", "nextRetryAt", "createdAt", "updatedAt"
  ) VALUES (
    ${newId()}, ${eventId}, ${event.entityType}, ${event.entityId}, ${event.operation},
    ${JSON.stringify(event.payload)}, ${now}, ${now}, ${now}, ${now}
  )`)
  return eventId
}
