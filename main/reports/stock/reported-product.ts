import { products } from '#main/catalog/tables.ts'

/** Named as the product is called today. */
export const reportedProduct = {
  productId: products.id,
  productSku: products.sku,
  productName: products.name,
}
