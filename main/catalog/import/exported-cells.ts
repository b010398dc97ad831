import { toBasisPoints } from '#common/decimal.ts'
import { effectiveTaxRateBps, netFromGross } from '#common/vat.ts'
import { PRODUCT_IMPORT_FIELDS, type ProductImportField } from '#contract/product-import-fields.ts'
import type { SafeProductSummary } from '#contract/products.ts'

/** Writes a product so that its line, imported again, changes nothing. */
export function exportedCells(product: SafeProductSummary): string[] {
  const rateBps = effectiveTaxRateBps(product.taxCategory, toBasisPoints(product.taxRate))
  const cells: Record<ProductImportField, string | number | boolean | null | undefined> = {
    sku: product.sku,
    name: product.name,
    nameAr: product.nameAr,
    nameEn: product.name,
    barcode: product.barcodes[0]?.barcode,
    category: product.category?.name,
    brand: product.brand?.name,
    unit: product.unit.symbol,
    purchasePrice: product.purchasePrice.toFixed(2),
    sellingPrice: netFromGross(product.sellingPrice, rateBps).toFixed(2),
    taxRate: product.taxRate.toFixed(2),
    minStock: product.minStock,
    maxStock: product.maxStock,
    initialStock: product.quantityOnHand,
    supplier: product.supplierName,
    trackExpiry: product.trackExpiry,
    description: product.description,
    isActive: product.isActive,
  }
  return PRODUCT_IMPORT_FIELDS.map(field => String(cells[field] ?? ''))
}
