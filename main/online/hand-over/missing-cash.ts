import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import { recordChange } from '#main/access/index.ts'
import { postMissingCash } from '#main/accounting/index.ts'
import { recountWithout } from '#main/cashdesk/index.ts'
import { cashTaken, unsettledOf } from '#main/restaurant/index.ts'
import { type Db, findRow, type Tx, updateRow } from '#main/runtime/index.ts'
import { countAsPaidOnline, findHandOver, findInvoicedSale, type HandOver } from '#main/sales/index.ts'
import { onlineOrderChanges, onlineOrderHandOvers } from '../tables.ts'

/** No cash came in for a hand-over. `saleId` is its sale, which counts as paid online then. */
export function endWithoutCash(tx: Tx, handOver: HandOver, saleId?: string): void {
  const { id, amountCents: cents } = handOver
  updateRow(tx, onlineOrderHandOvers, id, { status: 'ended' })
  if (saleId !== undefined) countAsPaidOnline(tx, saleId)
  postMissingCash(tx, { id, cents, saleId, counted: recountWithout(tx, handOver) })
}

/** Another device has the order, and its cash if there was any. Nothing is missing here. */
export function endOfOtherDevice(tx: Tx, handOver: HandOver): void {
  const { id, amountCents: cents } = handOver
  updateRow(tx, onlineOrderHandOvers, id, { status: 'ended' })
  postMissingCash(tx, { id, cents, counted: recountWithout(tx, handOver, { ifShort: true }) })
}

/** Of a payment that seems to have come in twice, staff know that the one at the hand-over didn't. */
export const noteNoCashTaken = (db: Db, changeId: string, actor: AuthenticatedUser): void =>
  db.transaction(tx => {
    const change = findRow(tx, onlineOrderChanges, changeId)
    if (!change) throw refusal(orderMessages.onlineOrderChangedAgain)
    const { orderId: onlineOrderId, kitchenOrderId: entityId } = change
    const unsettled = unsettledOf(change)
    const handOver = findHandOver(tx, onlineOrderId)
    if (!unsettled?.paidAgainCents || !handOver || !cashTaken(tx, entityId)) return
    const saleId = findInvoicedSale(tx, onlineOrderId)
    // its sale comes as soon as the platform answers
    if (saleId === undefined) throw refusal(orderMessages.orderingPlatformUnreachable)
    endWithoutCash(tx, handOver, saleId)
    const { id, amountCents, paidAgainCents, ...others } = unsettled
    const isSettled = others.items.length === 0 && !others.cancelledCents && !others.otherCents
    const overpaidOnlineCents = paidAgainCents - handOver.amountCents
    updateRow(tx, onlineOrderChanges, changeId, {
      unsettledJson: isSettled
        ? null
        : JSON.stringify({ ...others, ...(overpaidOnlineCents !== 0 && { overpaidOnlineCents }) }),
    })
    recordChange(tx, {
      actor,
      action: 'online-order.no-cash',
      entity: 'RestaurantOrder',
      entityId,
      newValue: { onlineOrderId, saleId, amountCents: handOver.amountCents },
    })
  })
