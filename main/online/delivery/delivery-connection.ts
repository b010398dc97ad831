/*
 * Finds out whether a server offers durable delivery and keeps one device session open there.
 * `open` first asks for the capabilities if that is due, then signs in if there is no session or
 * the last one is over. What was offered and when to ask again is remembered between calls, so
 * most of the work is skipped while a session lasts.
 */
import { z } from 'zod'
import type { DeviceKey } from '#main/remote/index.ts'
import { nowMs } from '#main/runtime/index.ts'
import type { PlatformClock } from '../order/platform-clock.ts'
import { deliveryScope } from './delivery-scope.ts'
import { DeliveryServer } from './delivery-server.ts'
import { DeviceSession } from './device-session.ts'
import { codeOf } from './failure-code.ts'

const ASK_AGAIN_MS = { withoutDelivery: 60_000, switchedOff: 30_000 }

export interface Credentials {
  readonly serverUrl: string | null
  readonly posToken: string | null
  readonly deviceKey: DeviceKey | undefined
}

const capabilitiesSchema = z.object({ protocol: z.literal('durable-v2'), enabled: z.unknown() })
const sessionSchema = z.object({
  token: z.string().min(1),
  deviceId: z.string(),
  tenantId: z.string().min(1),
  branchId: z.string().min(1),
})

/** A server and one set of credentials: whether it offers durable delivery to them, and the device's session there. */
export class DeliveryConnection {
  readonly credentials: Credentials
  readonly #server: DeliveryServer
  readonly #end = new AbortController()
  #isOffered = false
  /** The server is to be asked what it offers. */
  #mustAsk = true
  /**
   * Earliest time for the next question, in ms. It holds back `askAgain` as well: 10 seconds after
   * an answer, the server is asked only 20 seconds later.
   */
  #askAgainAt = 0
  #session: DeviceSession | undefined
  #opening: Promise<DeviceSession | undefined> | undefined

  constructor(credentials: Credentials, trustedDomain: string, clock: PlatformClock) {
    this.credentials = credentials
    this.#server = new DeliveryServer(credentials.serverUrl, trustedDomain, clock, this.#end.signal)
  }

  get isOffered(): boolean {
    return this.#isOffered
  }

  /** The server no longer knows what it has offered. */
  askAgain(): void {
    this.#mustAsk = true
  }

  /** The session in force; undefined while the server offers no durable delivery. */
  open(): Promise<DeviceSession | undefined> {
    // Callers that come at the same time share one attempt, so they can't sign in twice. It is
    // forgotten when it settles, so a failure isn't handed to later callers.
    this.#opening ??= this.#open().finally(() => {
      this.#opening = undefined
    })
    return this.#opening
  }

  /** Ends whatever is being asked. */
  close(): void {
    // An aborted signal can't be reset, so closing is final.
    this.#end.abort(new Error('DELIVERY_CONNECTION_FAILED'))
  }

  async #open(): Promise<DeviceSession | undefined> {
    if (this.#mustAsk && nowMs() >= this.#askAgainAt) await this.#askWhatIsOffered()
    if (!this.#isOffered) return undefined
    if (!this.#session || this.#session.isOver) this.#session = await this.#signIn()
    return this.#session
  }

  async #askWhatIsOffered(): Promise<void> {
    try {
      const { enabled } = await this.#server.ask({
        path: '/capabilities',
        headers: this.#posToken,
        answer: capabilitiesSchema,
        otherwise: 'UNSUPPORTED_DELIVERY_PROTOCOL',
      })
      // Only a literal true counts as an offer. Otherwise `#mustAsk` stays set and the question is
      // repeated after 30 seconds.
      this.#isOffered = enabled === true
      this.#mustAsk = !this.#isOffered
      this.#askAgainAt = nowMs() + ASK_AGAIN_MS.switchedOff
    } catch (failure) {
      // A 404 means the server has no such delivery, which is an answer and good for a minute.
      // Other failures go to the caller and leave the time of the next question as it was.
      if (codeOf(failure) !== 'DELIVERY_HTTP_404') throw failure
      this.#isOffered = false
      this.#askAgainAt = nowMs() + ASK_AGAIN_MS.withoutDelivery
    }
  }

  async #signIn(): Promise<DeviceSession> {
    const { serverUrl, deviceKey } = this.credentials
    if (!deviceKey || serverUrl === null) throw new Error('REGISTERED_DEVICE_REQUIRED')
    const { token, ...device } = await this.#server.ask({
      path: '/session',
      headers: { ...this.#posToken, 'x-device-key': deviceKey.apiKey },
      body: {},
      answer: sessionSchema,
      otherwise: 'INVALID_DEVICE_SESSION',
    })
    // A session for another device would claim orders in its name.
    if (device.deviceId !== deviceKey.deviceId) throw new Error('INVALID_DEVICE_SESSION')
    return new DeviceSession(this.#server, deliveryScope({ ...device, serverUrl }), token)
  }

  get #posToken() {
    return { 'x-pos-token': this.credentials.posToken ?? '' }
  }
}
