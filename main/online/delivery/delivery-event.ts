import { z } from 'zod'
import {
  type NormalizedOnlineOrder,
  normalizeOnlineOrder,
  parseOnlineOrder,
} from '../order/platform-order.ts'
import type { DeliveryScope } from './delivery-scope.ts'

const processingSchema = z.object({
  /** The device that has claimed the order. */
  deviceId: z.string().nullish(),
  claimToken: z.string().nullish(),
  /** True when that device is this one. */
  owned: z.unknown().optional(),
})

const eventSchema = z.object({
  payload_version: z.literal(1),
  event_id: z.string().min(1),
  seq: z.int().min(1),
  reviewRequired: z.unknown().optional(),
  processing: processingSchema.nullish(),
})

/** An order as it is now, and what the platform knows of its processing. */
export interface DeliveryEvent {
  readonly eventId: string
  readonly seq: number
  readonly order: NormalizedOnlineOrder
  readonly needsReview: boolean
  readonly processing: z.infer<typeof processingSchema> | null | undefined
}

const addressSchema = z.object({ restaurant_id: z.string(), branch_id: z.string() })

/** Fails with a code if the event can't be stored as it is. */
export function readDeliveryEvent(event: unknown, { tenantId, branchId }: DeliveryScope): DeliveryEvent {
  const address = addressSchema.safeParse(event).data
  if (address?.restaurant_id !== tenantId || address.branch_id !== branchId)
    throw new Error('DELIVERY_TENANT_MISMATCH')
  const { data } = eventSchema.safeParse(event)
  if (!data) throw new Error('UNSUPPORTED_DELIVERY_EVENT')
  const order = normalizeOnlineOrder(parseOnlineOrder(event))
  if (order.unconfirmed) throw new Error('UNCONFIRMED_DELIVERY_EVENT')
  const { event_id: eventId, seq, reviewRequired, processing } = data
  return { eventId, seq, order, needsReview: reviewRequired === true, processing }
}

/** What even a faulty event tells. */
const outlineSchema = z
  .object({
    event_id: eventSchema.shape.event_id.optional().catch(undefined),
    seq: eventSchema.shape.seq.optional().catch(undefined),
    order: z
      .object({ id: z.string().max(128) })
      .optional()
      .catch(undefined),
  })
  .catch({})

export interface OfferedEvent {
  readonly event: unknown
  readonly eventId: string | undefined
  readonly seq: number | undefined
  readonly orderId: string | undefined
  /** Its number, or the one behind the event before it. */
  readonly position: number
}

/** The events of a page in the order of their numbers: a kill in the middle must not skip any. */
export function inOrder(page: readonly unknown[], after: number): OfferedEvent[] {
  let last = after
  return page
    .map(event => {
      const { event_id: eventId, seq, order } = outlineSchema.parse(event)
      const position = seq ?? last + 1
      last = seq ?? last
      return { event, eventId, seq, orderId: order?.id, position }
    })
    .sort((one, other) => one.position - other.position)
}
