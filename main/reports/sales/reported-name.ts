import { sql } from 'drizzle-orm'
import { UNMATCHED_ITEMS_NAME, UNMATCHED_ITEMS_SKU } from '#common/unmatched-items.ts'
import { saleLineItems } from '#main/sales/tables.ts'

/** A product's name on a sold line. Dishes that the catalog doesn't know count together, so no one of them names them. */
export const reportedName = sql`
  iif(${saleLineItems.productSku} = ${UNMATCHED_ITEMS_SKU}, ${UNMATCHED_ITEMS_NAME}, ${saleLineItems.productName})`
