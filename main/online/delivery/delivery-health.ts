import type { OnlineOrdersStatus } from '#contract/online.ts'
import { isoNow, nowMs, recordError } from '#main/runtime/index.ts'
import { backOffMs } from './back-off.ts'
import { codeOf, safeError } from './failure-code.ts'

const MAX_WAIT_MS = 120_000

type Telemetry = Pick<OnlineOrdersStatus, 'connection' | 'lastPullAt' | 'lastError' | 'lastErrorAt'>

/** How the passes over one connection have gone, and how long the next one waits after failures. */
export class DeliveryHealth {
  telemetry: Telemetry = { connection: 'disconnected', lastPullAt: null, lastError: null, lastErrorAt: null }
  readonly #log: (message: string) => void
  #failures = 0
  #retryAt = 0

  constructor(log: (message: string) => void) {
    this.#log = log
  }

  get mustWait(): boolean {
    return nowMs() < this.#retryAt
  }

  /** The server can be reached again. */
  endWait(): void {
    this.#retryAt = 0
  }

  noteSuccess(): void {
    this.noteNothingOffered()
    this.telemetry = { ...this.telemetry, connection: 'connected', lastPullAt: isoNow() }
  }

  /** The server answers, but has no durable delivery. */
  noteNothingOffered(): void {
    this.telemetry = { ...this.telemetry, lastError: null, lastErrorAt: null }
    this.#failures = 0
    this.#retryAt = 0
  }

  /** Returns the failure's code. */
  noteFailure(failure: unknown): string {
    const error = safeError(failure)
    // logged once: a shop can be without a network for days
    if (error !== this.telemetry.lastError) {
      this.#log(error)
      if (!codeOf(failure)) recordError('hybrid-orders', failure)
    }
    this.telemetry = {
      ...this.telemetry,
      connection: 'disconnected',
      lastError: error,
      lastErrorAt: isoNow(),
    }
    this.#retryAt = nowMs() + backOffMs(this.#failures++, MAX_WAIT_MS)
    return error
  }
}
