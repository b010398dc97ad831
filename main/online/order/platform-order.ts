import { z } from 'zod'
import { MAX_AMOUNT } from '#common/decimal.ts'
import { isJsonObject } from '#common/json-object.ts'
import { sumOf } from '#common/sum-of.ts'
import {
  ONLINE_STATUSES,
  type OnlineOrderItem,
  type OnlineOrderNotes,
  type OnlineStatus,
} from '#contract/online.ts'
import { MAX_LINES_IN_SALE, MAX_UNITS_ON_LINE } from '#contract/sales.ts'
import { isoNow } from '#main/runtime/index.ts'
import { isTender, methodKey } from './payment-method.ts'

const optionalText = z.string().nullish()
const amount = z.number().min(0).max(MAX_AMOUNT).nullish()

/** An item as the platform sends it, with amounts in riyals. How it is written is no reason to refuse it. */
const itemSchema = z.object({
  product_id: optionalText,
  product_name: optionalText,
  quantity: z.int().min(1).max(MAX_UNITS_ON_LINE),
  unit_price: amount,
  total_price: amount,
  manual_addition: optionalText,
})

const orderSchema = z.object({
  id: z.string().min(1),
  number: z.int().nullish(),
  vehicle_number: z.int().nullish(),
  status: z.enum(ONLINE_STATUSES),
  payment_status: optionalText,
  payment_method: z.unknown().optional(),
  total_amount: amount,
  orderType: optionalText,
  table_code: optionalText,
  table_name: optionalText,
  notes: optionalText,
  customer_message: optionalText,
  internal_note: optionalText,
  awaiting_confirmation: z.union([z.number(), z.boolean()]).nullish(),
  created_at: optionalText,
  updated_at: optionalText,
  // an item whose price doesn't divide takes two lines of the sale, and the fees take one
  items: z
    .array(itemSchema)
    .min(1)
    .max(MAX_LINES_IN_SALE / 2 - 1),
})
type PlatformOrder = z.infer<typeof orderSchema>

/** An order of the platform in our own terms, with amounts in halalas. */
export interface NormalizedOnlineOrder {
  readonly orderId: string
  readonly orderNumber: number | null
  readonly kind: 'dine-in' | 'drive-thru'
  readonly vehicleNumber: number | null
  readonly tableName: string | null
  readonly status: OnlineStatus
  readonly paymentStatus: string
  readonly paymentMethod?: string
  readonly notes: string | null
  readonly orderNotes?: OnlineOrderNotes
  readonly createdAt: string
  readonly updatedAt: string | null
  /** The customer may still change or drop it. */
  readonly unconfirmed: boolean
  readonly items: readonly OnlineOrderItem[]
  readonly totalCents: number
}

/** Takes an order alone, or in an envelope whose items go before its own. Fails with every rule that it breaks. */
export function parseOnlineOrder(input: unknown): PlatformOrder {
  const { success, data, error } = orderSchema.safeParse(withoutEnvelope(input))
  if (success) return data
  const rules = error.issues.map(({ path, message }) => `${path.join('.')}: ${message}`)
  throw new Error(`ONLINE_ORDER_VALIDATION: ${rules.join('; ')}`)
}

function withoutEnvelope(input: unknown): unknown {
  if (!isJsonObject(input) || !isJsonObject(input.order)) return input
  return Array.isArray(input.items) ? { ...input.order, items: input.items } : input.order
}

export function normalizeOnlineOrder(order: PlatformOrder): NormalizedOnlineOrder {
  const { payment_method: paymentMethod, awaiting_confirmation: awaiting } = order
  const items = order.items.map(normalizeItem)
  return {
    orderId: order.id,
    orderNumber: order.number ?? null,
    kind: order.orderType === 'dine-in' ? 'dine-in' : 'drive-thru',
    vehicleNumber: order.vehicle_number ?? null,
    tableName: order.table_name || order.table_code || null,
    status: order.status,
    paymentStatus: order.payment_status ?? 'unpaid',
    ...(typeof paymentMethod === 'string' && { paymentMethod: methodName(paymentMethod) }),
    notes: order.notes ?? null,
    ...notesOf(order),
    createdAt: order.created_at ?? isoNow(),
    updatedAt: order.updated_at ?? null,
    unconfirmed: awaiting === 1 || awaiting === true,
    items,
    totalCents: toCents(order.total_amount) || sumOf(items, item => item.lineTotalCents),
  }
}

/** Whoever reads an order compares these two. */
function methodName(method: string): string {
  const key = methodKey(method)
  return isTender(key) ? key : method
}

function notesOf(order: PlatformOrder): { orderNotes?: OnlineOrderNotes } {
  const { notes, customer_message: message, internal_note: internal } = order
  if (typeof notes !== 'string' && message === undefined && internal === undefined) return {}
  return {
    orderNotes: {
      customerNote: notes ?? null,
      customerMessage: message ?? null,
      internalNote: internal ?? null,
    },
  }
}

function normalizeItem(item: PlatformOrder['items'][number]): OnlineOrderItem {
  const unitPriceCents = toCents(item.unit_price)
  const manualAddition = inOneLine(item.manual_addition ?? '')
  return {
    productId: item.product_id || null,
    productName: inOneLine(item.product_name ?? '') || 'Item',
    quantity: item.quantity,
    unitPriceCents,
    lineTotalCents: toCents(item.total_price) || unitPriceCents * item.quantity,
    ...(manualAddition && { manualAddition }),
  }
}

/** Options come one in a line: run together, "no onion" and "tomato" would mean neither. */
const inOneLine = (text: string): string =>
  text
    .split(/[\n\v\f\r\x85\u2028\u2029]/)
    .map(line => line.replace(/[\s\p{Cc}]+/gu, ' ').trim())
    .filter(line => line !== '')
    .join('، ')

/** The platform computes in doubles, so its amounts can have more than two decimals. */
const toCents = (riyals: number | null | undefined): number => Math.round((riyals ?? 0) * 100)
