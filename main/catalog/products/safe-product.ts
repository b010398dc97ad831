/*
 * Maps a joined product row to the summary that requests return. Cents and basis points become
 * decimal numbers, 0 and 1 become booleans, and the barcodes and price levels are unpacked from
 * JSON text held in the row. Values missing from older rows are filled in from the description.
 */
import { fromBasisPoints, fromCents } from '#common/decimal.ts'
import { arabicNameOf, parseProductDescription } from '#common/product-description.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import type { WholeAnswer } from '#main/runtime/index.ts'
import type { ProductRow } from './product-row.ts'

/**
 * The cells are told apart by position alone, so this order must match the arrays in the row's
 * JSON. The same holds for the price levels.
 */
type BarcodeCells = [id: string, barcode: string, isPrimary: number]
type PriceLevelCells = [id: string, key: string, label: string, priceCents: number]

/** A product as every screen sees it. */
export function mapSafeProduct(row: ProductRow): WholeAnswer<SafeProductSummary> {
  const { categoryId, brandId, taxCategory, imageMimeType } = row
  // JSON.parse is not checked against the type, so a changed cell order would pass the compiler
  // and only show up as wrong values.
  const barcodes: BarcodeCells[] = JSON.parse(row.barcodes)
  const priceLevels: PriceLevelCells[] = JSON.parse(row.priceLevels)
  // One stored name serves as both name and nameEn. A supplier in its own column wins over one in
  // the description. hasImage depends on the MIME type alone, so image data stored without one
  // counts as no image.
  return {
    id: row.id,
    sku: row.sku,
    name: row.name,
    nameEn: row.name,
    nameAr: arabicNameOf(row),
    supplierName: row.supplierName ?? parseProductDescription(row.description).supplierName,
    description: row.description,
    category: categoryId === null ? null : { id: categoryId, name: row.categoryName ?? '' },
    brand: brandId === null ? null : { id: brandId, name: row.brandName ?? '' },
    unit: { id: row.unitId, name: row.unitName, symbol: row.unitSymbol },
    purchasePrice: fromCents(row.purchasePriceCents),
    hasPurchasePrice: Boolean(row.hasPurchasePrice),
    sellingPrice: fromCents(row.sellingPriceCents),
    taxRate: fromBasisPoints(row.taxRateBps),
    // an unknown stored category would fail the result schema of every list with this product
    taxCategory: taxCategory === 'Z' || taxCategory === 'E' ? taxCategory : 'S',
    taxExemptionCode: row.taxExemptionCode,
    itemKind: row.itemKind === 'supply' ? 'supply' : 'sale',
    minStock: row.minStock,
    maxStock: row.maxStock,
    trackExpiry: Boolean(row.trackExpiry),
    isActive: Boolean(row.isActive),
    hasImage: imageMimeType !== null,
    imageMimeType,
    barcodes: barcodes.map(([id, barcode, isPrimary]) => ({ id, barcode, isPrimary: isPrimary === 1 })),
    priceLevels: priceLevels.map(([id, key, label, cents]) => ({ id, key, label, price: fromCents(cents) })),
    quantityOnHand: row.quantityOnHand,
    expiryDate: row.expiresAt,
    createdAt: row.createdAt,
    updatedAt: row.updatedAt,
  }
}
