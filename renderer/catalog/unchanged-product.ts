import { parseProductDescription } from '#common/product-description.ts'
import type { SafeProductSummary, UpdateProductInput } from '#contract/products.ts'

/**
 * The update request that changes nothing; a form lays its own fields over it. An update clears most fields that
 * it leaves out: only the image, the VAT treatment and the item kind stay.
 */
export const unchangedProduct = (product: SafeProductSummary): UpdateProductInput => ({
  productId: product.id,
  sku: product.sku,
  name: product.name,
  nameAr: product.nameAr ?? undefined,
  description: parseProductDescription(product.description).notes || undefined,
  supplierName: product.supplierName ?? undefined,
  categoryId: product.category?.id ?? null,
  brandId: product.brand?.id ?? null,
  unitId: product.unit.id,
  purchasePrice: product.hasPurchasePrice ? product.purchasePrice : undefined,
  sellingPrice: product.sellingPrice,
  taxRate: product.taxRate,
  minStock: product.minStock,
  maxStock: product.maxStock,
  expiryDate: product.expiryDate,
  trackExpiry: product.trackExpiry,
  isActive: product.isActive,
  barcodes: product.barcodes.map(({ barcode, isPrimary }) => ({ barcode, isPrimary })),
  priceLevels: product.priceLevels.map(({ key, label, price }) => ({ key, label, price })),
})
