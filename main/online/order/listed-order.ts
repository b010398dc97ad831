import { eq } from 'drizzle-orm'
import type { OnlineOrderMapping } from '#contract/online.ts'
import { paymentState, unsettledOf } from '#main/restaurant/index.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { onlineOrderChanges } from '../tables.ts'

const selectSale = prepared((db, onlineOrderId: Slot<string>) =>
  db
    .select({ status: sales.status, saleType: sales.saleType })
    .from(sales)
    .where(eq(sales.platformOrderId, onlineOrderId)),
)
const selectChange = prepared((db, onlineOrderId: Slot<string>) =>
  db.select().from(onlineOrderChanges).where(eq(onlineOrderChanges.orderId, onlineOrderId)),
)

/** An order with what is to be done about its money. */
export function listedOrder(db: Reader, order: OnlineOrderMapping): OnlineOrderMapping {
  const payment = paymentState(selectSale.get(db, order.onlineOrderId), order.paymentStatus)
  const unsettled = unsettledOf(selectChange.get(db, order.onlineOrderId))
  return { ...order, payment, ...(unsettled && { unsettled }) }
}
