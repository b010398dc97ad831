import { isDeepStrictEqual } from 'node:util'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { formMessages } from '#contract/form-messages.ts'
import type { OnlineOrderMapping, OnlineOrdersStatus, PollResult, SyncFailure } from '#contract/online.ts'
import type { DeviceKey } from '#main/remote/index.ts'
import { type Db, isoNow, nowMs, recordError } from '#main/runtime/index.ts'
import type { PlatformSaleService } from '#main/sales/index.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import { backOffMs } from './back-off.ts'
import { listDelivered } from './delivered-orders.ts'
import { DeliveryConnection } from './delivery-connection.ts'
import { deliveryDiagnostics } from './delivery-diagnostics.ts'
import { type DeliveryScope, initializeScope } from './delivery-scope.ts'
import { ConnectionLost } from './delivery-server.ts'
import type { DeviceSession } from './device-session.ts'
import { type Counts, EventIntake } from './event-intake.ts'
import { codeOf, safeError } from './failure-code.ts'
import { countWaiting, makeAllDue } from './invoice-outbox.ts'
import { reportInvoices } from './invoice-reports.ts'
import { OrderBilling } from './order-billing.ts'
import { WakeUpSocket } from './wake-up-socket.ts'

const LONGEST_WAIT_MS = 120_000

type Telemetry = Pick<OnlineOrdersStatus, 'connection' | 'lastPullAt' | 'lastError'>
const DISCONNECTED: Telemetry = { connection: 'disconnected', lastPullAt: null, lastError: null }

interface Inputs {
  readonly db: Db
  readonly store: OnlineOrdersStore
  readonly sales: PlatformSaleService
  deviceKey(): DeviceKey | undefined
  readonly trustedDeliveryDomain: string
  /** A pass is due. */
  onOrdersAvailable(): void
  log(message: string): void
}

interface PollOptions {
  /** Also while it would wait after a failure. Everything that failed before is tried at once. */
  readonly forced?: boolean
  readonly signal?: AbortSignal
}

/**
 * Takes in orders from a server that offers durable delivery, bills them and reports their invoices. One pass runs at a
 * time; the caller sees to that.
 */
export class HybridOrderSync {
  readonly #inputs: Inputs
  readonly #intake: EventIntake
  readonly #billing: OrderBilling
  readonly #wakeUps: WakeUpSocket
  #connection: DeliveryConnection | undefined
  #scope: DeliveryScope | undefined
  #telemetry = DISCONNECTED
  #failures = 0
  #retryAt = 0
  #stopsWith: AbortSignal | undefined

  constructor(inputs: Inputs) {
    const { db, store, sales, onOrdersAvailable } = inputs
    this.#inputs = inputs
    this.#intake = new EventIntake(db, store)
    this.#billing = new OrderBilling(db, sales)
    this.#wakeUps = new WakeUpSocket({
      onOrdersAvailable,
      onConnected: () => {
        this.#retryAt = 0
        onOrdersAvailable()
      },
    })
  }

  /** The server offers durable delivery. */
  get active(): boolean {
    return this.#connection?.isOffered ?? false
  }

  /**
   * One pass. Undefined when durable delivery doesn't apply now. The wake-up socket stays open until `stop`, or until the
   * signal aborts.
   */
  async poll({ forced = false, signal }: PollOptions): Promise<PollResult | undefined> {
    this.#stopWith(signal)
    const connection = this.#connect()
    const counts: Counts = { created: 0, updated: 0, skipped: 0 }
    if (!forced && nowMs() < this.#retryAt)
      return this.active ? { ok: false, ...counts, message: 'BACKOFF' } : undefined
    try {
      const session = await connection.open()
      if (!session) {
        this.#noteOutcome({ lastError: null })
        return undefined
      }
      await this.#exchange(session, counts, forced)
      session.signal.throwIfAborted()
      this.#noteOutcome({ connection: 'connected', lastPullAt: isoNow(), lastError: null })
      return { ok: true, ...counts, message: 'DURABLE_SYNCED' }
    } catch (failure) {
      signal?.throwIfAborted()
      if (connection !== this.#connection) return { ok: false, ...counts, message: 'INACTIVE' }
      return { ok: false, ...counts, message: this.#noteFailure(failure) }
    }
  }

  status(): OnlineOrdersStatus {
    return {
      protocol: 'durable-v2',
      ...this.#telemetry,
      ...(this.#scope && countWaiting(this.#inputs.db, this.#scope)),
    }
  }

  diagnostics(): { pendingOrders: number; failures: readonly SyncFailure[] } {
    return this.#scope
      ? deliveryDiagnostics(this.#inputs.db, this.#scope)
      : { pendingOrders: 0, failures: [] }
  }

  /** The newest 200, newest first. */
  listOrders(): OnlineOrderMapping[] {
    return this.#scope ? listDelivered(this.#inputs.db, this.#scope) : []
  }

  /** Opens an order that awaits payment as a ticket, and returns the ticket's sale. */
  async checkout(kitchenOrderId: string, actor: AuthenticatedUser): Promise<string> {
    try {
      const session = this.#inputs.store.settings.enabled ? await this.#connect().open() : undefined
      if (!session) throw refusal(formMessages.onlineOrderNotHere.en)
      return await this.#billing.checkout(session, kitchenOrderId, actor)
    } catch (failure) {
      const code = codeOf(failure)
      if (!code) throw failure
      this.#inputs.log(`checkout: ${code}`)
      throw refusal(formMessages.orderingPlatformUnreachable.en)
    }
  }

  /** Signs in at the server, takes nothing in and leaves nothing open. Undefined without durable delivery. */
  async testConnection(signal?: AbortSignal): Promise<{ ok: boolean; message: string } | undefined> {
    const connection = this.#newConnection()
    const close = () => connection.close()
    signal?.addEventListener('abort', close)
    try {
      return (await connection.open()) && { ok: true, message: 'OK' }
    } catch (failure) {
      return { ok: false, message: safeError(failure) }
    } finally {
      signal?.removeEventListener('abort', close)
      close()
    }
  }

  /** Ends the session and whatever is under way. A later pass begins anew. */
  stop(): void {
    this.#wakeUps.close()
    this.#connection?.close()
    this.#connection = undefined
    this.#scope = undefined
    this.#telemetry = DISCONNECTED
    this.#failures = 0
    this.#retryAt = 0
  }

  async #exchange(session: DeviceSession, counts: Counts, forced: boolean): Promise<void> {
    const { db } = this.#inputs
    const { scope, token } = session
    initializeScope(db, scope)
    this.#scope = scope
    if (forced) makeAllDue(db, scope)
    await this.#wakeUps.listen(scope.serverUrl, token)
    await this.#intake.receive(session, counts)
    try {
      await this.#billing.billOrders(session)
      await reportInvoices(db, session)
      await this.#intake.retryHeld(session, counts, { forced })
    } catch (failure) {
      // the orders are in; if the server is gone, the next pass says so
      if (!(failure instanceof ConnectionLost)) throw failure
    }
  }

  /** With any other credentials, everything begins anew. */
  #connect(): DeliveryConnection {
    const connection = this.#newConnection()
    if (!isDeepStrictEqual(connection.credentials, this.#connection?.credentials)) {
      this.stop()
      this.#connection = connection
    }
    return this.#connection ?? connection
  }

  #newConnection(): DeliveryConnection {
    const { store, deviceKey, trustedDeliveryDomain } = this.#inputs
    const credentials = {
      serverUrl: store.settings.serverUrl,
      posToken: store.token(),
      deviceKey: deviceKey(),
    }
    return new DeliveryConnection(credentials, trustedDeliveryDomain)
  }

  #stopWith(signal: AbortSignal | undefined): void {
    signal?.throwIfAborted()
    if (!signal || signal === this.#stopsWith) return
    this.#stopsWith = signal
    signal.addEventListener('abort', () => this.stop(), { once: true })
  }

  #noteOutcome(telemetry: Partial<Telemetry>): void {
    this.#telemetry = { ...this.#telemetry, ...telemetry }
    this.#failures = 0
    this.#retryAt = 0
  }

  #noteFailure(failure: unknown): string {
    const { lastError } = this.#telemetry
    const message = safeError(failure)
    this.#telemetry = { ...this.#telemetry, connection: 'disconnected', lastError: message }
    this.#retryAt = nowMs() + backOffMs(this.#failures++, LONGEST_WAIT_MS)
    // a shop can be without a network for days
    if (message !== lastError) {
      this.#inputs.log(message)
      if (!codeOf(failure)) recordError('hybrid-orders', failure)
    }
    return message
  }
}
