import { desc, eq } from 'drizzle-orm'
import type { OnlineStatus } from '#contract/online.ts'
import { kitchenOrderAdapter as kitchen } from '#main/restaurant/index.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import {
  type Db,
  findRow,
  insertRow,
  isoNow,
  prepared,
  type Reader,
  type Slot,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { findSaleOfOrder } from '#main/sales/index.ts'
import { noteChange } from '../changes/note-change.ts'
import {
  allDelivered,
  type DeliveredOrder,
  factsOf,
  findDelivered,
  orderIn,
  saidOf,
  updateDelivered,
} from '../delivery/delivered-orders.ts'
import type { DeliveryScope } from '../delivery/delivery-scope.ts'
import { receivedState } from '../delivery/known-methods.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { onlineOrderInbox } from '../tables.ts'

// Polled orders stand in the inbox beside delivered ones, so that whatever opens, pays, changes or lists an order does
// the same for both.

/** One for all servers that are polled. The triggers on "Sale" know the name: nobody takes reports of its invoices. */
const CONNECTION = { namespace: 'polling', tenantId: '', branchId: '', deviceId: '' }
export const POLLED: DeliveryScope = { ...CONNECTION, serverUrl: '' }
/** Only one device of a branch polls, so no platform has to give it the order. */
const OWN_CLAIM = 'polled'
const LINKED = { state: 'LINKED', error: null } as const

/** Writes the order as it is now. `soldAs` is the sale that its record names. */
export function keepPolled(
  tx: Tx,
  order: NormalizedOnlineOrder,
  kitchenOrderId: string,
  soldAs?: string | null,
): void {
  const { orderId } = order
  const known = allDelivered(tx, orderId)
  const row = known.find(({ namespace }) => namespace === POLLED.namespace)
  const sale = findSaleOfOrder(tx, orderId)
  if (sale) tellKitchen(tx, kitchenOrderId, sale.id)
  const linked = row?.saleId ?? findRow(tx, restaurantOrders, kitchenOrderId)?.saleId
  const saleId = sale?.id ?? linked ?? soldAs ?? null
  const kept = {
    ...factsOf(tx, order, kitchenOrderId),
    kitchenOrderId,
    saleId,
    claimToken: OWN_CLAIM,
    ...(saleId === null ? receivedState(order, known) : LINKED),
    updatedAt: isoNow(),
  } as const
  if (row) updateRow(tx, onlineOrderInbox, row.id, kept)
  else insertRow(tx, onlineOrderInbox, { ...CONNECTION, ...kept, ...saidOf(known), orderId, eventSeq: 0 })
}

/** The platform has taken a status from here, and needn't report it. What is cancelled is no longer tried to be sold. */
export function noteAccepted(db: Db, onlineOrderId: string, status: OnlineStatus): void {
  const row = findDelivered(db, POLLED, onlineOrderId)
  if (!row) return
  const order = { ...orderIn(row), status }
  db.transaction(tx => {
    noteChange(tx, order)
    updateDelivered(tx, onlineOrderId, {
      ...factsOf(tx, order, row.kitchenOrderId),
      ...(status === 'cancelled' && { error: null }),
    })
  })
}

/** Lets the kitchen know of the order's sale. */
export function tellKitchen(tx: Tx, kitchenOrderId: string, saleId: string): void {
  const order = findRow(tx, restaurantOrders, kitchenOrderId)
  if (!order || order.saleId === saleId) return
  kitchen.linkSale(tx, kitchenOrderId, saleId)
  kitchen.audit(tx, 'online-order.link-sale', kitchenOrderId, { saleId })
}

const selectNewest = prepared((db, kitchenOrderId: Slot<string>) =>
  db
    .select()
    .from(onlineOrderInbox)
    .where(eq(onlineOrderInbox.kitchenOrderId, kitchenOrderId))
    .orderBy(desc(onlineOrderInbox.updatedAt), desc(onlineOrderInbox.seq))
    .limit(1),
)
/** The online order of a kitchen order, as it came last, whichever way that was. */
export const newestOfKitchenOrder = (db: Reader, kitchenOrderId: string): DeliveredOrder | undefined =>
  selectNewest.get(db, kitchenOrderId)
