import { eq, sql } from 'drizzle-orm'
import { type Db, prepared } from '#main/runtime/index.ts'
import { findSaleOfOrder } from '#main/sales/index.ts'
import { onlineOrderHandOvers } from '../tables.ts'
import { noteHandOver } from './note-hand-over.ts'

const selectAtRegister = prepared(db =>
  db.select().from(onlineOrderHandOvers).where(sql`${onlineOrderHandOvers.status} = 'at register'`),
)

/**
 * A register had an order's ticket open when staff handed that over. If it has let go of the ticket unsold, the cash was
 * taken at the hand-over after all. `heldIds` are the tickets that are still open.
 */
export function noteReleasedTickets(db: Db, heldIds: readonly string[]): void {
  const released = selectAtRegister
    .all(db)
    .filter(({ orderId }) => !heldIds.includes(findSaleOfOrder(db, orderId)?.id ?? ''))
  if (released.length === 0) return
  db.transaction(tx => {
    for (const { id, kitchenOrderId, userId } of released) {
      tx.delete(onlineOrderHandOvers).where(eq(onlineOrderHandOvers.id, id)).run()
      noteHandOver(tx, kitchenOrderId, userId, heldIds)
    }
  })
}
