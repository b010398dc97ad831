import { z } from 'zod'
import { nowMs } from '#main/runtime/index.ts'
import type { DeliveryScope } from './delivery-scope.ts'
import type { DeliveryRequest, DeliveryServer } from './delivery-server.ts'
import { codeOf } from './failure-code.ts'
import type { InvoiceEvent } from './invoice-receipt.ts'
import type { Receipt } from './receipts.ts'

export const EVENTS_ON_PAGE = 100

const LASTS_MS = 240_000

const pageSchema = z.object({
  deviceId: z.string(),
  tenantId: z.string(),
  branchId: z.string(),
  events: z.array(z.unknown()),
})

const claimSchema = z.object({
  /** This device processes the order. */
  owned: z.boolean(),
  /** The device that does. */
  deviceId: z.string().min(1),
  claimToken: z.string().nullish(),
  /** The order has a sale already. */
  saleId: z.string().nullish(),
})
type Claim = z.infer<typeof claimSchema>

const pushSchema = z.object({
  results: z.array(
    z.object({ eventId: z.string(), applied: z.unknown().optional(), error: z.string().nullish() }),
  ),
})

/** What a registered device may ask once it has signed in. */
export class DeviceSession {
  readonly scope: DeliveryScope
  /** Lives in memory only. */
  readonly token: string
  readonly #server: DeliveryServer
  #endsAt = nowMs() + LASTS_MS

  constructor(server: DeliveryServer, scope: DeliveryScope, token: string) {
    this.#server = server
    this.scope = scope
    this.token = token
  }

  get signal(): AbortSignal {
    return this.#server.signal
  }

  get isOver(): boolean {
    return nowMs() >= this.#endsAt
  }

  /** The events behind a number, lowest first. */
  async events(after: number): Promise<readonly unknown[]> {
    const path = `/events?after=${after}&limit=${EVENTS_ON_PAGE}`
    const page = await this.#ask({ path, answer: pageSchema, otherwise: 'DELIVERY_SCOPE_MISMATCH' })
    const { deviceId, tenantId, branchId } = this.scope
    if (page.deviceId !== deviceId || page.tenantId !== tenantId || page.branchId !== branchId)
      throw new Error('DELIVERY_SCOPE_MISMATCH')
    return page.events
  }

  /** Returns the events whose receipts the platform has taken; the others are to be sent again. */
  async acknowledge(receipts: readonly Receipt[]): Promise<readonly string[]> {
    const sent = new Set(receipts.map(({ eventId }) => eventId))
    const answer = z.object({ acknowledged: z.array(z.string().refine(id => sent.has(id))) })
    const request = { path: '/ack', body: { receipts }, answer, otherwise: 'INVALID_DELIVERY_ACK' }
    return (await this.#ask(request)).acknowledged
  }

  /** Asks to process an order. Of several devices, one gets it. */
  claim(orderId: string): Promise<Claim> {
    const path = `/claims/${encodeURIComponent(orderId)}`
    return this.#ask({ path, body: {}, answer: claimSchema, otherwise: 'DELIVERY_CONNECTION_FAILED' })
  }

  /** Fails unless the platform has taken the event. It may be sent again. */
  async push(event: InvoiceEvent): Promise<void> {
    const request = { path: '/push', body: { events: [event] }, answer: pushSchema }
    const { results } = await this.#ask({ ...request, otherwise: 'DELIVERY_MISSING_ACK' })
    const [result, ...others] = results.filter(({ eventId }) => eventId === event.eventId)
    if (!result || others.length > 0) throw new Error('DELIVERY_MISSING_ACK')
    if (result.applied !== true) throw new Error(result.error ?? 'DELIVERY_MISSING_ACK')
  }

  async #ask<Schema extends z.ZodType>(
    request: Omit<DeliveryRequest<Schema>, 'headers'>,
  ): Promise<z.infer<Schema>> {
    try {
      return await this.#server.ask({ ...request, headers: { authorization: `Bearer ${this.token}` } })
    } catch (failure) {
      if (codeOf(failure) === 'DELIVERY_AUTH_REQUIRED') this.#endsAt = 0
      throw failure
    }
  }
}
