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
    sellingPrice: priceBeforeVat(product.sellingPrice, rateBps),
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

/** With enough decimals to give the shelf price back: in halalas, 10.00 and 10.01 are both 8.70 before VAT. */
export function priceBeforeVat(shelfPrice: number, rateBps: number): string {
  const net = netFromGross(shelfPrice, rateBps)
  const isUnique = [-0.01, 0.01].every(step => netFromGross(shelfPrice + step, rateBps) !== net)
  if (isUnique) return net.toFixed(2)
  // four, though three would do: a program that writes 8,696 would make it thousands
  return ((shelfPrice * 10_000) / (10_000 + rateBps)).toFixed(4)
}
