import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { onlineMessages } from '#contract/messages/online-messages.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import type {
  OnlineOrderMapping,
  OnlineOrdersSettingsInput,
  OnlineOrdersStatus,
  PollResult,
  SyncFailure,
} from '#contract/online.ts'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { type BackgroundJobs, type Handled, type Job, reasonOf } from '#main/runtime/index.ts'
import { normalizeServerUrl } from './connection/addresses.ts'
import type { OnlineOrdersStore } from './connection/online-orders-store.ts'
import type { HybridOrderSync } from './delivery/hybrid-order-sync.ts'
import type { OtherBusiness } from './other-business.ts'
import type { OrderPolling } from './polling/order-polling.ts'

const EVERY_MS = 10_000
/** The start needs the processor for itself. */
const FIRST_AFTER_MS = 1_000

const INACTIVE: PollResult = { ok: false, created: 0, updated: 0, skipped: 0, message: 'INACTIVE' }

type NewSettings = Handled<OnlineOrdersSettingsInput, 'enabled' | 'serverUrl' | 'token'>

interface Parts {
  readonly store: OnlineOrdersStore
  readonly delivery: HybridOrderSync
  readonly polling: OrderPolling
  readonly otherBusiness?: OtherBusiness | undefined
  /** Adds the number by which people know the order. */
  readonly nameFailure: (failure: SyncFailure) => SyncFailure
  /** Absent: nothing is received, as while the device has no business yet. */
  readonly jobs?: BackgroundJobs
}

/**
 * Takes in the orders of the ordering platform and reports back. Durable delivery does it wherever the server offers
 * it; otherwise the orders are polled.
 */
export class OnlineOrdersService {
  readonly #store: OnlineOrdersStore
  readonly #delivery: HybridOrderSync
  readonly #polling: OrderPolling
  readonly #otherBusiness: OtherBusiness | undefined
  readonly #nameFailure: Parts['nameFailure']
  readonly #exchanges: Job | undefined
  readonly #pushes: Job | undefined
  #isForced = false
  #lastResult = INACTIVE

  constructor({ store, delivery, polling, otherBusiness, nameFailure, jobs }: Parts) {
    this.#store = store
    this.#delivery = delivery
    this.#polling = polling
    this.#otherBusiness = otherBusiness
    this.#nameFailure = nameFailure
    const scope = 'online-orders'
    this.#pushes = jobs?.add({ scope, run: signal => this.#push(signal) })
    this.#exchanges = jobs?.add({
      scope,
      firstAfterMs: FIRST_AFTER_MS,
      everyMs: EVERY_MS,
      run: signal => this.#exchange(signal),
    })
  }

  isActive(): boolean {
    return this.#exchanges !== undefined && this.#store.isConnected
  }

  status(): OnlineOrdersStatus {
    const { cursor } = this.#store.position
    const delivery = this.#delivery.status()
    const { lastError, lastErrorAt } = delivery
    const { pendingOrders, failures } = (this.#delivery.active ? this.#delivery : this.#polling).diagnostics()
    return {
      ...this.#store.settings,
      ...this.#store.telemetry,
      active: this.isActive(),
      waitingFor: this.#otherBusiness?.ifReceiving,
      cursor,
      pendingPushes: this.#store.allPushes().length,
      // orders aren't polled either while it is unknown what the server offers
      ...(lastError && { lastError, lastErrorAt }),
      ...(this.#delivery.active && delivery),
      pendingOrders,
      failures: failures.map(this.#nameFailure),
    }
  }

  async saveSettings({ enabled, serverUrl, token }: NewSettings): Promise<OnlineOrdersStatus> {
    const address = serverUrl && normalizeServerUrl(serverUrl)
    if (serverUrl && !address) throw refusal(onlineMessages.serverWithoutHttps)
    // a connection that was set up by hand belongs to no account
    const isByHand = token !== undefined || serverUrl !== undefined
    const settings = {
      ...(enabled !== undefined && { enabled }),
      ...(serverUrl !== undefined && { serverUrl: address || null }),
      ...(token !== undefined && { token: token?.trim() || null }),
      ...(isByHand && { code: null }),
    }
    const next = { enabled: this.#store.settings.enabled, token: this.#store.token(), ...settings }
    if (next.enabled && next.token && this.#otherBusiness?.receivesSameOrders(next.token))
      throw refusal(onlineMessages.ordersOfOtherBusiness)
    await this.#store.saveSettings(settings).catch(failure => {
      throw reasonOf(failure) === 'SECURE_STORAGE_UNAVAILABLE'
        ? refusal(onlineMessages.tokenNotStorable)
        : failure
    })
    this.connectionChanged()
    return this.status()
  }

  /** Starts or ends receiving at once. */
  connectionChanged(): void {
    if (this.isActive()) void this.#exchanges?.runNow()
    else this.#delivery.stop()
  }

  /** An order was announced, or a kitchen status may have made one ready to collect. */
  exchangeSoon(): void {
    void this.#exchanges?.runNow()
  }

  async syncNow(): Promise<PollResult> {
    if (!this.isActive()) return INACTIVE
    this.#isForced = true
    await this.#exchanges?.runNow()
    return this.#lastResult
  }

  async testConnection(): Promise<Pick<PollResult, 'ok' | 'message'>> {
    if (this.isActive() && this.#delivery.active) {
      const { ok, message } = await this.syncNow()
      return { ok, message }
    }
    return (await this.#delivery.testConnection()) ?? (await this.#polling.testConnection())
  }

  /** All open ones, then the newest. */
  listOrders(): readonly OnlineOrderMapping[] {
    const both = [this.#delivery.listOrders(), this.#polling.listOrders()]
    const [orders = [], earlier = []] = this.#delivery.active ? both : both.reverse()
    // from before the platform went over to durable delivery, or back to polling
    const ids = new Set(orders.map(order => order.onlineOrderId))
    return [...orders, ...earlier.filter(order => !ids.has(order.onlineOrderId))]
  }

  /** Opens an order as a suspended sale, which the register completes. */
  async checkout(kitchenOrderId: string, actor: AuthenticatedUser): Promise<{ saleId: string }> {
    // what the platform says meanwhile wouldn't arrive
    if (!this.isActive()) throw refusal(orderMessages.onlineReceivingStopped)
    const { checkout } = this.#polling
    const saleId = checkout.isPolled(kitchenOrderId)
      ? undefined
      : await this.#delivery.checkout(kitchenOrderId, actor)
    return { saleId: saleId ?? checkout.open(kitchenOrderId, actor) }
  }

  /** Staff have moved a kitchen order. */
  notifyLocalStatus(kitchenOrderId: string, status: RestaurantOrderStatus): void {
    if (this.#delivery.active) this.exchangeSoon()
    else if (this.#polling.noteKitchenStatus(kitchenOrderId, status)) void this.#pushes?.runNow()
  }

  async #exchange(signal: AbortSignal): Promise<void> {
    const forced = this.#isForced
    this.#isForced = false
    try {
      this.#lastResult = await this.#pull(forced, signal)
    } catch (failure) {
      this.#lastResult = { ...INACTIVE, message: 'FAILED' } // the job logs it
      throw failure
    }
    void this.#pushes?.runNow() // the platform may be slow to take them, and the next orders shouldn't wait
  }

  async #pull(forced: boolean, signal: AbortSignal): Promise<PollResult> {
    if (!this.isActive()) return INACTIVE
    const delivered = await this.#delivery.poll({ forced, signal })
    if (delivered) return delivered
    if (this.#delivery.status().lastError) return { ...INACTIVE, message: 'DELIVERY_UNAVAILABLE' }
    return this.#polling.pull(signal)
  }

  async #push(signal: AbortSignal): Promise<void> {
    if (this.isActive() && !this.#delivery.active) await this.#polling.flushPushes(signal)
    await this.#store.save()
  }
}
