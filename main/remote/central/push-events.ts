import type { SyncRunResult } from '#contract/remote.ts'
import { type Db, ensureSyncOutboxSchema, nowMs } from '#main/runtime/index.ts'
import { type CentralServer, postEvents } from './post-events.ts'
import { pushBody } from './push-body.ts'
import { beginAttempt, dueEvents, endAttempt, type Outcome, recoverInterrupted } from './waiting-events.ts'

type PushCounts = Omit<SyncRunResult, 'pending'>

export const isConnected = ({ backend, deviceKey }: CentralServer): boolean =>
  backend.baseUrl !== '' && deviceKey() !== undefined

/** One push of the events that are due, at most 50. */
export async function pushDueEvents(db: Db, server: CentralServer, signal: AbortSignal): Promise<PushCounts> {
  ensureSyncOutboxSchema(db)
  if (!isConnected(server)) return countsOf([])
  const now = nowMs()
  recoverInterrupted(db, now)
  const events = await dueEvents(db, now)
  if (events.length === 0) return countsOf([])
  const body = await pushBody(db, events)
  // an abort after this leaves the events to `recoverInterrupted`
  signal.throwIfAborted()
  beginAttempt(db, events, now)
  const outcomes = await postEvents(server, events, body, signal)
  endAttempt(db, events, outcomes, now)
  return countsOf(outcomes)
}

function countsOf(outcomes: readonly Outcome[]): PushCounts {
  const count = (kind: Outcome['kind']) => outcomes.filter(outcome => outcome.kind === kind).length
  return { applied: count('applied'), duplicate: count('duplicate'), failed: count('rejected') }
}
