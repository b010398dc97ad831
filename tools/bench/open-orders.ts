/*
 * Compares the polled lists of two cafés, one new and one with 100,000 closed orders, while both
 * have 20 open ones, then times the old café's list with 500. Each café carries its own shop, till
 * and count of open orders, and checks after taking orders that they are all listed with their
 * lines. The closed year is written straight into the tables, without going through the till.
 */
import { sql } from 'drizzle-orm'
import type { RestaurantOrderDetail } from '#contract/restaurant.ts'
import { kitchenOrderAdapter as kitchen } from '#main/restaurant/index.ts'
import { refreshStatistics } from '#main/runtime/index.ts'
import { insertInboxRow } from '#main/testing/test-inbox.ts'
import { type BenchShop, openBenchShop } from './bench-shop.ts'
import { compare, timesOf } from './compare.ts'
import { type Figure, lineOf, median } from './figure.ts'
import { seedProducts } from './sample-products.ts'
import { deliver, openTill } from './till.ts'

const ORDERS_OF_A_YEAR = 100_000
const TABLES = 40
const LINES = 5
/**
 * The payload has LINES items and the till sells with the same number, so `takeOrders` can check
 * orders with and without a sale alike.
 */
const PAYLOAD = {
  items: Array(LINES).fill({ productName: 'قهوة مقطرة', quantity: 2, manualAddition: 'بدون سكر' }),
  totalCents: 19_000,
  orderNotes: { customerNote: 'عندي حساسية من المكسرات', customerMessage: null, internalNote: null },
}

/** The lists that a café polls, when it is new and after a year of online orders. */
export async function measureOpenOrders(): Promise<Figure[]> {
  const [young, old] = [await openCafe(), await openCafe()]
  try {
    // The year comes first, so the open orders of the old café are added on top of full tables.
    closeAYear(old.shop)
    for (const cafe of [young, old]) await cafe.takeOrders(20)
    const sideBySide = (name: string, channel: string) =>
      compare(name, {
        aim: 1.5,
        request: () => old.shop.request(channel, undefined),
        bare: () => young.shop.request(channel, undefined),
        reference: 'in a new café',
      })
    const figures = [
      await sideBySide('20 open orders beside 100,000 closed ones', 'restaurant-orders:list-open'),
      await sideBySide('the tables beside them', 'tables:list'),
    ]
    // Brings the 20 to 500. It has to wait until the comparisons are done, as they need equal
    // numbers on both sides.
    await old.takeOrders(480)
    const measured = median(await timesOf(old.listOpen, 0))
    return [...figures, { name: '500 open orders beside them', measured, unit: 'ms', aim: { value: 50 } }]
  } finally {
    await Promise.all([young.shop.close(), old.shop.close()])
  }
}

async function openCafe() {
  const shop = await openBenchShop()
  seedProducts(shop.db, 100)
  const till = await openTill(shop)
  await deliver(shop, till.products)
  for (let table = 0; table < TABLES; table++) await shop.request('tables:save-table', { code: `T${table}` })
  const listOpen = () => shop.request<RestaurantOrderDetail[]>('restaurant-orders:list-open', undefined)
  let open = 0
  /** Online orders, every other one with a sale. */
  async function takeOrders(count: number): Promise<void> {
    for (let order = 0; order < count; order++) {
      // Even numbers stay without a sale: of 20 orders, 1, 3 and so on up to 19 get one, ten in
      // all. The sale is awaited here because the transaction's callback is synchronous.
      const saleId = order % 2 ? (await till.sell(LINES)).sale.id : null
      shop.db.transaction(tx => {
        const { id } = kitchen.createOrder(tx, { orderType: 'takeaway', label: `#${order}` })
        if (saleId) kitchen.linkSale(tx, id, saleId)
        insertInboxRow(tx, id, PAYLOAD, { saleId })
      })
    }
    open += count
    // `open` runs on across calls, so after 20 and 480 orders the old café must list 500. An order
    // with a wrong number of lines counts as missing.
    const listed = (await listOpen()).filter(({ lines }) => lines.length === LINES).length
    if (listed !== open) throw new Error(`${listed} of ${open} open orders are listed with their lines`)
  }
  return { shop, listOpen, takeOrders }
}

/** A tenth were cancelled and have no sale. Of the others, the platform still calls half unpaid. */
function closeAYear({ db }: BenchShop): void {
  // The LIMIT is what ends the recursion, which has no condition of its own.
  const year = sql`WITH RECURSIVE "Year" ("n") AS (SELECT 1 UNION ALL SELECT "n" + 1 FROM "Year" LIMIT ${ORDERS_OF_A_YEAR})`
  // SQLite takes 0 as false, so n = 10 gets NULL and 'cancelled', while n = 11 gets 'sale-11' and
  // 'completed'. Over the year that makes 90,000 sales and 10,000 cancelled orders.
  const saleId = sql`iif("n" % 10, 'sale-' || "n", NULL)`
  const status = sql`iif("n" % 10, 'completed', 'cancelled')`
  db.transaction(tx => {
    tx.run(sql`${year}
      INSERT INTO "Sale" ("id", "status", "saleType", "cashierUserId", "subtotalCents", "discountCents", "taxCents",
        "totalCents", "completedAt", "createdAt", "updatedAt")
      SELECT ${saleId}, 'completed', 'cash', (SELECT min("id") FROM "User"), 0, 0, 0, 0, iso_now(), iso_now(), iso_now()
      FROM "Year" WHERE "n" % 10`)
    // Runs after the sales because its rows point to their ids. For the table, n = 41 leaves 1 and
    // so shares it with n = 1.
    tx.run(sql`${year}
      INSERT INTO "RestaurantOrder" ("id", "tableId", "orderType", "status", "saleId", "openedAt")
      SELECT 'order-' || "n", (SELECT "id" FROM "RestaurantTable" WHERE "seq" = "n" % ${TABLES}), 'dine-in', ${status},
        ${saleId}, iso_now()
      FROM "Year"`)
    tx.run(sql`${year}
      INSERT INTO "OnlineOrderInbox" ("id", "namespace", "orderId", "tenantId", "branchId", "deviceId", "eventSeq",
        "payloadJson", "kitchenOrderId", "saleId", "remoteStatus", "paymentStatus", "state", "receivedAt", "updatedAt")
      SELECT new_id(), 'here', new_id(), 't', 'b', 'd', "n", ${JSON.stringify(PAYLOAD)}, 'order-' || "n", ${saleId},
        ${status}, iif("n" % 2, 'paid', 'unpaid'), 'LINKED', iso_now(), iso_now()
      FROM "Year"`)
  })
  // Comes after the inserts, so that the statistics can take in the year's rows.
  refreshStatistics(db)
}

if (import.meta.main) for (const figure of await measureOpenOrders()) console.log(lineOf(figure))
