import { join } from 'node:path'
import { eq } from 'drizzle-orm'
import { users } from '#main/access/tables.ts'
import { products } from '#main/catalog/tables.ts'
import { kitchenOrderAdapter as kitchen } from '#main/restaurant/index.ts'
import { restaurantOrders, restaurantTables } from '#main/restaurant/tables.ts'
import { DATABASE_FILE_NAME } from '#main/runtime/database/database-file.ts'
import { insertRow, mustExist, newId, openDatabase, type Tx, updateRow } from '#main/runtime/index.ts'
import { saleLineItems, sales } from '#main/sales/tables.ts'
import { insertInboxRow } from '#main/testing/test-inbox.ts'
import { trackDatabaseFilePath } from '#main/tracks/track-state.ts'
import { TABLE_OF_CANCELLED } from './small-cafe.ts'

/** The label of the order whose sale is suspended, so that the register can resume it. */
const ORDER_TO_RESUME = 'طاولة 7 #1043'

const MINUTES_BETWEEN_ORDERS = 4

/**
 * Adds what no channel can to a running café that `fillCafe` has filled: two unpaid online orders with notes, one of
 * them served and with a suspended sale, and an order whose sale was cancelled. It also spreads all orders over the last half hour.
 */
export function receiveOnlineOrders(folder: string): void {
  const db = openDatabase(trackDatabaseFilePath(join(folder, DATABASE_FILE_NAME), 'cafe'))
  try {
    db.transaction(tx => {
      receiveServedOrder(tx)
      receiveNewOrder(tx)
      cancelSale(tx)
      const newestFirst = tx.select().from(restaurantOrders).orderBy(restaurantOrders.seq).all().toReversed()
      for (const [index, { id }] of newestFirst.entries()) {
        const openedAt = new Date(Date.now() - index * MINUTES_BETWEEN_ORDERS * 60_000).toISOString()
        updateRow(tx, restaurantOrders, id, { openedAt })
      }
    })
  } finally {
    db.close()
  }
}

/** Of the order whose table is "R1": the orders page refuses to open it. */
function cancelSale(tx: Tx): void {
  const table = mustExist(
    tx.select().from(restaurantTables).where(eq(restaurantTables.code, TABLE_OF_CANCELLED)).get(),
  )
  const { saleId } = mustExist(
    tx.select().from(restaurantOrders).where(eq(restaurantOrders.tableId, table.id)).get(),
  )
  updateRow(tx, sales, mustExist(saleId ?? undefined), { status: 'cancelled' })
}

function receiveNewOrder(tx: Tx): void {
  const { id } = kitchen.createOrder(tx, { orderType: 'takeaway', label: 'طلب سيارة #1044 · سيارة 3' })
  insertInboxRow(tx, id, {
    items: [
      { productName: 'كركديه بارد', quantity: 3, manualAddition: 'بدون سكر' },
      { productName: 'ساندويتش حلوم', quantity: 1 },
    ],
    totalCents: 6500,
    orderNotes: {
      customerNote: 'عندي حساسية من المكسرات\nPlease pack each drink by itself',
      customerMessage: 'طلبك جاهز خلال عشر دقائق',
      internalNote: 'عميل دائم',
    },
  })
}

function receiveServedOrder(tx: Tx): void {
  const { id } = kitchen.createOrder(tx, { orderType: 'dine-in', label: ORDER_TO_RESUME })
  for (const status of ['preparing', 'ready', 'completed'] as const) kitchen.setStatus(tx, id, status)
  const item = mustExist(tx.select().from(products).where(eq(products.sku, 'HALLOUMI')).get())
  const line = { productName: item.name, quantity: 1 }
  const [saleId, totalCents, taxCents] = [newId(), 2300, 300]
  insertRow(tx, sales, {
    id: saleId,
    status: 'suspended',
    saleType: 'cash',
    cashierUserId: mustExist(tx.select().from(users).orderBy(users.seq).get()).id,
    subtotalCents: totalCents,
    discountCents: 0,
    taxCents,
    totalCents,
  })
  insertRow(tx, saleLineItems, {
    ...line,
    saleId,
    productId: item.id,
    productSku: item.sku,
    unitPriceCents: totalCents,
    taxRateBps: 1500,
    taxCents,
    lineTotalCents: totalCents,
  })
  kitchen.linkSale(tx, id, saleId)
  const payload = { items: [line], totalCents, orderNotes: { customerNote: 'الخبز محمّص' } }
  insertInboxRow(tx, id, payload, { saleId, state: 'LINKED' })
}
