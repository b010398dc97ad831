/*
 * Finds the unit price that a new purchase starts from. Two prepared queries are tried in turn for
 * each product id, and the answers are keyed by id, so a repeated id gives one entry.
 */
import { and, desc, eq, gt } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import { products } from '#main/catalog/tables.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { purchaseLineItems, purchases } from '../tables.ts'
import { keepsProduct } from './keeps-goods.ts'

/**
 * The newest line wins, whoever the supplier was. A purchase whose units of this product have all
 * gone back is skipped: 1 bought and 1 returned fails the test for more bought than returned.
 */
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
        keepsProduct(productId),
      ),
    )
    .orderBy(desc(purchaseLineItems.seq))
    .limit(1),
)

const selectPurchasePrice = prepared((db, productId: Slot<string>) =>
  db
    .select({ cents: products.purchasePriceCents })
    .from(products)
    .where(and(eq(products.id, productId), eq(products.hasPurchasePrice, true))),
)

/** What a new purchase proposes for a unit before VAT: the last price paid, else the product's purchase price, else 0. */
export const offeredPrices = (db: Reader, productIds: readonly string[]): Record<string, number> =>
  Object.fromEntries(productIds.map(id => [id, offeredPrice(db, id)]))

function offeredPrice(db: Reader, productId: string): number {
  // An unknown id and a product without a purchase price both end with no row, which becomes 0.
  const price = selectLastPaid.get(db, productId) ?? selectPurchasePrice.get(db, productId)
  return price ? fromCents(price.cents) : 0
}
