import { randomUUID } from 'node:crypto'
import type { OnlineStatus } from '#contract/online.ts'
import { isoNow } from '#main/runtime/index.ts'

/** An order or event as it is sent. Tests may set any field to anything, also to something wrong. */
export type Fields = Readonly<Record<string, unknown>>

/** An invoice that the shop has reported. */
export interface ReportedInvoice {
  readonly eventId: string
  readonly deviceId: string
  readonly saleId: string
  readonly invoiceNumber: string
  readonly totalCents: number
  readonly paidCents: number
  readonly paymentMethods: readonly string[]
}

export interface Claim {
  readonly deviceId: string
  readonly claimToken: string
}

export interface HeldOrder {
  readonly id: string
  record: Fields
  /** What the shop has set, in order. */
  readonly statuses: OnlineStatus[]
  readonly invoices: ReportedInvoice[]
  claim?: Claim
  updatedAt: string
  /** The number of its last change. */
  changed: number
}

export interface OrderEvent {
  readonly seq: number
  readonly id: string
  readonly order: HeldOrder
  /** The order as it was then. */
  record: Fields
  overrides: Fields
}

const ITEM = { product_name: 'قهوة عربية', quantity: 1, unit_price: 11.5, total_price: 11.5 }

/** The orders of one branch. Every change gets the branch's next number. */
export class OrderBook {
  readonly branchId = 'branch-1'
  readonly orders = new Map<string, HeldOrder>()
  readonly events: OrderEvent[] = []
  readonly #onEvent: () => void

  constructor(onEvent: () => void) {
    this.#onEvent = onEvent
  }

  place(fields: Fields, event: Fields): string {
    const { items = [ITEM] } = fields
    const record: Fields = {
      id: randomUUID(),
      number: this.orders.size + 1,
      branch_id: this.branchId,
      vehicle_number: null,
      status: 'received',
      payment_status: 'unpaid',
      total_amount: totalOf(items),
      orderType: 'drive-thru',
      created_at: sqlNow(),
      ...fields,
      items,
    }
    const id = typeof record.id === 'string' ? record.id : randomUUID()
    const order = { id, record, statuses: [], invoices: [], updatedAt: '', changed: 0 }
    this.orders.set(id, order)
    this.#write(order, fields, event)
    return id
  }

  change(order: HeldOrder, fields: Fields, event: Fields = {}): void {
    this.#write(order, fields, event)
  }

  /** Without a new event: those that went out wrong are mended in their place. */
  correct(order: HeldOrder, fields: Fields): void {
    order.record = { ...order.record, ...fields }
    for (const event of this.events)
      if (event.order === order) Object.assign(event, { record: order.record, overrides: {} })
  }

  #write(order: HeldOrder, fields: Fields, overrides: Fields): void {
    const total = fields.items !== undefined && { total_amount: totalOf(fields.items) }
    const record = { ...order.record, updated_at: sqlNow(), ...total, ...fields }
    const seq = this.events.length + 1
    order.record = record
    order.updatedAt = String(record.updated_at)
    order.changed = seq
    this.events.push({ seq, id: randomUUID(), order, record, overrides })
    this.#onEvent()
  }
}

const sqlNow = () => isoNow().slice(0, 19).replace('T', ' ')

function totalOf(items: unknown): number {
  const prices = Array.isArray(items) ? items.map(item => Number(Object(item).total_price) || 0) : []
  return Math.round(prices.reduce((sum, price) => sum + price * 100, 0)) / 100
}
