import { desc, isNotNull } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import { formatDifference } from '#common/format-money.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import type { SyncFailure } from '#contract/online.ts'
import type { Unsettled } from '#contract/restaurant.ts'
import { recordChange } from '#main/access/index.ts'
import { unsettledOf } from '#main/restaurant/index.ts'
import { type Db, findRow, prepared, type Reader, updateRow } from '#main/runtime/index.ts'
import { findHandOver } from '#main/sales/index.ts'
import { endOfOtherDevice } from '../hand-over/missing-cash.ts'
import { onlineOrderChanges } from '../tables.ts'

// What an invoice no longer fits. Nothing is sold or returned by itself.

const MAX_FAILURES = 20

const selectUnsettled = prepared(db =>
  db
    .select()
    .from(onlineOrderChanges)
    .where(isNotNull(onlineOrderChanges.unsettledJson))
    .orderBy(desc(onlineOrderChanges.seq))
    .limit(MAX_FAILURES),
)
export const unsettledFailures = (db: Reader): SyncFailure[] =>
  selectUnsettled.all(db).flatMap(change => {
    const unsettled = unsettledOf(change)
    if (!unsettled) return []
    const difference = formatDifference(fromCents(unsettled.amountCents))
    return { orderId: change.orderId, error: `${codeOf(unsettled)} ${difference}` }
  })

function codeOf({ cancelledCents, paidAgainCents, cashOfOtherDeviceCents }: Unsettled): string {
  if (cashOfOtherDeviceCents) return 'ORDER_OF_OTHER_DEVICE'
  if (cancelledCents) return 'ORDER_CANCELLED_AFTER_INVOICE'
  return paidAgainCents ? 'ORDER_PAID_TWICE' : 'ORDER_CHANGED_AFTER_INVOICE'
}

/** Somebody has sold or returned the difference. Refuses if the customer has changed the order again meanwhile. */
export const settleChange = (db: Db, changeId: string, actor: AuthenticatedUser): void =>
  db.transaction(tx => {
    const change = findRow(tx, onlineOrderChanges, changeId)
    if (!change) throw refusal(orderMessages.onlineOrderChangedAgain)
    const unsettled = unsettledOf(change)
    if (!unsettled) return
    updateRow(tx, onlineOrderChanges, changeId, { unsettledJson: null })
    const { orderId: onlineOrderId, kitchenOrderId: entityId } = change
    const handOver = findHandOver(tx, onlineOrderId)
    if (handOver?.status === 'other device') endOfOtherDevice(tx, handOver)
    const { id: _, ...settled } = unsettled
    recordChange(tx, {
      actor,
      action: 'online-order.settle',
      entity: 'RestaurantOrder',
      entityId,
      newValue: { onlineOrderId, ...settled },
    })
  })
