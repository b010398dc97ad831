export { enqueueSyncEvent } from './enqueue-sync-event.ts'
export type { SyncEvent } from './event-kinds.ts'
export { ensureSyncOutboxSchema } from './outbox-schema.ts'
export { SYNC_PUSH_BATCH_LIMIT } from './push-limits.ts'
export { syncEvents } from './tables.ts'
export {
  beginSyncAttempt,
  dueSyncEvents,
  endSyncAttempt,
  makeAllSyncEventsDue,
  recoverInterruptedEvents,
  SYNC_EVENTS_BY_STATUS,
  type SyncOutcome,
  type WaitingSyncEvent,
} from './waiting-events.ts'
