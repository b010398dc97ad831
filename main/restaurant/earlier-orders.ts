import { sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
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

// Nobody can tell whether an order was made that was placed before a restore, or before the till was connected.

type OrderRow = typeof restaurantOrders.$inferSelect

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

/** Absent once it was put away: then it only waits for its money. */
export const doubtOf = ({ placedBefore, status }: OrderRow) =>
  placedBefore && OPEN_STATUSES.includes(status) && { placedBefore }

/** Staff take an order on by moving it, and one that ends or comes back is clear too. Other news leave it in doubt. */
export const endOfDoubt = (status: RestaurantOrderStatus, actor?: AuthenticatedUser) =>
  (actor || (status !== 'preparing' && status !== 'ready')) && { placedBefore: null }

/** What staff do with those that they don't take on. */
export class EarlierOrders {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
    db.transaction(markRestored)
  }

  /**
   * Takes orders off the lists. That is no hand-over: nothing is sold by it, the platform isn't told, and what is unpaid
   * stays due. What another screen has taken on or put away meanwhile is left alone.
   */
  async putAway(orderIds: readonly string[], actor: AuthenticatedUser): Promise<void> {
    for await (const ids of inSlices(orderIds, 50))
      this.#db.transaction(tx => {
        for (const id of ids) putAway(tx, id, actor)
      })
  }
}

function putAway(tx: Tx, id: string, actor: AuthenticatedUser): void {
  const order = findRow(tx, restaurantOrders, id)
  const doubt = order && doubtOf(order)
  if (!doubt) return
  updateRow(tx, restaurantOrders, id, { status: 'completed', completedAt: isoNow() })
  recordChange(tx, {
    actor,
    action: 'restaurant-order.put-away',
    entity: 'RestaurantOrder',
    entityId: id,
    newValue: doubt,
  })
}
