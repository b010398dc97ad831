import { eq } from 'drizzle-orm'
import { shifts } from '#main/cashdesk/tables.ts'
import { onlineOrderInbox } from '#main/online/tables.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { findRow, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { awaitsClaim, findHandOver } from './hand-over.ts'

interface CashOfOrder {
  readonly platformOrderId?: string
  /** Absent or null where no cash was taken. */
  readonly cashShiftId?: string | null
}

const selectShift = prepared((db, onlineOrderId: Slot<string>) =>
  db
    .select({ id: restaurantOrders.cashShiftId })
    .from(onlineOrderInbox)
    .innerJoin(restaurantOrders, eq(restaurantOrders.id, onlineOrderInbox.kitchenOrderId))
    .where(eq(onlineOrderInbox.orderId, onlineOrderId)),
)

/** The shift that took the cash of an online order, ended or not. */
export function cashShiftOf(db: Reader, onlineOrderId: string): string | null {
  const handOver = findHandOver(db, onlineOrderId)
  return handOver?.status === 'waiting' ? handOver.shiftId : (selectShift.get(db, onlineOrderId)?.id ?? null)
}

/**
 * The shift that an online order's sale belongs to. What an ended one has counted stays as it is, so that only gets a sale
 * whose cash it had expected.
 */
export function shiftOfPlatformSale(
  db: Reader,
  { platformOrderId, cashShiftId }: CashOfOrder,
): string | null {
  if (!cashShiftId) return null
  const isExpected = platformOrderId !== undefined && awaitsClaim(db, platformOrderId)
  return isExpected || findRow(db, shifts, cashShiftId)?.status === 'open' ? cashShiftId : null
}
