import { isDeepStrictEqual } from 'node:util'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import type { OnlineOrderMapping, OnlineOrdersStatus, PollResult, SyncFailure } from '#contract/online.ts'
import type { DeviceKey } from '#main/remote/index.ts'
import type { Db } from '#main/runtime/index.ts'
import type { PlatformSaleService } from '#main/sales/index.ts'
import { unsettledFailures } from '../changes/unsettled-changes.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import { listDelivered } from './delivered-list.ts'
import { type Credentials, DeliveryConnection } from './delivery-connection.ts'
import { deliveryDiagnostics } from './delivery-diagnostics.ts'
import { DeliveryHealth } from './delivery-health.ts'
import { type DeliveryScope, endScope, initializeScope, isOfOtherBranch } from './delivery-scope.ts'
import { ConnectionLost } from './delivery-server.ts'
import type { DeviceSession } from './device-session.ts'
import { type Counts, EventIntake } from './event-intake.ts'
import { codeOf, safeError } from './failure-code.ts'
import { countWaiting, makeAllDue } from './invoice-outbox.ts'
import { reportInvoices } from './invoice-reports.ts'
import { OrderBilling } from './order-billing.ts'
import { WakeUpSocket } from './wake-up-socket.ts'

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
  #health: DeliveryHealth
  #stopsWith: AbortSignal | undefined

  constructor(inputs: Inputs) {
    const { db, store, sales, onOrdersAvailable, log } = inputs
    this.#inputs = inputs
    this.#health = new DeliveryHealth(log)
    this.#intake = new EventIntake(db, store)
    this.#billing = new OrderBilling(db, sales)
    this.#wakeUps = new WakeUpSocket({
      onOrdersAvailable,
      onConnected: () => {
        this.#health.endWait()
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
    this.#billing.noteReleasedTickets()
    if (!this.#hasToken) return undefined
    const connection = this.#connect()
    const counts: Counts = { created: 0, updated: 0, skipped: 0 }
    if (!forced && this.#health.mustWait)
      return this.active ? { ok: false, ...counts, message: 'BACKOFF' } : undefined
    try {
      const session = await connection.open()
      if (!session) {
        endScope(this.#inputs.db)
        this.#wakeUps.close()
        this.#health.noteNothingOffered()
        return undefined
      }
      const refusal = await this.#exchange(session, counts, forced)
      session.signal.throwIfAborted()
      if (refusal) {
        const message = this.#health.noteFailure(refusal)
        this.#health.endWait() // the orders came in, and so should the next ones
        return { ok: false, ...counts, message }
      }
      this.#health.noteSuccess()
      return { ok: true, ...counts, message: 'DURABLE_SYNCED' }
    } catch (failure) {
      signal?.throwIfAborted()
      if (connection !== this.#connection) return { ok: false, ...counts, message: 'INACTIVE' }
      if (codeOf(failure) === 'DELIVERY_HTTP_404') connection.askAgain()
      return { ok: false, ...counts, message: this.#health.noteFailure(failure) }
    }
  }

  status(): OnlineOrdersStatus {
    return {
      protocol: 'durable-v2',
      ...this.#health.telemetry,
      ...(this.#scope && countWaiting(this.#inputs.db, this.#scope)),
    }
  }

  diagnostics(): { pendingOrders: number; failures: readonly SyncFailure[] } {
    const { db } = this.#inputs
    return this.active && this.#scope
      ? deliveryDiagnostics(db, this.#scope)
      : { pendingOrders: 0, failures: unsettledFailures(db) }
  }

  /** All open ones, then the newest. */
  listOrders(): OnlineOrderMapping[] {
    return this.#scope ? listDelivered(this.#inputs.db, this.#scope) : []
  }

  /**
   * Opens an order that awaits payment as a ticket, and returns the ticket's sale. Undefined without durable delivery.
   */
  async checkout(kitchenOrderId: string, actor: AuthenticatedUser): Promise<string | undefined> {
    try {
      const session = await this.#connect().open()
      return session && (await this.#billing.checkout(session, kitchenOrderId, actor))
    } catch (failure) {
      const code = codeOf(failure)
      if (!code) throw failure
      this.#inputs.log(`checkout: ${code}`)
      throw refusal(orderMessages.onlineOrderNotOpened)
    }
  }

  /** Signs in at the server, takes nothing in and leaves nothing open. Undefined without durable delivery. */
  async testConnection(signal?: AbortSignal): Promise<{ ok: boolean; message: string } | undefined> {
    if (!this.#hasToken) return undefined
    const connection = this.#newConnection(this.#credentials())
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
    this.#health = new DeliveryHealth(this.#inputs.log)
  }

  /** Fails if no orders can be taken in. Returns what the platform refused otherwise. */
  async #exchange(session: DeviceSession, counts: Counts, forced: boolean): Promise<unknown> {
    const { db, store, onOrdersAvailable } = this.#inputs
    const { scope, token } = session
    if (isOfOtherBranch(db, scope)) await store.beginConnection()
    initializeScope(db, scope)
    this.#scope = scope
    if (forced) makeAllDue(db, scope)
    await this.#wakeUps.listen(scope.serverUrl, token)
    const hasMore = await this.#intake.receive(session, counts)
    if (hasMore) onOrdersAvailable()
    // an order that seems unpaid may have been paid or cancelled since
    const billing = [
      () => this.#billing.billHandOvers(session),
      () => this.#billing.billPaid(session),
      () => this.#billing.billHandedOver(session),
    ]
    const steps = [
      () => this.#intake.confirm(session),
      ...(hasMore ? [] : billing),
      () => reportInvoices(db, session),
      () => this.#intake.retryHeld(session, counts, { forced }),
    ]
    let refusal: unknown
    for (const step of steps)
      try {
        await step()
      } catch (failure) {
        session.signal.throwIfAborted()
        // a single request that always fails or hangs must not keep the other steps from their work
        if (!(failure instanceof ConnectionLost)) refusal ??= failure
      }
    return refusal
  }

  /** With other credentials, everything begins anew. */
  #connect(): DeliveryConnection {
    const credentials = this.#credentials()
    if (!this.#connection || !isDeepStrictEqual(credentials, this.#connection.credentials)) {
      this.stop()
      this.#connection = this.#newConnection(credentials)
    }
    return this.#connection
  }

  #newConnection(credentials: Credentials): DeliveryConnection {
    const { store, trustedDeliveryDomain } = this.#inputs
    return new DeliveryConnection(credentials, trustedDeliveryDomain, store.clock)
  }

  /** Without one, or while it can't be decrypted, the platform would only refuse whatever is asked. */
  get #hasToken(): boolean {
    return this.#inputs.store.token() !== null
  }

  #credentials(): Credentials {
    const { store, deviceKey } = this.#inputs
    return { serverUrl: store.settings.serverUrl, posToken: store.token(), deviceKey: deviceKey() }
  }

  #stopWith(signal: AbortSignal | undefined): void {
    signal?.throwIfAborted()
    if (!signal || signal === this.#stopsWith) return
    this.#stopsWith = signal
    signal.addEventListener('abort', () => this.stop(), { once: true })
  }
}
