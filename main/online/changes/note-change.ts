import { eq } from 'drizzle-orm'
import type { OnlineOrderItem } from '#contract/online.ts'
import type { ChangedItem, RestaurantOrderStatus } from '#contract/restaurant.ts'
import { kitchenOrderAdapter as kitchen } from '#main/restaurant/index.ts'
import { insertRow, isoNow, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { findInvoicedSale } from '#main/sales/index.ts'
import { allDelivered, orderIn } from '../delivery/delivered-orders.ts'
import { pathBetween, toPosStatus } from '../order/order-status.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { onlineOrderChanges } from '../tables.ts'
import { changeBetween, sumOfChanges } from './item-changes.ts'

interface KnownOrder {
  readonly items: readonly OnlineOrderItem[]
  readonly kitchenOrderId: string
}

const selectChange = prepared((db, orderId: Slot<string>) =>
  db.select().from(onlineOrderChanges).where(eq(onlineOrderChanges.orderId, orderId)),
)

/**
 * Call it before the order's new state is stored. It notes what the customer has changed since the kitchen began or the
 * invoice was made, and hands a finished order back to the kitchen if there is more to make. `polled` is what the polling
 * remembers of an order that isn't in the inbox.
 */
export function noteChange(tx: Tx, order: NormalizedOnlineOrder, polled?: KnownOrder): void {
  const known = knownOrder(tx, order.orderId) ?? polled
  const change = known ? changeBetween(known.items, order.items) : []
  if (!known || change.length === 0) return
  const { orderId } = order
  const { kitchenOrderId } = known
  const earlier = selectChange.get(tx, orderId)
  const status = kitchen.getStatus(tx, kitchenOrderId)
  const isInvoiced = findInvoicedSale(tx, orderId) !== undefined
  // the kitchen hasn't looked at it yet
  if (!earlier && !isInvoiced && status === 'pending') return

  const comesBack = isFinished(status) && order.status !== 'cancelled' && change.some(isMore)
  if (comesBack) kitchen.setStatus(tx, kitchenOrderId, 'pending')
  const toMake = sumOfChanges([...(comesBack ? [] : changesIn(earlier?.toMakeJson)), ...change])
  const unsettled = isInvoiced ? sumOfChanges([...changesIn(earlier?.unsettledJson), ...change]) : []
  if (earlier) tx.delete(onlineOrderChanges).where(eq(onlineOrderChanges.orderId, orderId)).run()
  insertRow(tx, onlineOrderChanges, {
    orderId,
    kitchenOrderId,
    toMakeJson: JSON.stringify(toMake),
    backSince: comesBack ? isoNow() : earlier?.backSince,
    unsettledJson: unsettled.length > 0 ? JSON.stringify(unsettled) : null,
  })
}

/** The steps by which the kitchen follows the platform. Only staff finish an order that they got back. */
export function stepsToFollow(
  db: Reader,
  { orderId, status }: Pick<NormalizedOnlineOrder, 'orderId' | 'status'>,
  from: RestaurantOrderStatus,
): readonly RestaurantOrderStatus[] {
  if (status !== 'cancelled' && selectChange.get(db, orderId)?.backSince) return []
  return pathBetween(from, toPosStatus(status))
}

function knownOrder(db: Reader, orderId: string): KnownOrder | undefined {
  const [row] = allDelivered(db, orderId)
  return row && { items: orderIn(row).items, kitchenOrderId: row.kitchenOrderId }
}

const isFinished = (status: RestaurantOrderStatus | null): boolean =>
  status === 'ready' || status === 'completed'

const isMore = ({ quantity }: ChangedItem): boolean => quantity > 0

/** `noteChange` has written them. */
const changesIn = (json: string | null | undefined): ChangedItem[] => (json ? JSON.parse(json) : [])
