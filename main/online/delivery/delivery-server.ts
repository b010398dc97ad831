import type { z } from 'zod'
import { isLoopback } from '#common/loopback.ts'
import { exchange } from '#main/runtime/index.ts'
import type { PlatformClock } from '../order/platform-clock.ts'

const TIMEOUT_MS = 10_000
/** In characters. A page of 100 events takes a tenth of it. */
const MAX_ANSWER_LENGTH = 4_000_000

/** No answer, or no longer a session: whatever else is asked now would fail as well. */
export class ConnectionLost extends Error {
  override readonly name = 'ConnectionLost'
}

export interface DeliveryRequest<Schema extends z.ZodType> {
  readonly path: string
  readonly headers: Readonly<Record<string, string>>
  /** Absent: a GET. */
  readonly body?: object
  readonly answer: Schema
  /** The code for an answer that isn't as expected. */
  readonly otherwise: string
}

/** The server's side of durable delivery. It gets a request only if it is trusted with the secrets in it. */
export class DeliveryServer {
  readonly #url: string | null
  readonly #trustedDomain: string
  readonly #clock: PlatformClock
  /** Ends whatever is being asked. */
  readonly signal: AbortSignal

  constructor(url: string | null, trustedDomain: string, clock: PlatformClock, signal: AbortSignal) {
    this.#url = url
    this.#trustedDomain = trustedDomain
    this.#clock = clock
    this.signal = signal
  }

  /** Fails with a code, or with the signal's reason. */
  async ask<Schema extends z.ZodType>(request: DeliveryRequest<Schema>): Promise<z.infer<Schema>> {
    const { path, headers, body, answer, otherwise } = request
    const { status, ok, json } = await this.#send(
      `${this.#trustedUrl()}/api/pos/delivery${path}`,
      headers,
      body,
    )
    if (status === 401) throw new ConnectionLost('DELIVERY_AUTH_REQUIRED')
    if (!ok) throw new Error(`DELIVERY_HTTP_${status}`)
    const { success, data } = answer.safeParse(json)
    if (!success) throw new Error(otherwise)
    return data
  }

  async #send(url: string, headers: Readonly<Record<string, string>>, body: object | undefined) {
    try {
      const answer = await exchange(url, {
        method: body ? 'POST' : 'GET',
        headers,
        body,
        timeoutMs: TIMEOUT_MS,
        signal: this.signal,
        longestAnswer: MAX_ANSWER_LENGTH,
      })
      this.#clock.read(answer.headers)
      return answer
    } catch {
      this.signal.throwIfAborted()
      throw new ConnectionLost('DELIVERY_CONNECTION_FAILED')
    }
  }

  #trustedUrl(): string {
    if (this.#url === null) throw new Error('NOT_CONFIGURED')
    const url = new URL(this.#url)
    const { protocol, hostname, port } = url
    const domain = this.#trustedDomain
    const isOfDomain = domain !== '' && (hostname === domain || hostname.endsWith(`.${domain}`))
    if (isLoopback(url) || (protocol === 'https:' && isOfDomain && port === '')) return url.origin
    throw new Error('UNTRUSTED_DELIVERY_SERVER')
  }
}
