/*
 * Finds the active product whose stock is about to change, or throws the caller's message, by
 * default that the product wasn't found.
 */
import { and, eq } from 'drizzle-orm'
import { notFound } from '#contract/domain-error.ts'
import { catalogMessages } from '#contract/messages/catalog-messages.ts'
import type { Message } from '#contract/messages/message.ts'
import { products } from '#main/catalog/tables.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'

const selectActive = prepared((db, id: Slot<string>) => {
  const { name, nameAr, description, purchasePriceCents, trackExpiry } = products
  return db
    .select({ name, nameAr, description, purchasePriceCents, trackExpiry })
    .from(products)
    .where(and(eq(products.id, id), eq(products.isActive, true)))
})

/** Only the stock of an active product may change. */
export function activeProduct(db: Reader, id: string, message: Message = catalogMessages.productNotFound) {
  const product = selectActive.get(db, id)
  // An unknown id and an inactive product end here alike, because the query asks for both
  // conditions at once and gives no row in either case.
  if (!product) throw notFound(message)
  return product
}
