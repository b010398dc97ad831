export const SYNC_PUSH_BATCH_LIMIT = 50
export const SYNC_MAX_BACKOFF_MS = 24 * 60 * 60 * 1000

const FIRST_WAIT_MS = 60_000
const MAX_DOUBLINGS = 10

/** The retry delay of an event that the server has rejected this many times. */
export function computeBackoffMs(attemptCount: number): number {
  const doublings = Math.min(Math.max(attemptCount, 0), MAX_DOUBLINGS)
  return Math.min(FIRST_WAIT_MS * 2 ** doublings, SYNC_MAX_BACKOFF_MS)
}
