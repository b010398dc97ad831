/*
 * Takes the due events from the outbox through one request to the server and writes the outcomes
 * back. The order matters: an event is marked as begun before it is sent, and gets its outcome
 * only after the answer.
 */
import type { SyncRunResult } from '#contract/remote.ts'
import {
  beginSyncAttempt,
  type Db,
  dueSyncEvents,
  endSyncAttempt,
  ensureSyncOutboxSchema,
  nowMs,
  recoverInterruptedEvents,
  type SyncOutcome,
} from '#main/runtime/index.ts'
import { type CentralServer, postEvents } from './post-events.ts'
import { pushBody } from './push-body.ts'

type PushCounts = Omit<SyncRunResult, 'pending'>

export const isConnected = ({ backend, deviceKey }: CentralServer): boolean =>
  backend.baseUrl !== '' && deviceKey() !== undefined

/** One push of the events that are due, at most 50. */
export async function pushDueEvents(db: Db, server: CentralServer, signal: AbortSignal): Promise<PushCounts> {
  ensureSyncOutboxSchema(db)
  // Without a server or key the outbox stays untouched, and no attempt is counted.
  if (!isConnected(server)) return countsOf([])
  const now = nowMs()
  // This comes before the selection, so that recovered events can leave in this very push.
  recoverInterruptedEvents(db, now)
  const events = await dueSyncEvents(db, now)
  if (events.length === 0) return countsOf([])
  const body = await pushBody(db, events)
  // an abort after this leaves the events to `recoverInterruptedEvents`
  signal.throwIfAborted()
  beginSyncAttempt(db, events, now)
  const outcomes = await postEvents(server, events, body, signal)
  endSyncAttempt(db, events, outcomes, now)
  return countsOf(outcomes)
}

function countsOf(outcomes: readonly SyncOutcome[]): PushCounts {
  const count = (kind: SyncOutcome['kind']) => outcomes.filter(outcome => outcome.kind === kind).length
  // Unanswered events are in none of these counts, as they are still waiting.
  return { applied: count('applied'), duplicate: count('duplicate'), failed: count('rejected') }
}
