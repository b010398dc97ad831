/*
 * Creates kitchen orders, moves them from status to status, dismisses cancelled ones and links
 * orders to sales. Each public method opens one transaction, makes its checks inside it, writes,
 * and ends in `audited`, which records the change and reads the row back as the answer. An error
 * at any point in between, the audit record included, undoes the whole change. Between calls the
 * instance keeps nothing but the database and an optional callback for hand-overs.
 */
import type { AuditAction } from '#common/audit-actions.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import type {
  CreateRestaurantOrderInput,
  LinkRestaurantOrderSaleInput,
  RestaurantOrderSummary,
  SetRestaurantOrderStatusInput,
} from '#contract/restaurant.ts'
import { recordChange } from '#main/access/index.ts'
import {
  type Db,
  findRow,
  type Handled,
  isoNow,
  type Reader,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { ORDER_TRANSITIONS } from './order-status.ts'
import { type OrderRow, toOrderSummary } from './order-summary.ts'
import { restaurantOrders, restaurantTables } from './tables.ts'
import type { NoteHandOver } from './taken-cash.ts'
import { insertOrder, writeSaleLink, writeStatus } from './write-order.ts'

type OrderRequest = Handled<CreateRestaurantOrderInput, 'tableId' | 'orderType' | 'label' | 'notes'>

/** What staff do with kitchen orders. */
export class OrderService {
  readonly #db: Db
  readonly #noteHandOver: NoteHandOver | undefined

  constructor(db: Db, noteHandOver?: NoteHandOver) {
    this.#db = db
    this.#noteHandOver = noteHandOver
  }

  /** An occupied table takes a second order. */
  createOrder(input: OrderRequest, actor: AuthenticatedUser): RestaurantOrderSummary {
    const { tableId, orderType } = input
    return this.#db.transaction(tx => {
      if (tableId && !findRow(tx, restaurantTables, tableId)?.isActive)
        throw notFound(orderMessages.selectedTableNotFound)
      // `||` turns an empty label or note into null as well, so the row never holds an empty
      // string for either.
      const orderId = insertOrder(tx, {
        tableId,
        orderType,
        label: input.label || null,
        notes: input.notes || null,
        openedByUserId: actor.id,
      })
      return audited(tx, orderId, actor, 'restaurant-order.create', { orderType })
    })
  }

  /** Check and write are one transaction: of two moves sent together, the second is checked against the first. */
  setOrderStatus(input: SetRestaurantOrderStatusInput, actor: AuthenticatedUser): RestaurantOrderSummary {
    const { orderId, status } = input
    return this.#db.transaction(tx => {
      const from = requireOrder(tx, orderId).status
      // No status leads to itself in the table, so a request that is sent twice is refused the
      // second time and can't stamp its time again. Completed and cancelled have no way out.
      if (!ORDER_TRANSITIONS[from]?.includes(status))
        throw refusal(orderMessages.orderMoveRefused, { detail: `${from} to ${status}` })
      writeStatus(tx, orderId, status, { actor })
      // Runs after the status is written and in the same transaction, so an error in it leaves the
      // order uncompleted. A cancelled order is no hand-over and skips it.
      if (status === 'completed') this.#noteHandOver?.(tx, orderId, actor)
      return audited(tx, orderId, actor, 'restaurant-order.status', { status })
    })
  }

  /** The cook has seen that the order was cancelled. */
  dismissOrder(orderId: string, actor: AuthenticatedUser): RestaurantOrderSummary {
    return this.#db.transaction(tx => {
      if (requireOrder(tx, orderId).status !== 'cancelled') throw refusal(orderMessages.orderNotCancelled)
      // The status stays cancelled. `STOPPED_ORDERS` asks for rows where this time is null, so
      // setting it takes the order off the cook's list.
      updateRow(tx, restaurantOrders, orderId, { dismissedAt: isoNow() })
      return audited(tx, orderId, actor, 'restaurant-order.dismiss', {})
    })
  }

  /**
   * Looks at no status before it writes. A second link replaces the first, but a sale that another
   * order already has is refused.
   */
  linkOrderSale(input: LinkRestaurantOrderSaleInput, actor: AuthenticatedUser): RestaurantOrderSummary {
    const { orderId, saleId } = input
    return this.#db.transaction(tx => {
      // The row itself isn't needed here: the call makes an unknown id fail as not found before
      // anything is written.
      requireOrder(tx, orderId)
      writeSaleLink(tx, orderId, saleId)
      return audited(tx, orderId, actor, 'restaurant-order.link-sale', { saleId })
    })
  }
}

function requireOrder(db: Reader, orderId: string): OrderRow {
  const order = findRow(db, restaurantOrders, orderId)
  if (!order) throw notFound(orderMessages.orderNotFound)
  return order
}

/** Records the change, and returns the order as it is written. */
function audited(
  tx: Tx,
  orderId: string,
  actor: AuthenticatedUser,
  action: AuditAction,
  newValue: object,
): RestaurantOrderSummary {
  recordChange(tx, { actor, action, entity: 'RestaurantOrder', entityId: orderId, newValue })
  // Read anew, after the writes, so that the answer holds the times they stamped.
  return toOrderSummary(requireOrder(tx, orderId))
}
