import { eq, sql } from 'drizzle-orm'
import { OPEN_ORDERS } from '#main/restaurant/index.ts'
import { restaurantAreas, restaurantOrders, restaurantTables } from '#main/restaurant/tables.ts'
import type { Reader } from '#main/runtime/index.ts'
import type { PosSyncTable } from '../shop-views.ts'

const LISTED = 20
const SEATS = 4

export const kitchenCounts = sql<{
  readonly pendingOrders: number
  readonly preparingOrders: number
  readonly readyOrders: number
}>`
  SELECT count(*) FILTER (WHERE "status" = 'pending') AS "pendingOrders",
    count(*) FILTER (WHERE "status" = 'preparing') AS "preparingOrders",
    count(*) FILTER (WHERE "status" = 'ready') AS "readyOrders"
  FROM ${OPEN_ORDERS} WHERE "placedBefore" IS NULL`

/** The first tables, each with the oldest order that is open there. */
export const selectTables = (db: Reader) =>
  db
    .select({
      id: restaurantTables.id,
      code: restaurantTables.code,
      areaName: restaurantAreas.name,
      seats: restaurantTables.seats,
      orderStatus: restaurantOrders.status,
      orderType: restaurantOrders.orderType,
    })
    .from(restaurantTables)
    .leftJoin(restaurantAreas, eq(restaurantAreas.id, restaurantTables.areaId))
    .leftJoin(
      restaurantOrders,
      eq(
        restaurantOrders.seq,
        sql`(SELECT min("seq") FROM ${OPEN_ORDERS} WHERE "tableId" = ${restaurantTables.id})`,
      ),
    )
    .orderBy(restaurantTables.seq)
    .limit(LISTED)

type TableRow = ReturnType<ReturnType<typeof selectTables>['all']>[number]

export const toTable = ({ id, code, areaName, seats, orderStatus, orderType }: TableRow): PosSyncTable => ({
  id,
  code,
  areaName: areaName ?? 'Hall',
  seats: seats ?? SEATS,
  occupied: orderStatus !== null,
  ...(orderStatus && { orderStatus, orderLabel: `${orderType} · ${orderStatus}` }),
})
