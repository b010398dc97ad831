import { computeBackoffMs } from './push-limits.ts'

const FIRST_MS = 30_000
const MAX_MS = 30 * 60_000

/**
 * The wait after an attempt that failed. A push that the server didn't answer is tried sooner than an event that it
 * rejected. The waits differ by chance, so that the events of one failed push don't all come back together.
 */
export function retryDelay(attempt: number, isTransient: boolean): number {
  const delay = isTransient ? Math.min(FIRST_MS * 2 ** (attempt - 1), MAX_MS) : computeBackoffMs(attempt)
  return Math.round(delay * (0.8 + Math.random() * 0.4))
}
