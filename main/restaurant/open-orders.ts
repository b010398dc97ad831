import { eq, getTableColumns, sql } from 'drizzle-orm'
import type { RestaurantOrderDetail } from '#contract/restaurant.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { saleLineItems, saleLineModifiers, sales } from '#main/sales/tables.ts'
import { type OnlineData, OnlineDataReader, type OnlineOrderLookup } from './online-data.ts'
import { OPEN_ORDERS } from './order-status.ts'
import { toOrderSummary } from './order-summary.ts'
import { restaurantOrders, restaurantTables } from './tables.ts'

type Line = RestaurantOrderDetail['lines'][number]

const UNPAID = sql`"remoteStatus" <> 'cancelled' AND "paymentStatus" <> 'paid'`

// An online order is awaited, whatever its status in the kitchen, while it is unpaid and has no sale or a suspended
// one. INDEXED BY and CROSS JOIN pin the plan, so that no branch reads the closed orders.
const LISTED = sql`(
  SELECT "id" AS "listedId" FROM ${OPEN_ORDERS}
  UNION
  SELECT "kitchenOrderId" FROM "OnlineOrderInbox" INDEXED BY "OnlineOrderInbox_unbilled_idx"
  WHERE "saleId" IS NULL AND ${UNPAID}
  UNION
  SELECT "kitchenOrderId" FROM "Sale" INDEXED BY "Sale_status_completedAt_idx"
  CROSS JOIN "OnlineOrderInbox" INDEXED BY "OnlineOrderInbox_saleId_idx" ON "saleId" = "Sale"."id"
  WHERE "Sale"."status" = 'suspended' AND ${UNPAID}
)`

const selectListed = prepared(db =>
  db
    .select({
      ...getTableColumns(restaurantOrders),
      tableCode: restaurantTables.code,
      saleTotalCents: sales.totalCents,
    })
    .from(LISTED)
    .crossJoin(restaurantOrders)
    .leftJoin(restaurantTables, eq(restaurantTables.id, restaurantOrders.tableId))
    .leftJoin(sales, eq(sales.id, restaurantOrders.saleId))
    .where(eq(restaurantOrders.id, sql`"listedId"`))
    .orderBy(restaurantOrders.openedAt, restaurantOrders.seq),
)

/** The list of the orders page and the kitchen display. */
export class OpenOrders {
  readonly #db: Reader
  readonly #online: OnlineDataReader

  constructor(db: Reader, onlineLookup?: OnlineOrderLookup) {
    this.#db = db
    this.#online = new OnlineDataReader(db, onlineLookup)
  }

  /** Oldest first. An online order shows its own items until it has a sale, and keeps its notes afterwards. */
  list(): RestaurantOrderDetail[] {
    return selectListed.all(this.#db).map(order => {
      const { saleId, saleTotalCents, tableCode } = order
      const online = this.#online.read(order.id)
      const hasSale = saleId !== null && saleTotalCents !== null
      const lines = hasSale ? saleLines(this.#db, saleId) : (online?.items.map(onlineLine) ?? [])
      const totalCents = saleTotalCents ?? online?.totalCents ?? 0
      return {
        ...toOrderSummary(order, { tableCode, lineCount: lines.length, totalCents }),
        ...(online?.orderNotes && { orderNotes: online.orderNotes }),
        lines,
      }
    })
  }
}

const onlineLine = ({ productName, quantity, manualAddition }: OnlineData['items'][number]): Line => ({
  productName,
  quantity,
  modifiers: manualAddition ? [{ name: manualAddition, quantity: 1 }] : [],
})

const selectLinesWithModifiers = prepared((db, saleId: Slot<string>) =>
  db
    .select({
      seq: saleLineItems.seq,
      productName: saleLineItems.productName,
      productNameAr: saleLineItems.productNameAr,
      quantity: saleLineItems.quantity,
      name: saleLineModifiers.nameSnapshot,
      nameAr: saleLineModifiers.nameSnapshotAr,
      times: saleLineModifiers.quantity,
    })
    .from(saleLineItems)
    .leftJoin(saleLineModifiers, eq(saleLineModifiers.saleLineItemId, saleLineItems.id))
    .where(eq(saleLineItems.saleId, saleId))
    .orderBy(saleLineItems.seq, saleLineModifiers.seq),
)

function saleLines(db: Reader, saleId: string): Line[] {
  const lines = new Map<number, Line>()
  for (const { seq, name, nameAr, times, ...sold } of selectLinesWithModifiers.all(db, saleId)) {
    const line = lines.getOrInsert(seq, { ...sold, modifiers: [] })
    if (name !== null && times !== null) line.modifiers.push({ name, nameAr, quantity: times })
  }
  return [...lines.values()]
}
