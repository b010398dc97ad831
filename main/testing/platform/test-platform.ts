import type { Answer } from '../loopback/answer.ts'
import type { Fault } from '../loopback/faults.ts'
import { type ReceivedRequest, TestServer } from '../loopback/test-server.ts'
import { DeliveryDesk, type PlatformDevice } from './delivery-desk.ts'
import { type Claim, type Fields, type HeldOrder, OrderBook, type ReportedInvoice } from './order-book.ts'
import { answered, check, type FaultyPages, type PlatformCall, refused } from './platform-call.ts'
import { PollingDesk } from './polling-desk.ts'
import { newSecret } from './secrets.ts'
import { type PlatformSite, SiteDesk } from './site-desk.ts'
import type { MenuProduct } from './site-menu.ts'
import { sitePage } from './site-pages.ts'
import { WakeUps } from './wake-ups.ts'

/** The record as it is sent, and what the shop has told about the order. */
type OrderView = Fields & {
  readonly statuses: readonly string[]
  readonly invoices: readonly ReportedInvoice[]
  readonly claim: Claim | undefined
}

interface Options {
  /** Otherwise the platform has no durable delivery, and orders are polled. */
  readonly durable?: boolean
  /** An event that a device has confirmed is never handed out to it again. */
  readonly withholdsConfirmed?: boolean
}

/** `await using platform = await startTestPlatform({ durable: true })` */
export async function startTestPlatform(options: Options = {}): Promise<TestPlatform> {
  const platform = new TestPlatform(options)
  await platform.listening
  return platform
}

/** The ordering platform on the loopback, with one branch of one restaurant. */
class TestPlatform extends TestServer<ReceivedRequest, { readonly kind: FaultyPages }> {
  durable: boolean
  /** Of the shop's connection. */
  posToken = newSecret()
  readonly #book = new OrderBook(() => this.durable && this.#wakeUps.send())
  readonly #delivery: DeliveryDesk
  readonly #polling = new PollingDesk(this.#book)
  readonly #sites = new SiteDesk(() => this.url)
  readonly #wakeUps = new WakeUps(this.http, token => this.#delivery.deviceOf(token) !== undefined)
  readonly device: PlatformDevice

  constructor({ durable = false, withholdsConfirmed = false }: Options) {
    super()
    this.durable = durable
    this.#delivery = new DeliveryDesk(this.#book, { withholdsConfirmed })
    this.device = this.newDevice()
  }

  /** Another computer of the branch. */
  newDevice(): PlatformDevice {
    return this.#delivery.newDevice()
  }

  /** From now on the old one is refused. */
  replacePosToken(): string {
    this.posToken = newSecret()
    return this.posToken
  }

  /** A customer orders. Any field can be given, also a wrong one; so can those of the event that announces it. */
  place(fields: Fields = {}, event: Fields = {}): string {
    return this.#book.place(fields, event)
  }

  change(orderId: string, fields: Fields, event: Fields = {}): void {
    this.#book.change(this.#held(orderId), fields, event)
  }

  /** Mends a faulty order and its events. They keep their numbers, and no new one announces it. */
  correct(orderId: string, fields: Fields = {}): void {
    this.#book.correct(this.#held(orderId), fields)
  }

  order(orderId: string): OrderView {
    return viewOf(this.#held(orderId))
  }

  get orders(): readonly OrderView[] {
    return [...this.#book.orders.values()].map(viewOf)
  }

  /** Another device takes the order, if none has it yet. */
  claim(orderId: string, { deviceId }: PlatformDevice): Claim {
    return this.#delivery.claim(this.#held(orderId), deviceId)
  }

  /** The numbers of the events that a device hasn't confirmed. */
  unconfirmed({ deviceId }: PlatformDevice = this.device): readonly number[] {
    return this.#delivery.unconfirmed(deviceId).map(({ seq }) => seq)
  }

  /** Devices that are connected to hear of new events. */
  get listeners(): number {
    return this.#wakeUps.connected
  }

  dropSockets(): void {
    this.#wakeUps.drop()
  }

  endSessions(): void {
    this.#delivery.endSessions()
  }

  /** An account on which a site can be made. Sites move only between accounts of one customer. */
  newAccountCode(customerId = 'customer-1'): string {
    return this.#sites.newAccountCode(customerId)
  }

  get sites(): readonly PlatformSite[] {
    return this.#sites.sites
  }

  /** What a site's customers are offered, in the order of its first publication. */
  menuOf(slug: string): readonly MenuProduct[] {
    return this.sites.find(site => site.slug === slug)?.menu.products ?? []
  }

  /** Another site, to the browser: the same pages under another origin. */
  get otherOrigin(): string {
    return this.url.replace('127.0.0.1', 'localhost')
  }

  #held(orderId: string): HeldOrder {
    const order = this.#book.orders.get(orderId)
    if (!order) throw new Error(`The platform has no order ${orderId}`)
    return order
  }

  /** Calls are named without the start of their path: "POST /ack", "GET /orders?limit=200", "POST /provision". */
  protected override receive(request: ReceivedRequest): ReceivedRequest {
    return { ...request, call: request.call.replace(/ \/api(\/pos(\/delivery)?)?(?=\/)/, ' ') }
  }

  protected override answer(
    request: ReceivedRequest,
    fault?: Fault | { readonly kind: FaultyPages },
  ): Answer {
    const [name = '', query] = request.call.split('?')
    const { headers, url } = request
    const call: PlatformCall = {
      name,
      query: new URLSearchParams(query),
      header: header => headers[header]?.toString(),
      body: request.body ? objectIn(request.body) : {},
      faultyPages: fault?.kind === 'repeat' || fault?.kind === 'reorder' ? fault.kind : undefined,
    }
    if (url.startsWith('/api/pos/delivery/')) return this.#deliver(call)
    if (url.startsWith('/api/pos/orders')) return this.#poll(call)
    if (url.startsWith('/api/provision')) return this.#sites.answer(call)
    if (name === 'POST /menu/sync') return this.#sites.publish(call)
    if (name === 'GET /staff/me') return this.#sites.staff(call)
    check(name.startsWith('GET /') && !url.startsWith('/api/'), 'NOT_FOUND', 404)
    return sitePage(name.slice(4), this.otherOrigin)
  }

  #deliver(call: PlatformCall): Answer {
    check(this.durable, 'NOT_FOUND', 404)
    switch (call.name) {
      case 'GET /capabilities':
        this.#checkPosToken(call)
        return answered({ protocol: 'durable-v2', enabled: true })
      case 'POST /session':
        this.#checkPosToken(call)
        return this.#delivery.openSession(call)
      default:
        return this.#delivery.answer(call)
    }
  }

  #poll(call: PlatformCall): Answer {
    this.#checkPosToken(call)
    if (call.name === 'GET /orders') return this.#polling.list(call)
    const [, orderId] = /^PATCH \/orders\/([^/]+)\/status$/.exec(call.name) ?? []
    check(orderId !== undefined, 'NOT_FOUND', 404)
    return this.#polling.setStatus(decodeURIComponent(orderId), call)
  }

  #checkPosToken({ header }: PlatformCall): void {
    const token = header('x-pos-token')
    check(token === this.posToken || this.#sites.isPosToken(token), 'POS_TOKEN_REJECTED', 401)
  }
}

export type { TestPlatform }

const viewOf = ({ record, statuses, invoices, claim }: HeldOrder): OrderView => ({
  ...record,
  statuses,
  invoices,
  claim,
})

function objectIn(body: string): Fields {
  try {
    return Object(JSON.parse(body))
  } catch {
    throw refused(400, 'INVALID_JSON')
  }
}

/** What a network that comes and goes does to its answers. */
export const PLATFORM_FAULTS: readonly Parameters<TestPlatform['misbehave']>[0][] = [
  { kind: 'repeat' },
  { kind: 'reorder' },
  { kind: 'lose-answer' },
  { kind: 'hang-up' },
  { kind: 'answer', status: 503, body: {} },
]
