import { and, desc, eq, gt } from 'drizzle-orm'
import { fromBasisPoints, fromCents } from '#common/decimal.ts'
import { hasStandInCost } from '#common/stand-in-cost.ts'
import { products } from '#main/catalog/tables.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { purchaseLineItems, purchases } from '../tables.ts'
import { keepsGoods } from './keeps-goods.ts'

const selectLastPaid = prepared((db, productId: Slot<string>) =>
  db
    .select({ cents: purchaseLineItems.unitPriceCents })
    .from(purchaseLineItems)
    .innerJoin(purchases, eq(purchases.id, purchaseLineItems.purchaseId))
    .where(
      and(
        eq(purchaseLineItems.productId, productId),
        gt(purchaseLineItems.unitPriceCents, 0), // free goods say nothing of the price
        eq(purchases.kind, 'purchase'),
        keepsGoods,
      ),
    )
    .orderBy(desc(purchaseLineItems.seq))
    .limit(1),
)

// a whole row would bring the product's image
const selectPrices = prepared((db, productId: Slot<string>) => {
  const { id, purchasePriceCents, sellingPriceCents, taxRateBps, taxCategory } = products
  return db
    .select({ purchasePriceCents, sellingPriceCents, taxRateBps, taxCategory })
    .from(products)
    .where(eq(id, productId))
})

/** What a new purchase proposes for a unit before VAT: the last price paid, else the product's purchase price, else 0. */
export const offeredPrices = (db: Reader, productIds: readonly string[]): Record<string, number> =>
  Object.fromEntries(productIds.map(id => [id, offeredPrice(db, id)]))

function offeredPrice(db: Reader, productId: string): number {
  const lastPaid = selectLastPaid.get(db, productId)
  if (lastPaid) return fromCents(lastPaid.cents)
  const product = selectPrices.get(db, productId)
  if (!product) return 0
  const purchasePrice = fromCents(product.purchasePriceCents)
  const sellingPrice = fromCents(product.sellingPriceCents)
  const { taxCategory, taxRateBps } = product
  const isKnown = !hasStandInCost({
    purchasePrice,
    sellingPrice,
    taxCategory,
    taxRate: fromBasisPoints(taxRateBps),
  })
  return isKnown ? purchasePrice : 0
}
