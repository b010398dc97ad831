import type { OnlineStatus } from '#contract/online.ts'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { kitchenOrderAdapter, OPEN_STATUSES } from '#main/restaurant/index.ts'
import { type Db, inSlices, isoNow, reasonOf } from '#main/runtime/index.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import type { PendingPush } from '../connection/store-file.ts'
import { allDelivered } from '../delivery/delivered-orders.ts'
import { pathBetween, toOnlineStatus, toPosStatus } from '../order/order-status.ts'
import { orderOf } from './order-record.ts'
import { askOrdersServer, refusalText } from './orders-server.ts'
import { keepPolled, noteAccepted } from './polled-orders.ts'
import type { PollingParts } from './polling-parts.ts'

const RETRY_DELAYS_MS: readonly number[] = [5_000, 30_000, 120_000, 600_000, 1_800_000]

interface Failure {
  readonly reason: string
  /** Of the server's answer; absent when none came. */
  readonly status?: number
}

/** Tells the platform how far the kitchen is with its orders. */
export class StatusPushes {
  readonly #db: Db
  readonly #store: OnlineOrdersStore

  constructor({ db, store }: Pick<PollingParts, 'db' | 'store'>) {
    this.#db = db
    this.#store = store
  }

  /** After a start: the process may have ended between a move and its note. */
  async noteMissedMoves(signal?: AbortSignal): Promise<void> {
    for await (const mappings of inSlices(this.#store.listMappings(), 50)) {
      signal?.throwIfAborted()
      for (const { kitchenOrderId, posStatus } of mappings) {
        if (!OPEN_STATUSES.includes(posStatus)) continue
        const status = kitchenOrderAdapter.getStatus(this.#db, kitchenOrderId)
        if (status && status !== posStatus) this.noteKitchenStatus(kitchenOrderId, status)
      }
    }
  }

  /** Staff have moved a kitchen order. Returns whether the platform must be told. */
  noteKitchenStatus(kitchenOrderId: string, posStatus: RestaurantOrderStatus): boolean {
    const mapping = this.#store.findByKitchenOrder(kitchenOrderId)
    if (!mapping) return false
    // it was open before polled orders stood in the inbox, and may still have to be paid
    if (allDelivered(this.#db, mapping.onlineOrderId).length === 0)
      this.#db.transaction(tx => keepPolled(tx, orderOf(mapping), kitchenOrderId, mapping.saleId))
    this.#store.upsertMapping({ ...mapping, posStatus, updatedAt: isoNow() })
    const status = toOnlineStatus(posStatus)
    // nobody knows whether the customer got what was put away
    if (status === mapping.onlineStatus || kitchenOrderAdapter.isPutAway(this.#db, kitchenOrderId))
      return false
    this.#store.queuePush(mapping.onlineOrderId, status)
    return true
  }

  /** Sends what is due. A server that can't be reached is asked once, not for each order. */
  async flushPushes(signal?: AbortSignal): Promise<void> {
    for (let [push] = this.#store.duePushes(); push; [push] = this.#store.duePushes()) {
      const failure = await this.#send(push, signal)
      if (failure) this.#postpone(push, failure)
      else this.#store.resolvePush(push)
      if (failure && !failure.status) return
    }
  }

  /** Step by step, from the last status that the platform has accepted. */
  async #send({ onlineOrderId, status }: PendingPush, signal?: AbortSignal): Promise<Failure | undefined> {
    const mapping = this.#store.findMapping(onlineOrderId)
    const steps = mapping ? pathBetween(toPosStatus(mapping.onlineStatus), toPosStatus(status)) : []
    for (const step of steps) {
      const onlineStatus = toOnlineStatus(step)
      const failure = await this.#sendStep(onlineOrderId, onlineStatus, signal)
      // the platform can be further than was noted, after a crash or while a page was read
      if (failure?.status === 400 && step !== steps.at(-1)) continue
      if (failure) return failure
      noteAccepted(this.#db, onlineOrderId, onlineStatus)
      const current = this.#store.findMapping(onlineOrderId)
      if (current) this.#store.upsertMapping({ ...current, onlineStatus, updatedAt: isoNow() })
    }
    if (steps.length > 0) this.#store.markPush()
    return undefined
  }

  async #sendStep(orderId: string, status: OnlineStatus, signal?: AbortSignal): Promise<Failure | undefined> {
    try {
      const path = `/${encodeURIComponent(orderId)}/status`
      const answer = await askOrdersServer(this.#store, path, { method: 'PATCH', body: { status }, signal })
      return answer.ok ? undefined : { reason: refusalText(answer), status: answer.status }
    } catch (failure) {
      signal?.throwIfAborted()
      return { reason: reasonOf(failure) }
    }
  }

  #postpone(push: PendingPush, { reason, status }: Failure): void {
    // a shop can be without a network for hours, and its customers still wait to hear
    const isOffline = status === undefined
    const delayMs = RETRY_DELAYS_MS[push.attempts] ?? (isOffline ? RETRY_DELAYS_MS.at(-1) : undefined)
    const isDropped = status === 400 || status === 404 || delayMs === undefined
    if (isDropped) this.#store.resolvePush(push)
    else this.#store.retryPushLater(push, reason, delayMs)
    const outcome = isDropped ? 'dropped' : 'will retry'
    this.#store.markError(`status push for ${push.onlineOrderId} ${outcome}: ${reason}`)
  }
}
