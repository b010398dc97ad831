/*
 * Lists the online orders that one connection has delivered: the newest ones, and those still
 * awaited however old they are. Both queries give inbox rows, which `openFirst` combines;
 * `toMapping` then joins each row's columns with its stored payload for `listedOrder`.
 */
import { sql } from 'drizzle-orm'
import type { OnlineOrderMapping } from '#contract/online.ts'
import { AWAITED_ORDERS } from '#main/restaurant/index.ts'
import { preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'
import { listedOrder } from '../order/listed-order.ts'
import { MAX_LISTED, openFirst } from '../order/open-first.ts'
import { toPosStatus } from '../order/order-status.ts'
import { type DeliveredOrder, orderIn } from './delivered-orders.ts'
import type { DeliveryScope } from './delivery-scope.ts'

/**
 * With INDEXED BY, SQLite fails if it can't use that index, so renaming or dropping it breaks the
 * query.
 */
const selectNewest = preparedSql(
  (owner: Slot<string>) => sql<DeliveredOrder>`
    SELECT * FROM "OnlineOrderInbox" INDEXED BY "OnlineOrderInbox_namespace_idx"
    WHERE "namespace" = ${owner} ORDER BY "seq" DESC LIMIT ${sql.raw(String(MAX_LISTED))}`,
)
/**
 * CROSS JOIN keeps SQLite from swapping the tables: it starts from the awaited orders and looks
 * each up in the inbox. There is no LIMIT, so an old one isn't lost.
 */
const selectAwaited = preparedSql(
  (owner: Slot<string>) => sql<DeliveredOrder>`
    SELECT "order".* FROM ${AWAITED_ORDERS}
    CROSS JOIN "OnlineOrderInbox" AS "order" INDEXED BY "OnlineOrderInbox_kitchenOrderId_idx"
      ON "kitchenOrderId" = "awaitedId"
    WHERE "namespace" = ${owner} ORDER BY "order"."seq" DESC`,
)

export const listDelivered = (db: Reader, { namespace }: DeliveryScope): OnlineOrderMapping[] =>
  openFirst(selectAwaited.all(db, namespace), selectNewest.all(db, namespace)).map(row =>
    listedOrder(db, toMapping(row)),
  )

/**
 * `onlineStatus` comes from the payload, not from `remoteStatus`, which can say completed for a
 * cancelled order that was served.
 */
export function toMapping(row: DeliveredOrder): OnlineOrderMapping {
  const { paymentStatus, receivedAt, updatedAt, saleId, state } = row
  const { orderNumber, kind, vehicleNumber, tableName, items, totalCents, orderNotes, status } = orderIn(row)
  return {
    onlineOrderId: row.orderId,
    kitchenOrderId: row.kitchenOrderId,
    orderNumber,
    kind,
    vehicleNumber,
    tableName,
    items,
    totalCents,
    ...(orderNotes && { orderNotes }),
    paymentStatus,
    onlineStatus: status,
    posStatus: toPosStatus(status),
    receivedAt,
    updatedAt,
    saleId,
    saleLinked: saleId !== null,
    syncState: state,
  }
}
