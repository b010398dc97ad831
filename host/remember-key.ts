const firstPauseMs = 5_000

/**
 * Caches the master key once read. Until then it repeats the last result or error, and retries with
 * exponential backoff: a failure may be transient, but every attempt blocks the process.
 */
export function rememberKey(
  read: () => Buffer | undefined,
  now: () => number = () => performance.now(),
): () => Buffer | undefined {
  let last: { key?: Buffer } | { failure: unknown } = {}
  let nextTry = Number.NEGATIVE_INFINITY
  let pauseMs = firstPauseMs

  return () => {
    if (!('key' in last && last.key) && now() >= nextTry) {
      try {
        last = { key: read() }
      } catch (failure) {
        last = { failure }
      }
      nextTry = now() + pauseMs
      pauseMs *= 2
    }
    if ('failure' in last) throw last.failure
    return last.key
  }
}
