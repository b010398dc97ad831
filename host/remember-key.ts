const firstPauseMs = 5_000

/**
 * Keeps the master key once it has been read. Until then the last answer or failure is repeated, and the
 * keyring is asked again after pauses that double: a failure may pass, but every try blocks the process.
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
