import { eq } from 'drizzle-orm'
import { shifts } from '#main/cashdesk/tables.ts'
import { onlineOrderInbox } from '#main/online/tables.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { findRow, prepared, type Reader, type Slot } from '#main/runtime/index.ts'

const selectShift = prepared((db, onlineOrderId: Slot<string>) =>
  db
    .select({ id: restaurantOrders.cashShiftId })
    .from(onlineOrderInbox)
    .innerJoin(restaurantOrders, eq(restaurantOrders.id, onlineOrderInbox.kitchenOrderId))
    .where(eq(onlineOrderInbox.orderId, onlineOrderId)),
)

/** The shift that took the cash of an online order, ended or not. */
export const cashShiftOf = (db: Reader, onlineOrderId: string): string | null =>
  selectShift.get(db, onlineOrderId)?.id ?? null

/** What an ended shift has counted stays as it is. */
export const ifOpen = (db: Reader, shiftId: string | null | undefined): string | null =>
  shiftId && findRow(db, shifts, shiftId)?.status === 'open' ? shiftId : null
