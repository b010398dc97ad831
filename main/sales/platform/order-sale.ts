import { eq, sql } from 'drizzle-orm'
import { prepared, preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'
import { sales } from '../tables.ts'

/** Names the order in the notes and the payment of its sale. */
export const orderMarker = (onlineOrderId: string): string => `online-order:${onlineOrderId}`

const selectSale = prepared((db, onlineOrderId: Slot<string>) =>
  db
    .select({ id: sales.id, status: sales.status, saleType: sales.saleType })
    .from(sales)
    .where(eq(sales.platformOrderId, onlineOrderId)),
)

// the first two conditions are the index's own
const selectNoted = preparedSql(
  (marker: Slot<string>) => sql<{ id: string; notes: string }>`
    SELECT "id", "notes" FROM "Sale" INDEXED BY "Sale_noted_online_order_idx"
    WHERE "platformOrderId" IS NULL AND instr("notes", 'online-order:') > 0
      AND instr("notes", ${marker}) > 0 AND "status" = 'completed' AND "kind" = 'sale'
    ORDER BY "seq"`,
)

/** The order's ticket or completed sale. */
export const findSaleOfOrder = (db: Reader, onlineOrderId: string) => selectSale.get(db, onlineOrderId)

/** The completed sale of an order. Of old ones, only the notes say which order it was. */
export function findInvoicedSale(db: Reader, onlineOrderId: string): string | undefined {
  const sale = findSaleOfOrder(db, onlineOrderId)
  if (sale) return sale.status === 'completed' ? sale.id : undefined
  const marker = orderMarker(onlineOrderId)
  return selectNoted.all(db, marker).find(({ notes }) => notes.split(/\s+/).includes(marker))?.id
}
