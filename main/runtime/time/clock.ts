interface Clock {
  /** Milliseconds since 1970. */
  now(): number
  /** Calls back once after the delay, without keeping the process alive. Returns the function that cancels it. */
  setTimer(delayMs: number, callback: () => void): () => void
}

/** About 25 days. `setTimeout` fires a longer delay at once. */
const MAX_TIMEOUT_MS = 2 ** 31 - 1

const systemClock: Clock = {
  now: () => Date.now(),
  setTimer(delayMs, callback) {
    let timer: NodeJS.Timeout
    function wait(leftMs: number): void {
      const stepMs = Math.min(leftMs, MAX_TIMEOUT_MS)
      timer = setTimeout(() => (leftMs > stepMs ? wait(leftMs - stepMs) : callback()), stepMs).unref()
    }
    wait(delayMs)
    return () => clearTimeout(timer)
  },
}

// one for the whole process: column defaults and the log need the time and have no factory to get it from
let clock = systemClock

export const nowMs = (): number => clock.now()
export const now = (): Date => new Date(clock.now())
export const isoNow = (): string => now().toISOString()
export const setTimer: Clock['setTimer'] = (delayMs, callback) => clock.setTimer(delayMs, callback)

/** For tests and benchmarks. Returns the function that puts the previous clock back. */
export function replaceClock(replacement: Clock): () => void {
  const previous = clock
  clock = replacement
  return () => {
    clock = previous
  }
}
