import { isDeepStrictEqual } from 'node:util'
import type { ChangedItem, RestaurantOrderStatus, Unsettled } from '#contract/restaurant.ts'
import { kitchenOrderAdapter as kitchen } from '#main/restaurant/index.ts'
import { findRow, isoNow, type Reader, type Tx } from '#main/runtime/index.ts'
import { findHandOver, findInvoicedSale } from '#main/sales/index.ts'
import { sales } from '#main/sales/tables.ts'
import { restoredAt } from '#main/settings/index.ts'
import { allDelivered, orderIn } from '../delivery/delivered-orders.ts'
import { pathBetween, toPosStatus } from '../order/order-status.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { changedAt, platformTime } from '../order/platform-time.ts'
import { findChange } from './find-change.ts'
import { changeBetween, sumOfChanges } from './item-changes.ts'
import { otherCentsOf } from './other-amount.ts'
import { replaceChange } from './replace-change.ts'
import { unsettledAfter } from './unsettled-after.ts'

/** An order as it was, and its kitchen order. */
export interface KnownOrder {
  readonly order: NormalizedOnlineOrder
  readonly kitchenOrderId: string
  /** When it first came by its connection. */
  readonly receivedAt?: string
  /** From then on it counts as invoiced. */
  readonly paidElsewhereAt?: string | null
}

/**
 * Call it before the order's new state is stored. It notes what the customer has changed since the kitchen began, and what
 * the invoice no longer fits, and hands a finished order back to the kitchen if there is more to make. `polled` is what the
 * polling remembers of an order that isn't in the inbox.
 */
export function noteChange(tx: Tx, order: NormalizedOnlineOrder, polled?: KnownOrder): void {
  const known = knownOrder(tx, order.orderId) ?? polled
  if (!known) return
  const { orderId } = order
  const { kitchenOrderId } = known
  const change = changeBetween(known.order.items, order.items)
  if (change.length === 0 && isDeepStrictEqual(moneyOf(known.order), moneyOf(order))) return
  const earlier = findChange(tx, orderId)
  const unsettledBefore: Unsettled = earlier?.unsettledJson
    ? JSON.parse(earlier.unsettledJson)
    : { items: [] }
  const invoiceId = findInvoicedSale(tx, orderId)
  if (invoiceId && isRepeated(tx, invoiceId, order, known)) return
  const handOver = findHandOver(tx, orderId)
  // while its sale waits for the claim, what was handed over counts as invoiced
  const takenCents = handOver?.status === 'waiting' ? handOver.amountCents : undefined
  const isInvoiced = Boolean(invoiceId ?? known.paidElsewhereAt) || takenCents !== undefined
  const unsettled = isInvoiced
    ? unsettledAfter(tx, {
        invoiceId,
        takenCents,
        order,
        known: known.order,
        change,
        earlier: unsettledBefore,
      })
    : unsettledBefore
  const unsettledJson = isNothing(unsettled) ? null : JSON.stringify(unsettled)
  if (change.length === 0 && unsettledJson === (earlier?.unsettledJson ?? null)) return
  const status = kitchen.getStatus(tx, kitchenOrderId)
  const isInDoubt = kitchen.isInDoubt(tx, kitchenOrderId)
  // the kitchen hasn't looked at it yet
  if (!earlier && !isInvoiced && status === 'pending' && !isInDoubt) return

  // nobody has made what was added since, so the order stands among the new ones
  const isNew = changedAt(order) > (restoredAt(tx) ?? '')
  if (isInDoubt && isNew && change.some(isMore)) kitchen.endDoubt(tx, kitchenOrderId)
  const comesBack = isFinished(status) && order.status !== 'cancelled' && change.some(isMore)
  if (comesBack) kitchen.setStatus(tx, kitchenOrderId, 'pending')
  const madeBefore: ChangedItem[] = earlier && !comesBack ? JSON.parse(earlier.toMakeJson) : []
  replaceChange(tx, {
    orderId,
    kitchenOrderId,
    toMakeJson: JSON.stringify(sumOfChanges([...madeBefore, ...change])),
    backSince: comesBack ? isoNow() : earlier?.backSince,
    unsettledJson,
  })
}

/** The steps by which the kitchen follows the platform. Only staff finish an order that they got back. */
export function stepsToFollow(
  db: Reader,
  { orderId, status }: Pick<NormalizedOnlineOrder, 'orderId' | 'status'>,
  from: RestaurantOrderStatus,
): readonly RestaurantOrderStatus[] {
  if (status !== 'cancelled' && findChange(db, orderId)?.backSince) return []
  return pathBetween(from, toPosStatus(status))
}

function knownOrder(db: Reader, orderId: string): KnownOrder | undefined {
  const [row] = allDelivered(db, orderId)
  if (!row) return undefined
  const { kitchenOrderId, receivedAt, paidElsewhereAt } = row
  return { order: orderIn(row), kitchenOrderId, receivedAt, paidElsewhereAt }
}

/** The order came anew after its invoice, as to a restored shop, and is told from its beginning. */
function isRepeated(
  db: Reader,
  invoiceId: string,
  { updatedAt }: NormalizedOnlineOrder,
  { receivedAt }: KnownOrder,
): boolean {
  const invoicedAt = findRow(db, sales, invoiceId)?.completedAt
  if (!invoicedAt || !receivedAt || receivedAt < invoicedAt) return false
  return updatedAt !== null && updatedAt < platformTime(invoicedAt)
}

/** What makes an invoice wrong, beside the items. */
const moneyOf = (order: NormalizedOnlineOrder) => ({
  isCancelled: order.status === 'cancelled',
  paymentStatus: order.paymentStatus,
  paymentMethod: order.paymentMethod,
  otherCents: otherCentsOf(order),
})

const isFinished = (status: RestaurantOrderStatus | null): boolean =>
  status === 'ready' || status === 'completed'

const isMore = ({ quantity }: ChangedItem): boolean => quantity > 0

const isNothing = ({ items, ...amounts }: Unsettled): boolean =>
  items.length === 0 && Object.keys(amounts).length === 0
