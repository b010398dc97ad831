/*
 * Finds the table and order type that the café layout prints, starting from the sale's id. A
 * failed read and a missing order both end in an empty object, so the caller can spread the result
 * without a check.
 */
import { eq } from 'drizzle-orm'
import type { DocumentSale } from '#common/documents/document-input.ts'
import { orderTypeSchema } from '#contract/restaurant.ts'
import { restaurantOrders, restaurantTables } from '#main/restaurant/tables.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { optionalRead } from './optional-read.ts'

/**
 * The left join keeps an order without a table; its tableNumber is null.
 */
const selectOrder = prepared((db, saleId: Slot<string>) =>
  db
    .select({ tableNumber: restaurantTables.code, orderType: restaurantOrders.orderType })
    .from(restaurantOrders)
    .leftJoin(restaurantTables, eq(restaurantTables.id, restaurantOrders.tableId))
    .where(eq(restaurantOrders.saleId, saleId)),
)

/**
 * An order type that the schema doesn't accept becomes dine-in instead of stopping the receipt.
 */
const orderTypeOrDineIn = orderTypeSchema.catch('dine-in')

/** From the sale's kitchen order. A sale of the café register has none, and its notes are never printed. */
export function tableAndOrderType(
  db: Reader,
  saleId: string,
): Pick<DocumentSale, 'tableNumber' | 'orderType'> {
  const order = optionalRead('kitchen-order', () => selectOrder.get(db, saleId))
  return order ? { ...order, orderType: orderTypeOrDineIn.parse(order.orderType) } : {}
}
