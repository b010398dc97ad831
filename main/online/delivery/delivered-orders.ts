import { and, eq, sql } from 'drizzle-orm'
import type { InboxState, OnlineOrderMapping } from '#contract/online.ts'
import { kitchenOrderAdapter } from '#main/restaurant/index.ts'
import {
  type Db,
  isoNow,
  prepared,
  preparedSql,
  type Reader,
  type Slot,
  updateRow,
} from '#main/runtime/index.ts'
import { toPosStatus } from '../order/order-status.ts'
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

const selectOfKitchen = prepared((db, kitchenOrder: Slot<string>) =>
  db.select().from(onlineOrderInbox).where(eq(kitchenOrderId, kitchenOrder)),
)
export const findOfKitchenOrder = (db: Reader, scope: DeliveryScope, id: string) =>
  selectOfKitchen.all(db, id).find(order => order.namespace === scope.namespace)

/** `storeOrder` has written it. */
export const orderIn = ({ payloadJson }: DeliveredOrder): NormalizedOnlineOrder => JSON.parse(payloadJson)

export const linkSale = (db: Db, order: DeliveredOrder, saleId: string): void =>
  db.transaction(tx => {
    kitchenOrderAdapter.linkSale(tx, order.kitchenOrderId, saleId)
    updateRow(tx, onlineOrderInbox, order.id, { saleId, state: 'LINKED', error: null })
  })

/** With a state, the order isn't tried again before the platform changes it. */
export const noteError = (db: Db, { id }: DeliveredOrder, error: string, state?: InboxState): void =>
  db.transaction(tx => {
    const noted = { error: error.slice(0, 200), triedAt: isoNow() }
    updateRow(tx, onlineOrderInbox, id, { ...noted, ...(state && { state }) })
  })

const selectNewest = preparedSql(
  (owner: Slot<string>) => sql<DeliveredOrder>`
    SELECT * FROM "OnlineOrderInbox" INDEXED BY "OnlineOrderInbox_namespace_idx"
    WHERE "namespace" = ${owner} ORDER BY "seq" DESC LIMIT 200`,
)
export const listDelivered = (db: Reader, scope: DeliveryScope): OnlineOrderMapping[] =>
  selectNewest.all(db, scope.namespace).map(toMapping)

function toMapping(row: DeliveredOrder): OnlineOrderMapping {
  const { paymentStatus, receivedAt, updatedAt, saleId, state } = row
  const { orderNumber, kind, vehicleNumber, tableName, items, totalCents, orderNotes, status } = orderIn(row)
  return {
    ...{ onlineOrderId: row.orderId, kitchenOrderId: row.kitchenOrderId, orderNumber, kind, vehicleNumber },
    ...{ tableName, items, totalCents, ...(orderNotes && { orderNotes }), paymentStatus },
    ...{ onlineStatus: status, posStatus: toPosStatus(status), receivedAt, updatedAt },
    ...{ saleId, saleLinked: saleId !== null, syncState: state },
  }
}
