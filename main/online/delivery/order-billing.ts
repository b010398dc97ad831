import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import { UNKNOWN_PAYMENT_METHOD } from '#main/restaurant/index.ts'
import { type Db, findRow, recordError } from '#main/runtime/index.ts'
import {
  assertActiveCashier,
  awaitsClaim,
  findHandOver,
  findInvoicedSale,
  type HandOver,
  type PlatformSale,
  type PlatformSaleService,
} from '#main/sales/index.ts'
import { noteReturnDue } from '../changes/note-return-due.ts'
import { assertUnpaid } from '../close-without-sale.ts'
import { noteNotOurs } from '../hand-over/note-not-ours.ts'
import { noteSold } from '../hand-over/note-sold.ts'
import { noteReleasedTickets } from '../hand-over/released-tickets.ts'
import { unsoldHandOvers } from '../hand-over/unsold-hand-overs.ts'
import { onlineOrderInbox } from '../tables.ts'
import { claimOrder } from './claim-order.ts'
import { type DeliveredOrder, findOfKitchenOrder, linkSale, noteError, orderIn } from './delivered-orders.ts'
import { ConnectionLost } from './delivery-server.ts'
import type { DeviceSession } from './device-session.ts'
import { codeOf, safeError } from './failure-code.ts'
import { tenderOf } from './known-methods.ts'
import { handedOverOrders, paidOrders } from './unbilled-orders.ts'

type Sell = (order: DeliveredOrder) => Promise<PlatformSale | undefined>

/** Turns delivered orders into sales, on the one device that the platform gives them to. */
export class OrderBilling {
  readonly #db: Db
  readonly #sales: PlatformSaleService

  constructor(db: Db, platformSales: PlatformSaleService) {
    this.#db = db
    this.#sales = platformSales
  }

  // What fails is noted on its order and tried again. Only a lost connection ends the work.

  /** Also while the network is away. */
  noteReleasedTickets(): void {
    noteReleasedTickets(this.#db, this.#sales.holds.saleIds)
  }

  /** Records the sales of orders that staff have handed over for cash, as they were then. */
  async billHandOvers(session: DeviceSession): Promise<void> {
    // without a hand-over that waits, staff have taken it back meanwhile
    for (const { id } of unsoldHandOvers(this.#db, session.scope))
      await this.#bill(session, id, async () => undefined)
  }

  /** Records the sales of orders that were paid online. */
  async billPaid(session: DeviceSession): Promise<void> {
    for (const { id } of paidOrders(this.#db, session.scope))
      await this.#bill(session, id, order => this.recordPaid(order))
  }

  /**
   * Customers who have collected their order have paid for it in cash, unless a cashier has its ticket open: they may pay
   * by card.
   */
  async billHandedOver(session: DeviceSession): Promise<void> {
    for (const { id } of handedOverOrders(this.#db, session.scope, this.#sales.holds.saleIds))
      await this.#bill(session, id, order => this.#collectCash(order))
  }

  /** Opens an order that awaits payment as a ticket, and returns the ticket's sale. */
  async checkout(session: DeviceSession, kitchenOrderId: string, actor: AuthenticatedUser): Promise<string> {
    const found = findOfKitchenOrder(this.#db, session.scope, kitchenOrderId)
    this.#assertAwaitsPayment(found)
    assertActiveCashier(this.#db, actor)
    const { order, isOurs, isInvoiced } = await claimOrder(this.#db, session, found)
    if (isInvoiced) throw refusal(orderMessages.onlineOrderPaid)
    if (!isOurs) throw refusal(orderMessages.onlineOrderTaken)
    return this.openTicket(order, actor)
  }

  /** For an order that is this device's to collect. */
  openTicket(order: DeliveredOrder | undefined, actor: AuthenticatedUser): string {
    this.#assertAwaitsPayment(order)
    const saleId = this.#sales.suspendFromPlatformOrder(saleInput(order), order.kitchenOrderId, actor)
    linkSale(this.#db, order, saleId)
    return saleId
  }

  /**
   * Records an order that was paid online. If nobody has said how the money of its method counts, a person is asked, unless
   * `otherwise` says it.
   */
  async recordPaid(order: DeliveredOrder, otherwise?: 'card'): Promise<PlatformSale | undefined> {
    const paymentMethod = tenderOf(this.#db, order) ?? otherwise
    if (paymentMethod) {
      this.#db.transaction(tx => noteReturnDue(tx, order))
      return this.#sales.completeFromPlatformOrder(
        { ...saleInput(order), paymentMethod },
        order.kitchenOrderId,
      )
    }
    noteError(this.#db, order, UNKNOWN_PAYMENT_METHOD, 'REVIEW')
    return undefined
  }

  /** Whatever the platform says by now. */
  sellHandedOver(order: DeliveredOrder, { orderJson }: HandOver): Promise<PlatformSale | undefined> {
    return this.#collectCash({ ...order, payloadJson: orderJson })
  }

  #assertAwaitsPayment(order: DeliveredOrder | undefined): asserts order is DeliveredOrder {
    if (order) assertUnpaid(this.#db, order)
    if (!order || order.state === 'REVIEW') throw refusal(orderMessages.onlineOrderNeedsReview)
  }

  async #bill(session: DeviceSession, id: string, sell: Sell): Promise<void> {
    session.signal.throwIfAborted()
    const order = findRow(this.#db, onlineOrderInbox, id)
    if (!order) return
    try {
      const saleId =
        findInvoicedSale(this.#db, order.orderId) ?? (await this.#claimAndSell(session, order, sell))?.saleId
      if (!saleId) return
      linkSale(this.#db, order, saleId)
      if (awaitsClaim(this.#db, order.orderId)) noteSold(this.#db, order.orderId)
    } catch (failure) {
      session.signal.throwIfAborted()
      const error = safeError(failure)
      // it is tried again at every pass
      if (!codeOf(failure) && order.error !== error) recordError('hybrid-orders', failure)
      noteError(this.#db, order, error)
      if (failure instanceof ConnectionLost) throw failure
    }
  }

  async #claimAndSell(session: DeviceSession, found: DeliveredOrder, sell: Sell) {
    const { order, isOurs } = await claimOrder(this.#db, session, found)
    const handOver = findHandOver(this.#db, order.orderId)
    if (handOver?.status === 'waiting') {
      if (isOurs) return this.sellHandedOver(order, handOver)
      this.#db.transaction(tx => noteNotOurs(tx, handOver, order))
    }
    return isOurs && order.paidElsewhereAt === null ? sell(order) : undefined
  }

  async #collectCash(order: DeliveredOrder): Promise<PlatformSale | undefined> {
    const { saleId, kitchenOrderId } = order
    if (saleId === null)
      return this.#sales.completeFromPlatformOrder(
        { ...saleInput(order), paymentMethod: 'cash' },
        kitchenOrderId,
      )
    // a cashier may have opened it while the platform was asked
    const isHeld = !awaitsClaim(this.#db, order.orderId) && this.#sales.holds.saleIds.includes(saleId)
    return isHeld ? undefined : this.#sales.completeSuspendedPlatformSale(saleId, 'cash')
  }
}

function saleInput(row: DeliveredOrder) {
  const { orderId: onlineOrderId, orderNumber, kind, tableName, items, totalCents } = orderIn(row)
  return { onlineOrderId, orderNumber, kind, tableName, items, totalCents }
}
