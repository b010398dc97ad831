import { and, eq, inArray, sql } from 'drizzle-orm'
import { onlineOrderInbox } from '#main/online/tables.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import type { Tx } from '#main/runtime/index.ts'
import { sales } from '../tables.ts'

interface OrderOfTicket {
  readonly orderId: string
  readonly kitchenOrderId: string
}

/** Lets the kitchen and the order's delivery know of its ticket. */
export function linkOrder(tx: Tx, saleId: string, { orderId, kitchenOrderId }: OrderOfTicket): void {
  tx.update(restaurantOrders).set({ saleId }).where(eq(restaurantOrders.id, kitchenOrderId)).run()
  tx.update(onlineOrderInbox)
    .set({ saleId, state: 'LINKED' })
    .where(and(eq(onlineOrderInbox.kitchenOrderId, kitchenOrderId), eq(onlineOrderInbox.orderId, orderId)))
    .run()
}

/** A cancelled ticket gives its order up, which can then be opened or paid as if there had been none. */
export function releaseOrder(tx: Tx, saleId: string): void {
  const { kitchenOrderId, state } = onlineOrderInbox
  const isOfTicket = eq(onlineOrderInbox.saleId, saleId)
  const kitchenOrders = tx.select({ kitchenOrderId }).from(onlineOrderInbox).where(isOfTicket)
  tx.update(restaurantOrders)
    .set({ saleId: null })
    .where(and(inArray(restaurantOrders.id, kitchenOrders), eq(restaurantOrders.saleId, saleId)))
    .run()
  tx.update(onlineOrderInbox)
    .set({ saleId: null, state: sql`iif(${state} = 'LINKED', 'RECEIVED', ${state})` })
    .where(isOfTicket)
    .run()
  tx.update(sales).set({ platformOrderId: null }).where(eq(sales.id, saleId)).run()
}
