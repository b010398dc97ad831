import type { AuthenticatedUser } from '#contract/access.ts'
import { recordChange } from '#main/access/index.ts'
import { enqueueSyncEvent, isoNow, type Tx, updateRow } from '#main/runtime/index.ts'
import { sales } from '../tables.ts'
import type { OrderLink } from './order-link.ts'

/** Ends a ticket and gives its order up. Without an actor, the customer has changed the order. */
export function cancelTicket(
  tx: Tx,
  id: string,
  actor: AuthenticatedUser | null,
  orderLink: Pick<OrderLink, 'release'>,
) {
  const cancelled = { status: 'cancelled', cancelledAt: isoNow() } as const
  updateRow(tx, sales, id, { ...cancelled, platformOrderId: null })
  orderLink.release(tx, id)
  recordChange(tx, { actor, action: 'sale.cancel', entity: 'Sale', entityId: id })
  enqueueSyncEvent(tx, {
    entityType: 'sale',
    entityId: id,
    operation: 'cancelled',
    payload: { id, ...cancelled },
  })
  return cancelled
}
