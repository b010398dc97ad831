/*
 * Plays the platform's side of order delivery to several devices. A device trades its key for a
 * session token, and the other calls find the device by that token before they do anything else.
 * Events come from the shared order book, while confirmations are kept per device, so one device's
 * receipts don't hide events from another. An order must be claimed before its invoice is
 * accepted, and the first invoice that marks it paid writes a new event into the same book.
 */
import { randomUUID } from 'node:crypto'
import { nowMs } from '#main/runtime/index.ts'
import type { Answer } from '../loopback/answer.ts'
import { readInvoice } from './invoice-receipt.ts'
import type { Claim, Fields, HeldOrder, OrderBook, OrderEvent } from './order-book.ts'
import { answered, check, isText, limitIn, type PlatformCall, pageOf } from './platform-call.ts'
import { newSecret } from './secrets.ts'

/**
 * Five minutes, by the clock of the test.
 */
const SESSION_MS = 300_000

export interface PlatformDevice {
  readonly deviceId: string
  readonly companyId: string
  readonly apiKey: string
}

/** Hands out numbered events to the branch's devices, and takes their receipts, claims and invoices. */
export class DeliveryDesk {
  readonly tenantId = 'restaurant-1'
  readonly #book: OrderBook
  readonly #devices: PlatformDevice[] = []
  /**
   * By token. An ended session stays in the map until all are cleared, so its time must be checked
   * at each use.
   */
  readonly #sessions = new Map<string, { deviceId: string; endsAt: number }>()
  /** By device, the numbers of the events that it has confirmed. */
  readonly #confirmed = new Map<string, Set<number>>()
  /**
   * Ids of the pushed events that were applied, shared by all devices.
   */
  readonly #pushed = new Set<string>()

  /**
   * When set, confirmed events are left out even if a device asks again from position 0. Otherwise
   * the position alone decides.
   */
  readonly #withholdsConfirmed: boolean

  constructor(book: OrderBook, { withholdsConfirmed }: { withholdsConfirmed: boolean }) {
    this.#book = book
    this.#withholdsConfirmed = withholdsConfirmed
  }

  /**
   * Devices aren't removed, so the count gives unique ids. The empty set must be made here,
   * because confirming adds to an existing set and would otherwise be dropped silently.
   */
  newDevice(): PlatformDevice {
    const deviceId = `device-${this.#devices.length + 1}`
    const device = { deviceId, companyId: 'company-1', apiKey: newSecret() }
    this.#devices.push(device)
    this.#confirmed.set(deviceId, new Set())
    return device
  }

  openSession({ header }: PlatformCall): Answer {
    const device = this.#devices.find(({ apiKey }) => apiKey === header('x-device-key'))
    check(device !== undefined, 'UNKNOWN_DEVICE', 401)
    const { deviceId } = device
    const token = newSecret()
    this.#sessions.set(token, { deviceId, endsAt: nowMs() + SESSION_MS })
    return answered({ token, ...this.#scopeOf(deviceId) })
  }

  endSessions(): void {
    this.#sessions.clear()
  }

  /**
   * Gives undefined for an unknown token and for a session that has ended, which includes the very
   * millisecond of its end.
   */
  deviceOf(token: unknown): string | undefined {
    const session = this.#sessions.get(String(token))
    return session && session.endsAt > nowMs() ? session.deviceId : undefined
  }

  /** The events that a device hasn't confirmed. */
  unconfirmed(deviceId: string): readonly OrderEvent[] {
    // For a device without a set the lookup gives undefined, so it gets all events.
    return this.#book.events.filter(({ seq }) => !this.#confirmed.get(deviceId)?.has(seq))
  }

  answer(call: PlatformCall): Answer {
    const deviceId = this.deviceOf(call.header('authorization')?.replace(/^Bearer /, ''))
    check(deviceId !== undefined, 'SESSION_ENDED', 401)
    switch (call.name) {
      case 'GET /events':
        return this.#events(deviceId, call)
      case 'POST /ack':
        return this.#confirm(deviceId, call.body)
      case 'POST /push':
        return this.#take(deviceId, call.body)
    }
    // The id is decoded after the match, so an id with an encoded slash still counts as one path
    // segment.
    const [, orderId] = /^POST \/claims\/([^/]+)$/.exec(call.name) ?? []
    check(orderId !== undefined, 'NOT_FOUND', 404)
    const order = this.#book.orders.get(decodeURIComponent(orderId))
    check(order !== undefined, 'ORDER_NOT_FOUND', 404)
    const claim = this.claim(order, deviceId)
    return answered({ ...claimAsSeenBy(deviceId, claim), saleId: order.invoices[0]?.saleId })
  }

  /** The first device that asks keeps the order. */
  claim(order: HeldOrder, deviceId: string): Claim {
    // Asking again returns the same token, so a device can repeat a claim whose answer was lost.
    order.claim ??= { deviceId, claimToken: `claim-${randomUUID()}` }
    return order.claim
  }

  #scopeOf(deviceId: string) {
    return { deviceId, tenantId: this.tenantId, branchId: this.#book.branchId }
  }

  #events(deviceId: string, { query, faultyPages }: PlatformCall): Answer {
    // A missing position becomes NaN and is refused; a bare null would turn into 0 and quietly
    // start from the beginning. After 2, the page starts with event 3.
    const after = Number(query.get('after') ?? Number.NaN)
    check(Number.isSafeInteger(after) && after >= 0, 'INVALID_POSITION')
    const offered = this.#withholdsConfirmed ? this.unconfirmed(deviceId) : this.#book.events
    const waiting = offered.filter(({ seq }) => seq > after)
    const { entries } = pageOf(waiting, limitIn(query, 100), faultyPages)
    const events = entries.map(event => this.#written(event, deviceId))
    return answered({ ...this.#scopeOf(deviceId), events })
  }

  /**
   * The order is shown as it was at the event, but the claim as it is now. The overrides come
   * last, so a test can replace any field, even the number.
   */
  #written({ seq, id, order, record, overrides }: OrderEvent, deviceId: string): Fields {
    const { items, ...rest } = record
    return {
      event_id: id,
      seq,
      payload_version: 1,
      restaurant_id: this.tenantId,
      branch_id: this.#book.branchId,
      order: rest,
      items,
      ...(order.claim && { processing: claimAsSeenBy(deviceId, order.claim) }),
      ...overrides,
    }
  }

  #confirm(deviceId: string, { receipts }: Fields): Answer {
    check(Array.isArray(receipts) && receipts.length > 0 && receipts.length <= 200, 'INVALID_RECEIPTS')
    // Events are numbered from 1 without gaps, so number 3 sits at index 2. The id there must
    // match too. All receipts are checked before the first is recorded, so one unknown receipt
    // refuses the whole batch.
    const isKnown = ({ eventId, seq }: Fields) => this.#book.events[Number(seq) - 1]?.id === eventId
    check(
      receipts.every(receipt => isText(receipt?.eventId) && isKnown(receipt)),
      'UNKNOWN_RECEIPT',
    )
    for (const { seq } of receipts) this.#confirmed.get(deviceId)?.add(seq)
    return answered({ acknowledged: receipts.map(({ eventId }) => eventId) })
  }

  #take(deviceId: string, { events }: Fields): Answer {
    check(Array.isArray(events) && events.length > 0, 'INVALID_EVENTS')
    return answered({
      results: events.map(event => {
        // Each event gets its own result, so a bad one doesn't stop the rest. Wrapping turns null
        // into an empty object, which is reported as invalid instead of throwing.
        const error = this.#problemOf(deviceId, Object(event))
        return { eventId: event?.eventId, applied: !error, error }
      }),
    })
  }

  /** Applies a pushed event once, or tells why it can't be applied. */
  #problemOf(deviceId: string, event: Fields): string | undefined {
    const { eventId, orderId, kind, claimToken } = event
    if (!isText(eventId) || !isText(orderId)) return 'INVALID_EVENT'
    // Here undefined means success: a repeated push is reported as applied, without a second
    // invoice.
    if (this.#pushed.has(eventId)) return undefined
    if (kind !== 'invoice.completed') return 'UNKNOWN_EVENT_KIND'
    const order = this.#book.orders.get(orderId)
    if (!order) return 'ORDER_NOT_FOUND'
    // An order that nobody has claimed fails here as well.
    if (order.claim?.deviceId !== deviceId || order.claim.claimToken !== claimToken) return 'CLAIM_MISMATCH'
    const invoice = readInvoice(event)
    if (!invoice) return 'INVALID_INVOICE'
    // Remembered after the last check, so a refused event can be sent again under the same id.
    this.#pushed.add(eventId)
    order.invoices.push({ eventId, deviceId, ...invoice })
    // An order that is already paid keeps further invoices but causes no new event.
    if (order.record.payment_status !== 'paid')
      this.#book.change(order, { payment_status: 'paid', payment_method: invoice.paymentMethods[0] })
    return undefined
  }
}

/**
 * The token goes to the owner alone; other devices learn just who holds the order.
 */
function claimAsSeenBy(deviceId: string, claim: Claim): Fields {
  return claim.deviceId === deviceId ? { owned: true, ...claim } : { owned: false, deviceId: claim.deviceId }
}
