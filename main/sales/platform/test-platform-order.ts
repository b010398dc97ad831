/*
 * Sets up a test register with one platform order already in its kitchen and inbox, and gives
 * tests short ways to act on it and look at the outcome. Orders built here and the prepared inbox
 * row share the id "order-1", and every order is recorded against the one kitchen order. Each call
 * of the opener makes its own register and its own list of handed-over sales.
 */
import { sumOf } from '#common/sum-of.ts'
import { onlineOrderInbox, onlineOrderOutbox } from '#main/online/tables.ts'
import { kitchenOrderAdapter } from '#main/restaurant/index.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { findRow } from '#main/runtime/index.ts'
import { type InboxFields, insertInboxRow } from '#main/testing/test-inbox.ts'
import { openTestRegister } from '../test-register.ts'
import type { PlatformOrderItem, PlatformOrderSaleInput } from './platform-order.ts'

export const KITCHEN_ORDER = 'kitchen-1'

export const item = (
  productName: string,
  lineTotalCents: number,
  fields: Partial<PlatformOrderItem> = {},
): PlatformOrderItem => ({ productName, lineTotalCents, quantity: 1, ...fields })

/**
 * The total is the sum of the given lines, so such an order has no fee. A test that wants one
 * overrides `totalCents` with a larger amount.
 */
export const orderOf = (...items: PlatformOrderItem[]): PlatformOrderSaleInput => ({
  onlineOrderId: 'order-1',
  orderNumber: 7,
  kind: 'dine-in',
  tableName: 'T4',
  items,
  totalCents: sumOf(items, each => each.lineTotalCents),
})

/** A register whose kitchen has an order of the platform: unpaid, and claimed by this device. */
export async function openPlatformShop() {
  // Filled by the callback below whenever a sale is handed to e-invoicing. The same array is
  // returned, so a test sees later entries too.
  const handedOver: string[] = []
  const shop = await openTestRegister({ processSaleForZatca: async saleId => handedOver.push(saleId) })
  const { db, sales } = shop
  // Kitchen order and inbox row are written together, before any sale is recorded, since both are
  // what the sale gets linked to.
  db.transaction(tx => {
    kitchenOrderAdapter.createOrder(tx, { id: KITCHEN_ORDER, orderType: 'dine-in', label: '', notes: '' })
    insertInboxRow(tx, KITCHEN_ORDER, { items: [] }, { orderId: 'order-1', state: 'CLAIMED' })
  })
  return {
    ...shop,
    /** The sales that reached e-invoicing. */
    handedOver,
    record: (order: PlatformOrderSaleInput) => sales.platform.completeFromPlatformOrder(order, KITCHEN_ORDER),
    open: (order: PlatformOrderSaleInput, cashier = shop.owner) =>
      sales.platform.suspendFromPlatformOrder(order, KITCHEN_ORDER, cashier),
    settle: (saleId: string) => sales.platform.completeSuspendedPlatformSale(saleId, 'cash'),
    // Has no condition, so it changes every inbox row. The opener writes just one.
    report: (news: InboxFields) => db.transaction(tx => tx.update(onlineOrderInbox).set(news).run()),
    /** What the kitchen and the delivery know of the order's sale. */
    links: () => {
      // The fallback to an empty object leaves `inbox` and `state` undefined when there is no
      // inbox row.
      const { saleId, state } = db.select().from(onlineOrderInbox).get() ?? {}
      return { kitchen: findRow(db, restaurantOrders, KITCHEN_ORDER)?.saleId, inbox: saleId, state }
    },
    /** The invoices that the platform will hear of. */
    announced: () =>
      db
        .select()
        .from(onlineOrderOutbox)
        .all()
        .map(event => JSON.parse(event.payloadJson).saleId),
  }
}
