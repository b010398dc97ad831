import { sql } from 'drizzle-orm'
import { ONLINE_ONLY_SKUS } from '#common/online-only.ts'
import { preparedSql, type Reader } from '#main/runtime/index.ts'
import type { products } from '../tables.ts'

type ProductVat = Pick<typeof products.$inferSelect, 'taxCategory' | 'taxExemptionCode'>

/** The shop's own products for sale. The first conditions are those of the index. */
const OWN_PRODUCTS = sql`
  "Product" INDEXED BY "Product_vat_idx"
  WHERE "isActive" = 1 AND "itemKind" = 'sale' AND "sku" NOT IN ${ONLINE_ONLY_SKUS}`

const selectTaxed = preparedSql(
  () => sql<{ one: 1 }>`SELECT 1 AS "one" FROM ${OWN_PRODUCTS} AND "taxCategory" = 'S' LIMIT 1`,
)
const selectMost = preparedSql(
  () => sql<ProductVat>`
    SELECT "taxCategory", "taxExemptionCode" FROM ${OWN_PRODUCTS}
    GROUP BY "taxCategory", "taxExemptionCode" ORDER BY count(*) DESC LIMIT 1`,
)

/**
 * Why a shop charges no VAT: the reason of most of its products. Undefined if it charges VAT on any, or sells nothing of
 * its own yet: each product is taxed until its category says otherwise.
 */
export const reasonForNoVat = (db: Reader): ProductVat | undefined =>
  selectTaxed.get(db) ? undefined : selectMost.get(db)
