/*
 * Pairs the stored lines of a ticket with the online items they came from, by counting units, as
 * the lines hold no reference to an item. This needs the lines in their stored order and the items
 * in the order's.
 */
import { eq } from 'drizzle-orm'
import type { OnlineOrderItem } from '#contract/online.ts'
import type { TicketLine } from '#main/restaurant/index.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { saleLineItems, saleLineModifiers } from '#main/sales/tables.ts'

const selectLines = prepared((db, saleId: Slot<string>) =>
  db
    .select({
      productId: saleLineItems.productId,
      unitPriceCents: saleLineItems.unitPriceCents,
      quantity: saleLineItems.quantity,
      addition: saleLineModifiers.nameSnapshot,
    })
    .from(saleLineItems)
    .leftJoin(saleLineModifiers, eq(saleLineModifiers.saleLineItemId, saleLineItems.id))
    .where(eq(saleLineItems.saleId, saleId))
    .orderBy(saleLineItems.seq),
)

/** The lines of a ticket just opened, each with the customer's words. Its lines follow the items, some in two parts. */
export function ticketLines(db: Reader, saleId: string, items: readonly OnlineOrderItem[]): TicketLine[] {
  // Three of A and one of B become A, A, A, B. If A was split into lines of 1 and 2, these start
  // at units 0 and 1 and both find A; B's line starts at 3.
  const ofEachUnit = items.flatMap(item => Array<OnlineOrderItem>(item.quantity).fill(item))
  let units = 0
  return selectLines.all(db, saleId).flatMap(line => {
    const item = ofEachUnit[units]
    units += line.quantity
    if (!item) return []
    const { productName, manualAddition } = item
    return { ...line, productName, ...(manualAddition && { manualAddition }) }
  })
}
