import { randomInt } from 'node:crypto'
import { nowMs } from '../time/clock.ts'
import type { DiagnosticStore } from './diagnostic-store.ts'

/** The upload endpoint for the queued records of one scope. */
export interface DiagnosticDestination {
  readonly url: string
  readonly headers: Readonly<Record<string, string>>
  readonly scope: string
}

export const UPLOAD_INTERVAL_MS = 30_000
const TIMEOUT_MS = 8000
const BATCHES_IN_FLUSH = 4
const MAX_WAIT_MS = 30 * 60_000
const JITTER_MS = 5000

/** Uploads the queue every 30 seconds, with exponential backoff after failures. */
export class DiagnosticUploader {
  readonly #store: DiagnosticStore
  readonly #destination: () => DiagnosticDestination | undefined
  readonly #fetch: typeof fetch
  #failures = 0
  #nextAttempt = 0

  constructor(
    store: DiagnosticStore,
    destination: () => DiagnosticDestination | undefined,
    transport: typeof fetch = fetch,
  ) {
    this.#store = store
    this.#destination = destination
    this.#fetch = transport
  }

  /** What an abort leaves unsent stays in the queue for the next run. */
  async flush(signal: AbortSignal): Promise<void> {
    if (nowMs() < this.#nextAttempt) return
    try {
      const destination = this.#destination()
      if (!destination) return
      for (let sent = 0; sent < BATCHES_IN_FLUSH && !signal.aborted; sent++)
        if (!(await this.#sendBatch(destination, signal))) break
      this.#failures = 0
      this.#nextAttempt = 0
    } catch {
      // logging the failure would only add to the queue
      this.#failures++
      const wait = Math.min(MAX_WAIT_MS, UPLOAD_INTERVAL_MS * 2 ** Math.min(this.#failures, 6))
      this.#nextAttempt = nowMs() + wait + randomInt(JITTER_MS)
    }
  }

  /** False when nothing was left to send. */
  async #sendBatch({ url, headers, scope }: DiagnosticDestination, signal: AbortSignal): Promise<boolean> {
    const events = this.#store.batch(undefined, scope)
    if (events.length === 0) return false
    const response = await this.#fetch(url, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...headers },
      body: JSON.stringify({ events }),
      redirect: 'error', // the headers hold a secret
      signal: AbortSignal.any([signal, AbortSignal.timeout(TIMEOUT_MS)]),
    })
    if (!response.ok) throw new Error(`The server answered ${response.status}`)
    const eventIds = events.map(event => event.eventId)
    if (!acceptsAll(await response.json(), eventIds))
      throw new Error('The server did not accept every record')
    this.#store.acknowledge(eventIds)
    return true
  }
}

function acceptsAll(receipt: unknown, eventIds: readonly string[]): boolean {
  if (typeof receipt !== 'object' || receipt === null || !('accepted' in receipt)) return false
  const { accepted } = receipt
  return Array.isArray(accepted) && eventIds.every(eventId => accepted.includes(eventId))
}
