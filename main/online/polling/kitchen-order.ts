import type { OnlineOrderMapping } from '#contract/online.ts'
import { kitchenOrderAdapter as kitchen } from '#main/restaurant/index.ts'
import type { Tx } from '#main/runtime/index.ts'
import { kitchenOrderType, kitchenText } from '../order/kitchen-text.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { orderOf } from './order-record.ts'
import { keepPolled } from './polled-orders.ts'

export function createKitchenOrder(
  tx: Tx,
  id: string,
  order: NormalizedOnlineOrder,
  known?: Pick<Parameters<typeof kitchen.createOrder>[1], 'status' | 'openedAt' | 'placedBefore'>,
): void {
  kitchen.createOrder(tx, { id, orderType: kitchenOrderType(order), ...kitchenText(order), ...known })
  const { orderId: onlineOrderId, orderNumber: number } = order
  kitchen.audit(tx, 'online-order.receive', id, { onlineOrderId, number })
}

/**
 * Makes an order again as its record knows it, if the database lacks it: that was restored from before the order, or
 * belongs to another business than the one that took it in.
 */
export function remakeOrder(tx: Tx, record: OnlineOrderMapping): void {
  const { kitchenOrderId, posStatus: status, receivedAt, openedAt = receivedAt, saleId } = record
  if (kitchen.getStatus(tx, kitchenOrderId)) return
  // whatever the kitchen had begun is known
  const placedBefore = status === 'pending' ? record.placedBefore : null
  createKitchenOrder(tx, kitchenOrderId, orderOf(record), { status, openedAt, placedBefore })
  keepPolled(tx, orderOf(record), kitchenOrderId, saleId)
}
