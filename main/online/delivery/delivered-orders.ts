import { and, eq } from 'drizzle-orm'
import type { InboxState, OnlineStatus } from '#contract/online.ts'
import { kitchenOrderAdapter } from '#main/restaurant/index.ts'
import { type Db, isoNow, prepared, type Reader, type Slot, type Tx, updateRow } from '#main/runtime/index.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { onlineOrderInbox } from '../tables.ts'
import type { DeliveryScope } from './delivery-scope.ts'

// The inbox holds each online order as it was last delivered, and what became of it here.

export type DeliveredOrder = typeof onlineOrderInbox.$inferSelect

const { namespace, orderId, kitchenOrderId } = onlineOrderInbox

const selectOrder = prepared((db, owner: Slot<string>, order: Slot<string>) =>
  db
    .select()
    .from(onlineOrderInbox)
    .where(and(eq(namespace, owner), eq(orderId, order))),
)
export const findDelivered = (db: Reader, scope: DeliveryScope, onlineOrderId: string) =>
  selectOrder.get(db, scope.namespace, onlineOrderId)

const selectAll = prepared((db, order: Slot<string>) =>
  db.select().from(onlineOrderInbox).where(eq(orderId, order)),
)
/** The order's rows of all connections. */
export const allDelivered = (db: Reader, onlineOrderId: string): DeliveredOrder[] =>
  selectAll.all(db, onlineOrderId)

const selectOfKitchen = prepared((db, kitchenOrder: Slot<string>) =>
  db.select().from(onlineOrderInbox).where(eq(kitchenOrderId, kitchenOrder)),
)
export const findOfKitchenOrder = (db: Reader, scope: DeliveryScope, id: string) =>
  selectOfKitchen.all(db, id).find(order => order.namespace === scope.namespace)

/** `storeOrder` has written it. */
export const orderIn = ({ payloadJson }: DeliveredOrder): NormalizedOnlineOrder => JSON.parse(payloadJson)

/** A new connection is offered everything again, from the beginning. `polled` is the order as it was polled last. */
export function latestState(
  db: Reader,
  { namespace }: DeliveryScope,
  order: NormalizedOnlineOrder,
  polled?: NormalizedOnlineOrder,
): NormalizedOnlineOrder {
  if (order.updatedAt === null) return order
  const ofOtherConnections = allDelivered(db, order.orderId).filter(row => row.namespace !== namespace)
  const timeOf = ({ updatedAt }: NormalizedOnlineOrder) => updatedAt ?? ''
  return [...ofOtherConnections.map(orderIn), ...(polled ? [polled] : [])].reduce(
    (latest, state) => (timeOf(state) > timeOf(latest) ? state : latest),
    order,
  )
}

/** What the platform says of an order, as its rows hold it. Call it once the kitchen has followed. */
export const factsOf = (db: Reader, order: NormalizedOnlineOrder, kitchenOrder: string) => ({
  kind: order.kind,
  remoteStatus: countedStatus(db, order, kitchenOrder),
  paymentStatus: order.paymentStatus,
  payloadJson: JSON.stringify(order),
})

/** What was served before the customer cancelled it is still to be paid, unless staff have let it go. */
function countedStatus(db: Reader, order: NormalizedOnlineOrder, kitchenOrder: string): OnlineStatus {
  if (order.status !== 'cancelled') return order.status
  const [known] = allDelivered(db, order.orderId)
  const isPaidSince = order.paymentStatus === 'paid' && known?.paymentStatus !== 'paid'
  if (known && !isPaidSince && orderIn(known).status === 'cancelled') return known.remoteStatus
  return kitchenOrderAdapter.wasServed(db, kitchenOrder) ? 'completed' : 'cancelled'
}

/** What staff have said of an order also holds for the connection that delivers it next. */
export const saidOf = ([known]: readonly DeliveredOrder[]) => ({
  paidElsewhereAt: known?.paidElsewhereAt,
  countsAs: known?.countsAs,
})

/** Each connection that has delivered an order has a row of its own, and the kitchen reads them all. */
export const updateDelivered = (tx: Tx, onlineOrderId: string, fields: Partial<DeliveredOrder>): void =>
  void tx.update(onlineOrderInbox).set(fields).where(eq(orderId, onlineOrderId)).run()

export const linkSale = (db: Db, order: DeliveredOrder, saleId: string): void =>
  db.transaction(tx => {
    kitchenOrderAdapter.linkSale(tx, order.kitchenOrderId, saleId)
    updateDelivered(tx, order.orderId, { saleId, state: 'LINKED', error: null })
  })

/** With a state, the order isn't tried again before the platform changes it. */
export const noteError = (db: Db, { id }: DeliveredOrder, error: string, state?: InboxState): void =>
  db.transaction(tx => {
    const noted = { error: error.slice(0, 200), triedAt: isoNow() }
    updateRow(tx, onlineOrderInbox, id, { ...noted, ...(state && { state }) })
  })
