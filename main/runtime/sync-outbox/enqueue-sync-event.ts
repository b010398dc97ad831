import { randomUUID } from 'node:crypto'
import { insertRow, type Tx } from '../database/index.ts'
import { isoNow } from '../time/clock.ts'
import type { SyncEvent } from './event-kinds.ts'
import { syncEvents } from './tables.ts'

/** Writes an outbox event for the central server, in the transaction that makes the change. */
export function enqueueSyncEvent(tx: Tx, { payload, ...event }: SyncEvent): string {
  const eventId = randomUUID() // the central server's key for it, not one of our ids
  const now = isoNow()
  const times = { occurredAt: now, nextRetryAt: now, createdAt: now, updatedAt: now }
  insertRow(tx, syncEvents, { ...event, eventId, payloadJson: JSON.stringify(payload), ...times })
  return eventId
}
