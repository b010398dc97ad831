import { setImmediate } from 'node:timers/promises'
import type { PollResult } from '#contract/online.ts'
import type { Db } from '#main/runtime/index.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import { arrivalOf } from '../order/arrival.ts'
import { findDelivered } from './delivered-orders.ts'
import { type DeliveryEvent, inOrder, type OfferedEvent, readDeliveryEvent } from './delivery-event.ts'
import { type DeliveryScope, lastReadOf } from './delivery-scope.ts'
import { type DeviceSession, EVENTS_ON_PAGE } from './device-session.ts'
import { codeOf } from './failure-code.ts'
import { holdEvent, isHeld, releaseHeld, takeTurn } from './held-events.ts'
import { polledBefore } from './polled-before.ts'
import { confirmReceipts, MAX_RECEIPTS, unconfirmedReceipts, writeReceipt } from './receipts.ts'
import { storeOrder } from './store-order.ts'

const MAX_PAGES = 10

export type Counts = { -readonly [Kind in 'created' | 'updated' | 'skipped']: PollResult[Kind] }

/** Takes in what the platform delivers, and confirms what is stored. */
export class EventIntake {
  readonly #db: Db
  readonly #store: OnlineOrdersStore
  /** Receipts that the platform never takes don't keep the later ones waiting. */
  #sentUpTo = 0

  constructor(db: Db, store: OnlineOrdersStore) {
    this.#db = db
    this.#store = store
  }

  /** Returns true when more may be waiting. */
  async receive(session: DeviceSession, counts: Counts): Promise<boolean> {
    const { scope } = session
    for (let page = 0; page < MAX_PAGES; page++) {
      const after = lastReadOf(this.#db, scope)
      const events = await session.events(after)
      const offered = inOrder(events, after)
      for (const event of offered) counts[await this.#take(session, event, { among: offered })]++
      if (events.length < EVENTS_ON_PAGE || lastReadOf(this.#db, scope) === after) return false
    }
    return true
  }

  /** Asks for one page of those that couldn't be stored. */
  async retryHeld(session: DeviceSession, counts: Counts, { forced }: { forced: boolean }): Promise<void> {
    const { scope } = session
    const lowest = takeTurn(this.#db, scope, { forced })
    if (lowest === undefined) return
    const after = lowest - 1
    const page = await session.events(after)
    const events = inOrder(page, after)
    const stillHeld: number[] = []
    for (const event of events)
      if (isHeld(this.#db, scope, event)) {
        const outcome = await this.#take(session, event)
        if (outcome === 'skipped') stillHeld.push(event.position)
        else counts[outcome]++
      }
    // what the page leaves out is no longer offered
    const upTo = page.length < EVENTS_ON_PAGE ? Number.MAX_SAFE_INTEGER : (events.at(-1)?.position ?? after)
    releaseHeld(this.#db, scope, { after, upTo }, stillHeld)
    await this.confirm(session)
  }

  /** Tells the platform what is stored: the rest is delivered again. */
  async confirm(session: DeviceSession): Promise<void> {
    for (let batch = 0; batch < MAX_PAGES; batch++) {
      const receipts = unconfirmedReceipts(this.#db, session.scope, this.#sentUpTo)
      this.#sentUpTo = (receipts.length === MAX_RECEIPTS && receipts.at(-1)?.seq) || 0
      if (receipts.length > 0) confirmReceipts(this.#db, session.scope, await session.acknowledge(receipts))
      if (this.#sentUpTo === 0) return
    }
  }

  /** Each event is a transaction of its own, and the till comes first. */
  async #take(
    { scope, signal }: DeviceSession,
    offered: OfferedEvent,
    { among = [] }: { readonly among?: readonly OfferedEvent[] } = {},
  ): Promise<keyof Counts> {
    await setImmediate()
    signal.throwIfAborted()
    const { event, eventId, seq, orderId } = offered
    const storedSeq = findDelivered(this.#db, scope, orderId ?? '')?.eventSeq ?? 0
    if (
      eventId !== undefined &&
      seq !== undefined &&
      (storedSeq > seq || isReplaced(offered, among, scope))
    ) {
      this.#db.transaction(tx => writeReceipt(tx, scope, { eventId, seq }))
      return 'updated'
    }
    let delivered: DeliveryEvent
    try {
      delivered = readDeliveryEvent(event, scope)
    } catch (failure) {
      const code = codeOf(failure)
      if (!code) throw failure
      holdEvent(this.#db, scope, offered, code)
      return 'skipped'
    }
    const polled = polledBefore(this.#store, delivered.order)
    const arrival = arrivalOf(this.#db, this.#store, delivered.order)
    return storeOrder(this.#db, scope, delivered, polled, arrival) ? 'created' : 'updated'
  }
}

/** The page holds a later state of the same order. What lies between the two is no news by the time it is read. */
function isReplaced(event: OfferedEvent, page: readonly OfferedEvent[], scope: DeliveryScope): boolean {
  const last = page.findLast(({ orderId }) => orderId !== undefined && orderId === event.orderId)
  return last !== undefined && last.position > event.position && isReadable(last, scope)
}

function isReadable({ event }: OfferedEvent, scope: DeliveryScope): boolean {
  try {
    return Boolean(readDeliveryEvent(event, scope))
  } catch {
    return false
  }
}
