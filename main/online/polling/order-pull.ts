/*
 * Fetches changed orders page by page, takes them in one at a time and moves the stored position
 * on after each page. An entry is read and checked first; a good one is applied to the kitchen and
 * the records and may lead to a sale, a bad one is noted and skipped. The position moves only when
 * a page is done, so a page cut short is delivered again and taking in an order has to bear
 * repetition.
 */
import { setImmediate } from 'node:timers/promises'
import { nowMs, reasonOf } from '#main/runtime/index.ts'
import {
  type NormalizedOnlineOrder,
  normalizeOnlineOrder,
  parseOnlineOrder,
} from '../order/platform-order.ts'
import { platformTime } from '../order/platform-time.ts'
import { applyRemote } from './apply-remote.ts'
import { listFaulty, unlistFaulty } from './faulty-orders.ts'
import { cursorAfter, ordersOn, pageQuery } from './order-pages.ts'
import { askOrdersServer } from './orders-server.ts'
import type { PaidOrderSales } from './paid-order-sales.ts'
import type { PollingParts } from './polling-parts.ts'

const PAGES_AT_ONCE = 5
const FIRST_SYNC_LOOKBACK_MS = 2 * 3_600_000
/** A wrong time further ahead would hide every order until then. */
const FURTHEST_AHEAD_MS = 24 * 3_600_000
const MAX_FAULTS_NOTED = 1000
const MAX_ID_LENGTH = 128

export type PullCounts = { created: number; updated: number; skipped: number }

/** Walks through the orders that have changed, page by page. */
export class OrderPull {
  readonly #parts: PollingParts
  readonly #sales: PaidOrderSales
  /** They are logged once, although the newest orders are delivered again and again. */
  readonly #faults = new Set<string>()

  constructor(parts: PollingParts, sales: PaidOrderSales) {
    this.#parts = parts
    this.#sales = sales
  }

  /** Goes on from where the last call ended, over a restart too. Returns whether more orders wait. */
  async readPages(counts: PullCounts, signal?: AbortSignal): Promise<boolean> {
    const { store } = this.#parts
    for (let page = 0; page < PAGES_AT_ONCE; page++) {
      // Kept as read here, because checkpointPull compares against it after the requests and the
      // sales.
      const { position } = store
      const since = position.cursor ?? sqlUtc(nowMs() - FIRST_SYNC_LOOKBACK_MS)
      const answer = await askOrdersServer(store, pageQuery(since, position.pageCursor), { signal })
      let latest = position.pageLatest ?? since
      for (const entry of ordersOn(answer)) {
        // Lets other work of the process run between two orders, and gives a stop the chance to
        // arrive.
        await setImmediate()
        signal?.throwIfAborted()
        const order = this.#read(entry)
        if (order) latest = laterOf(latest, order.updatedAt)
        counts[order ? await this.#takeIn(order) : 'skipped']++
      }
      const pageCursor = cursorAfter(answer, position.pageCursor)
      // While pages follow, the start time stays as it is and the newest time waits in pageLatest.
      // Moving the cursor early would change the query that the page cursor belongs to.
      const next = pageCursor
        ? { cursor: since, pageCursor, pageLatest: latest }
        : { cursor: latest, pageCursor, pageLatest: null }
      // another connection was saved meanwhile, and starts afresh
      if (!store.checkpointPull(position, next)) return true
      if (!pageCursor) return false
      // Writes the progress between pages, so that a restart goes on from here. After the last
      // page this is left to the caller.
      await store.save()
    }
    return true
  }

  async #takeIn(order: NormalizedOnlineOrder): Promise<keyof PullCounts> {
    const { db, store } = this.#parts
    // Has to be read before the order is applied, which may set the record to paid. Only the step
    // from unpaid to paid records a sale here.
    const wasPaid = store.findMapping(order.orderId)?.paymentStatus === 'paid'
    const outcome = applyRemote(db, store, order)
    const mapping = store.findMapping(order.orderId)
    const isCancelled = order.status === 'cancelled' || mapping?.posStatus === 'cancelled'
    if (mapping?.paymentStatus === 'paid' && !wasPaid && !isCancelled)
      await this.#sales.recordPaidSale(order.orderId)
    return outcome === 'none' ? 'skipped' : outcome
  }

  /** An order that breaks a rule is passed over, so that those behind it still arrive. */
  #read(entry: unknown): NormalizedOnlineOrder | undefined {
    const { db } = this.#parts
    try {
      const order = normalizeOnlineOrder(parseOnlineOrder(entry))
      unlistFaulty(db, order.orderId)
      return order
    } catch (failure) {
      // Object() turns null or a plain value into an object without these fields, so even such an
      // entry can be taken apart without throwing.
      const { id, status, awaiting_confirmation: isUnconfirmed } = Object(entry)
      // Nobody waits for an order that is unconfirmed or cancelled, so it is logged but not
      // listed.
      const isExpected = !isUnconfirmed && status !== 'cancelled'
      if (isExpected && typeof id === 'string' && id.length <= MAX_ID_LENGTH) listFaulty(db, id)
      this.#noteFault(id, reasonOf(failure))
      return undefined
    }
  }

  #noteFault(id: unknown, reason: string): void {
    const fault = `online order ${String(id).slice(0, 40)} skipped: ${reason.slice(0, 300)}`
    // Once 1000 different faults are noted, new ones are no longer logged, which bounds the memory
    // used.
    if (this.#faults.has(fault) || this.#faults.size === MAX_FAULTS_NOTED) return
    this.#faults.add(fault)
    this.#parts.log('warn', fault)
  }
}

function laterOf(latest: string, updatedAt: string | null): string {
  // Times are compared as text, which works because they share one form with the largest unit
  // first. A time in the year 9999 lies beyond tomorrow, so the latest time so far is kept.
  const isCredible = updatedAt !== null && updatedAt <= sqlUtc(nowMs() + FURTHEST_AHEAD_MS)
  return isCredible && updatedAt > latest ? updatedAt : latest
}

const sqlUtc = (milliseconds: number): string => platformTime(new Date(milliseconds).toISOString())
