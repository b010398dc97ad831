import { sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import { recordChange } from '#main/access/index.ts'
import {
  type Db,
  findRow,
  inSlices,
  isoNow,
  SettingsRepository,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { restoredAt } from '#main/settings/index.ts'
import { OPEN_ORDERS, OPEN_STATUSES } from './order-status.ts'
import { restaurantOrders } from './tables.ts'

// Nobody can tell whether an order was made that was placed before a restore, or before the till was connected. It stands
// apart until staff put it away, or take it on like any other.

const MARKED = 'restaurant-orders.restored'

/** What a backup holds as open may have been made since. Each restore counts once. */
export function markRestored(tx: Tx): void {
  const at = restoredAt(tx)
  const settings = new SettingsRepository(tx)
  if (at === undefined || settings.get(MARKED) === at) return
  const isOpen = sql`${restaurantOrders.id} IN (SELECT "id" FROM ${OPEN_ORDERS} WHERE "placedBefore" IS NULL)`
  tx.update(restaurantOrders).set({ placedBefore: 'restore' }).where(isOpen).run()
  settings.set(tx, MARKED, at)
}

/**
 * Takes orders off the lists. That is no hand-over: nothing is sold by it, the platform isn't told, and what is unpaid
 * stays due. What another screen has taken on or put away meanwhile is left alone.
 */
export async function putAway(db: Db, orderIds: readonly string[], actor: AuthenticatedUser): Promise<void> {
  for await (const ids of inSlices(orderIds, 50))
    db.transaction(tx => {
      for (const id of ids) putOneAway(tx, id, actor)
    })
}

function putOneAway(tx: Tx, id: string, actor: AuthenticatedUser): void {
  const order = findRow(tx, restaurantOrders, id)
  if (!order?.placedBefore || !OPEN_STATUSES.includes(order.status)) return
  updateRow(tx, restaurantOrders, id, { status: 'completed', completedAt: isoNow() })
  const { placedBefore } = order
  recordChange(tx, {
    actor,
    action: 'restaurant-order.put-away',
    entity: 'RestaurantOrder',
    entityId: id,
    newValue: { placedBefore },
  })
}
