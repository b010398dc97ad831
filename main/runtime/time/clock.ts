export interface Clock {
  /** Milliseconds since 1970. */
  now(): number
  /** Calls back once after the delay, without keeping the process alive. Returns the function that cancels it. */
  setTimer(delayMs: number, callback: () => void): () => void
}

const systemClock: Clock = {
  now: () => Date.now(),
  setTimer(delayMs, callback) {
    const timer = setTimeout(callback, delayMs).unref()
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
