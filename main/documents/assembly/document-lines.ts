/*
 * Converts the lines of a sale into what a page prints, with cents turned into decimal amounts.
 * The café form needs only the sale line; the retail form starts from it and adds SKU, tax rate,
 * brand and barcode, the last two looked up in the catalog. The tax label is worked out
 * separately, from the rates of all lines together.
 */
import { desc, eq } from 'drizzle-orm'
import { fromBasisPoints, fromCents } from '#common/decimal.ts'
import type { DocumentLine } from '#common/documents/document-input.ts'
import { receipts } from '#common/documents/labels.ts'
import { type Direction, shellLabel } from '#common/label.ts'
import { resolveProductDisplayName, soldNameOf } from '#common/product-display-name.ts'
import { brands, productBarcodes, products } from '#main/catalog/tables.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import type { SaleLine } from '#main/sales/index.ts'
import { optionalRead } from './optional-read.ts'

export const cafeLine = (line: SaleLine, direction?: Direction): DocumentLine => ({
  productName: soldNameOf(line, direction),
  quantity: line.quantity,
  unitPrice: fromCents(line.unitPriceCents),
  discount: fromCents(line.discountCents),
  lineTotal: fromCents(line.lineTotalCents),
  modifiers: line.modifiers.map(({ nameSnapshot: name, nameSnapshotAr: nameAr, quantity }) => ({
    name: resolveProductDisplayName({ name, nameAr }, direction),
    quantity,
  })),
})

/**
 * The left joins keep a product without a brand or barcode. One with several barcodes gives
 * several rows, and get takes the first: a primary one, or else the lowest seq.
 */
const selectBrandAndBarcode = prepared((db, productId: Slot<string>) =>
  db
    .select({ brandName: brands.name, barcode: productBarcodes.barcode })
    .from(products)
    .leftJoin(brands, eq(brands.id, products.brandId))
    .leftJoin(productBarcodes, eq(productBarcodes.productId, products.id))
    .where(eq(products.id, productId))
    .orderBy(desc(productBarcodes.isPrimary), productBarcodes.seq),
)

/** Brand and barcode are those that the product has now. */
export function retailLines(db: Reader, lines: readonly SaleLine[], direction?: Direction): DocumentLine[] {
  // If one lookup throws, the whole document goes without brands and barcodes. The results keep
  // the order of the lines, which the index below relies on.
  const current = optionalRead('products', () =>
    lines.map(line => selectBrandAndBarcode.get(db, line.productId)),
  )
  return lines.map((line, index) => ({
    ...cafeLine(line, direction),
    ...current?.[index],
    productSku: line.productSku,
    taxRateBps: line.taxRateBps,
  }))
}

/** Lines without VAT don't count; several rates give no label. */
export function taxRateLabel(lines: readonly SaleLine[], direction: Direction = 'ltr'): string | null {
  // Rates of 1500, 0 and 1500 leave one rate, and the label ends in 15%; 1500 and 500 leave two,
  // so the result is null.
  const [rate, ...others] = new Set(lines.map(line => line.taxRateBps).filter(bps => bps > 0))
  return rate !== undefined && others.length === 0
    ? `${shellLabel(receipts.tax, direction)} ${fromBasisPoints(rate)}%`
    : null
}
