import { and, eq, getTableColumns, ne, notInArray, type SQL, sql } from 'drizzle-orm'
import { ONLINE_FEES_SKU } from '#common/online-fees.ts'
import type { RestaurantOrderDetail, Unsettled } from '#contract/restaurant.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { saleLineItems, saleLineModifiers, sales } from '#main/sales/tables.ts'
import { ASKS_FOR_PAYMENT, readAskedPayment } from './asked-payment.ts'
import { doubtOf } from './earlier-orders.ts'
import { changedCents, readLateChange } from './late-change.ts'
import { type OnlineData, OnlineDataReader, type OnlineOrderLookup } from './online-data.ts'
import { onlineLines } from './online-lines.ts'
import { OPEN_ORDERS, OPEN_STATUSES, STOPPED_ORDERS } from './order-status.ts'
import { toOrderSummary } from './order-summary.ts'
import { paymentState } from './payment-state.ts'
import type { SoldLine } from './register-changes.ts'
import { restaurantOrders, restaurantTables } from './tables.ts'
import { cashTaken, UNSOLD_HAND_OVERS } from './taken-cash.ts'

/** More than a shop can serve at a time, and as many as are listed within 50 ms. */
const MAX_AWAITED = 500

/** Of the orders of the platform: somebody still has to take the money. */
export const AWAITS_PAYMENT = sql`
  "remoteStatus" <> 'cancelled' AND "paymentStatus" <> 'paid' AND "paidElsewhereAt" IS NULL`

/**
 * The orders that somebody still has to do something about, for a FROM: an online order also while it is unpaid and has no
 * sale or a suspended one, while its cash has no invoice, until somebody has said how its payment counts, and until a
 * change after its invoice is settled. If they are too many, those that may have been made already are left out first, then
 * the oldest of those that were handed over unpaid, and what the kitchen still makes last. INDEXED BY and CROSS JOIN pin
 * the plan, so that no branch reads the closed orders.
 */
export const AWAITED_ORDERS = sql`(
  SELECT "awaitedId" FROM (
    SELECT "id" AS "awaitedId", iif("placedBefore" IS NULL, 1, 5) AS "turn", "seq" AS "place" FROM ${OPEN_ORDERS}
    UNION ALL
    SELECT "kitchenOrderId", 2, "seq" FROM "OnlineOrderChange" INDEXED BY "OnlineOrderChange_unsettled_idx"
    WHERE "unsettledJson" IS NOT NULL
    UNION ALL
    SELECT "kitchenOrderId", 2, "seq" FROM ${UNSOLD_HAND_OVERS}
    UNION ALL
    SELECT "kitchenOrderId", 2, "seq" FROM "OnlineOrderInbox" INDEXED BY "OnlineOrderInbox_asked_idx"
    WHERE ${ASKS_FOR_PAYMENT}
    UNION ALL
    SELECT "kitchenOrderId", 3, "OnlineOrderInbox"."seq" FROM "Sale" INDEXED BY "Sale_status_completedAt_idx"
    CROSS JOIN "OnlineOrderInbox" INDEXED BY "OnlineOrderInbox_saleId_idx" ON "saleId" = "Sale"."id"
    WHERE "Sale"."status" = 'suspended' AND ${AWAITS_PAYMENT}
    UNION ALL
    SELECT * FROM (
      SELECT "kitchenOrderId", 4, "seq" FROM "OnlineOrderInbox" INDEXED BY "OnlineOrderInbox_unbilled_idx"
      WHERE "saleId" IS NULL AND ${AWAITS_PAYMENT}
      ORDER BY "seq" DESC LIMIT ${sql.raw(String(MAX_AWAITED))}
    )
  )
  GROUP BY "awaitedId" ORDER BY min("turn"), max("place") DESC LIMIT ${sql.raw(String(MAX_AWAITED))}
)`

const listing = (orders: SQL) => (db: Reader) =>
  db
    .select({
      ...getTableColumns(restaurantOrders),
      tableCode: restaurantTables.code,
      sale: {
        id: sales.id,
        status: sales.status,
        saleType: sales.saleType,
        totalCents: sales.totalCents,
        completedAt: sales.completedAt,
      },
    })
    .from(orders)
    .crossJoin(restaurantOrders)
    .leftJoin(restaurantTables, eq(restaurantTables.id, restaurantOrders.tableId))
    .leftJoin(sales, eq(sales.id, restaurantOrders.saleId))
    .where(eq(restaurantOrders.id, sql`"awaitedId"`))
    .orderBy(
      notInArray(restaurantOrders.status, [...OPEN_STATUSES]),
      restaurantOrders.openedAt,
      restaurantOrders.seq,
    )
const selectAwaited = prepared(listing(AWAITED_ORDERS))
const selectStopped = prepared(listing(STOPPED_ORDERS))
type ListedRow = ReturnType<typeof selectAwaited.all>[number]

/** The lists of the orders page and the kitchen display. */
export class OpenOrders {
  readonly #db: Reader
  readonly #online: OnlineDataReader

  constructor(db: Reader, onlineLookup?: OnlineOrderLookup) {
    this.#db = db
    this.#online = new OnlineDataReader(db, onlineLookup)
  }

  /** What the kitchen still makes comes first, then what was handed over unpaid; in both the oldest. */
  list(): RestaurantOrderDetail[] {
    return this.#detailed(selectAwaited.all(this.#db))
  }

  /** Oldest first: what is to be made, and what was cancelled meanwhile. The rest waits only for its money. */
  listForKitchen(): RestaurantOrderDetail[] {
    const open = selectAwaited.all(this.#db).filter(({ status }) => OPEN_STATUSES.includes(status))
    const all = [...open, ...selectStopped.all(this.#db)]
    return this.#detailed(all.sort((a, b) => a.openedAt.localeCompare(b.openedAt) || a.seq - b.seq))
  }

  #detailed(rows: readonly ListedRow[]): RestaurantOrderDetail[] {
    return rows.map(({ tableCode, sale, ...order }) => {
      const online = this.#online.read(order.id)
      const change = online && readLateChange(this.#db, order.id)
      const sold = sale && (!online || online.ticket) ? saleLines(this.#db, sale.id) : []
      const lines = online
        ? onlineLines(online, change, { lines: sold, completedAt: sale?.completedAt ?? null })
        : sold.map(({ productId, unitPriceCents, ...line }) => line)
      const paidBy = online && sale?.status !== 'completed' ? readAskedPayment(this.#db, order.id) : undefined
      const cash = online && cashTaken(this.#db, order.id)
      const unsold = cash?.isSold === false ? cash : undefined
      const totalCents =
        unsold?.cents ?? sale?.totalCents ?? (online ? totalWithoutSale(online, change?.unsettled) : 0)
      const payment = paymentState(sale, online?.paymentStatus, { isTaken: unsold !== undefined })
      const isDueAnyway = payment === 'due' && online?.status === 'cancelled'
      return {
        ...toOrderSummary(order, { tableCode, lineCount: lines.filter(isToMake).length, totalCents }),
        ...doubtOf(order),
        ...(online?.orderNotes && { orderNotes: online.orderNotes }),
        lines,
        ...(online && destinationOf(online)),
        payment,
        ...(isDueAnyway && { isCancelledByCustomer: true as const }),
        ...(paidBy !== undefined && { paidBy }),
        ...(change?.backSince && { backSince: change.backSince }),
        ...(change?.unsettled && {
          unsettled: { ...change.unsettled, ...(cash?.isSold && { mayLackCash: true }) },
        }),
      }
    })
  }
}

const destinationOf = ({ kind, tableName, vehicleNumber, orderNumber }: OnlineData) =>
  kind && { destination: { kind, tableName, vehicleNumber, orderNumber } }

/** Without a sale, only an order that was paid elsewhere has something unsettled: its total is what was paid. */
const totalWithoutSale = ({ totalCents }: OnlineData, unsettled: Unsettled = { items: [] }): number =>
  unsettled.cancelledCents ?? totalCents - changedCents(unsettled)

const isToMake = ({ mark }: RestaurantOrderDetail['lines'][number]): boolean =>
  mark !== 'removed' && mark !== 'cancelled'

const selectLinesWithModifiers = prepared((db, saleId: Slot<string>) =>
  db
    .select({
      seq: saleLineItems.seq,
      productId: saleLineItems.productId,
      unitPriceCents: saleLineItems.unitPriceCents,
      productName: saleLineItems.productName,
      productNameAr: saleLineItems.productNameAr,
      quantity: saleLineItems.quantity,
      name: saleLineModifiers.nameSnapshot,
      nameAr: saleLineModifiers.nameSnapshotAr,
      times: saleLineModifiers.quantity,
    })
    .from(saleLineItems)
    .leftJoin(saleLineModifiers, eq(saleLineModifiers.saleLineItemId, saleLineItems.id))
    // nobody makes the fees
    .where(and(eq(saleLineItems.saleId, saleId), ne(saleLineItems.productSku, ONLINE_FEES_SKU)))
    .orderBy(saleLineItems.seq, saleLineModifiers.seq),
)

function saleLines(db: Reader, saleId: string): SoldLine[] {
  const lines = new Map<number, SoldLine>()
  for (const { seq, name, nameAr, times, ...sold } of selectLinesWithModifiers.all(db, saleId)) {
    const line = lines.getOrInsert(seq, { ...sold, modifiers: [] })
    if (name !== null && times !== null) line.modifiers.push({ name, nameAr, quantity: times })
  }
  return [...lines.values()]
}
