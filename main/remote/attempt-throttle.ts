/*
 * Limits how often one address, and all addresses together, may try within 15 minutes.
 */
import { sumOf } from '#common/sum-of.ts'
import { nowMs } from '#main/runtime/index.ts'

const WINDOW_MS = 15 * 60 * 1000
const ATTEMPTS_PER_ADDRESS = 10
const ADDRESS_LIMIT = 10_000

/** Counts attempts, successful ones too, in a window that starts with an address's first one. */
export class AttemptThrottle {
  readonly #attempts = new Map<string, { count: number; readonly until: number }>()
  readonly #attemptsInAll: number

  constructor(attemptsInAll = Infinity) {
    this.#attemptsInAll = attemptsInAll
  }

  admits(address: string): boolean {
    const now = nowMs()
    // Ended windows go first, so that they count neither as addresses nor as attempts below.
    for (const [known, { until }] of this.#attempts) if (until <= now) this.#attempts.delete(known)
    const earlier = this.#attempts.get(address)
    // With the map full, known addresses are refused too.
    if (this.#attempts.size >= ADDRESS_LIMIT || (earlier && earlier.count >= ATTEMPTS_PER_ADDRESS))
      return false
    if (sumOf([...this.#attempts.values()], ({ count }) => count) >= this.#attemptsInAll) return false
    if (earlier) earlier.count += 1
    else this.#attempts.set(address, { count: 1, until: now + WINDOW_MS })
    // Only an admitted attempt is counted, and none moves the end of the window.
    return true
  }
}
