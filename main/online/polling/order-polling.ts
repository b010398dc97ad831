/*
 * Runs a pull from start to end and remembers what matters to the next one: whether the catching
 * up at the start is done, which token was refused and which failure was logged last. A pull
 * checks the pause, reads the pages, then retries sales and notes closed orders, and turns a
 * failure into a result. Kitchen moves go the other way, through noteKitchenStatus and then
 * flushPushes. The helpers share one set of parts, and with it the same database and store.
 */
import type { OnlineOrderMapping, PollResult } from '#contract/online.ts'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { nowMs, reasonOf } from '#main/runtime/index.ts'
import { deliveryDiagnostics } from '../delivery/delivery-diagnostics.ts'
import { adoptRecords } from './adopt-records.ts'
import { unlistOldFaulty } from './faulty-orders.ts'
import { noteClosed } from './note-closed.ts'
import { TOKEN_REJECTED } from './order-pages.ts'
import { OrderPull, type PullCounts } from './order-pull.ts'
import { askOrdersServer } from './orders-server.ts'
import { PaidOrderSales } from './paid-order-sales.ts'
import { PolledCheckout } from './polled-checkout.ts'
import { listPolled } from './polled-list.ts'
import { POLLED } from './polled-orders.ts'
import type { PollingParts } from './polling-parts.ts'
import { StatusPushes } from './status-pushes.ts'
import { trustRecords } from './trust-records.ts'

const REJECTED_TOKEN_RETRY_MS = 30 * 60_000

/** Takes in the platform's orders and reports back, where the server has no durable delivery. */
export class OrderPolling {
  readonly #parts: PollingParts
  readonly #sales: PaidOrderSales
  readonly #orders: OrderPull
  readonly #pushes: StatusPushes
  readonly checkout: PolledCheckout
  #isFirstPull = true
  #rejected: { readonly token: string | null; readonly at: number } | undefined
  /** Logged once, not at every pull. */
  #failure: string | undefined

  constructor(parts: PollingParts) {
    this.#parts = parts
    this.#sales = new PaidOrderSales(parts)
    this.#orders = new OrderPull(parts, this.#sales)
    this.#pushes = new StatusPushes(parts)
    this.checkout = new PolledCheckout(parts)
  }

  /** One at a time. Rejects when it is aborted, or when the store can't be written. */
  async pull(signal?: AbortSignal): Promise<PollResult> {
    const { store } = this.#parts
    // Read before anything is asked, so that a refusal is tied to this token even if staff save
    // another one during the pull.
    const token = store.token()
    // Filled in place while the pages are read. A pull that fails on its third page still reports
    // the orders of the first two.
    const counts: PullCounts = { created: 0, updated: 0, skipped: 0 }
    if (this.#isPausedFor(token)) return { ok: false, ...counts, message: TOKEN_REJECTED }
    const result = await this.#readOrders(counts, signal).catch((failure: unknown) => {
      // A stop must reject and not pass for a server failure, which would be logged and stored as
      // the last error.
      signal?.throwIfAborted()
      return this.#failed(reasonOf(failure), token)
    })
    // Reached after a failure too, so that the noted error and any progress made before it are
    // written.
    await store.save()
    return { ...result, ...counts }
  }

  /** Orders that await payment, and what needs a look. */
  diagnostics() {
    return deliveryDiagnostics(this.#parts.db, POLLED)
  }

  /** All open ones, then the newest. */
  listOrders(): OnlineOrderMapping[] {
    return listPolled(this.#parts.db, this.#parts.store)
  }

  /** Staff have moved a kitchen order. Returns whether the platform must be told. */
  noteKitchenStatus(kitchenOrderId: string, status: RestaurantOrderStatus): boolean {
    return this.#pushes.noteKitchenStatus(kitchenOrderId, status)
  }

  flushPushes(signal?: AbortSignal): Promise<void> {
    return this.#pushes.flushPushes(signal)
  }

  async testConnection(signal?: AbortSignal): Promise<Pick<PollResult, 'ok' | 'message'>> {
    try {
      const { status, ok } = await askOrdersServer(this.#parts.store, '?limit=1', { signal })
      if (status === 401) return { ok, message: TOKEN_REJECTED }
      return { ok, message: ok ? 'OK' : `SERVER_HTTP_${status}` }
    } catch (failure) {
      return { ok: false, message: reasonOf(failure) }
    }
  }

  /** Each pull would only be refused again. */
  #isPausedFor(token: string | null): boolean {
    // Before a refusal the left side is undefined, which doesn't equal a token of null either, so
    // nothing is paused.
    const rejected = this.#rejected
    return rejected?.token === token && nowMs() - rejected.at < REJECTED_TOKEN_RETRY_MS
  }

  async #readOrders(counts: PullCounts, signal?: AbortSignal) {
    // The flag is cleared only after all three steps. If one of them fails, the next pull does
    // them again before it reads any orders.
    if (this.#isFirstPull) {
      await trustRecords(this.#parts, signal)
      // what the kitchen lacks is no move of its staff
      await adoptRecords(this.#parts, signal)
      await this.#pushes.noteMissedMoves(signal)
    }
    this.#isFirstPull = false
    const hasMore = await this.#orders.readPages(counts, signal)
    this.#parts.store.markPull()
    this.#rejected = undefined
    this.#failure = undefined
    unlistOldFaulty(this.#parts.db)
    // Comes before noteClosed, so that an order whose sale succeeds now can be noted as closed in
    // the same pull.
    await this.#sales.retryPendingPaidSales(signal)
    await noteClosed(this.#parts, signal)
    return { ok: true, message: hasMore ? 'MORE_PENDING' : 'SYNCED' }
  }

  #failed(message: string, token: string | null) {
    const { store, log } = this.#parts
    const isRejected = message === TOKEN_REJECTED
    if (isRejected) this.#rejected = { token, at: nowMs() }
    const pause = isRejected ? ' — paused until a new token is saved (retry in 30 min)' : ''
    // The same message in a row is logged once. A pull that reads its pages clears it, so a
    // failure that returns later is logged again.
    if (message !== this.#failure) log('warn', `online orders pull failed: ${message}${pause}`)
    this.#failure = message
    store.markError(message)
    return { ok: false, message }
  }
}
