import { fromCents, MAX_AMOUNT, toCents } from '#common/decimal.ts'
import { normalizeOptionalUnicodeText } from '#common/unicode-text.ts'
import { effectiveTaxRateBps, grossFromNet, netFromGross } from '#common/vat.ts'
import { refusal } from '#contract/domain-error.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import type { ProductImportFieldValues } from '#contract/product-import.ts'
import { PRODUCT_IMPORT_FIELDS } from '#contract/product-import-fields.ts'
import type { Tx } from '#main/runtime/index.ts'
import { importedPurchasePrice } from '../products/purchase-price.ts'
import { NEW_PRODUCT, type ProductFields } from '../products/write-product.ts'
import { isBlank, parseBooleanCell, parseNumberCell } from './cells.ts'
import { inOneLine } from './csv.ts'
import type { ImportReferences } from './import-references.ts'

/**
 * The product's fields after applying a checked row to the stored product, or to the defaults of a new one; all but
 * its category and brand, which `withReferences` adds.
 */
export function importedFields(
  values: ProductImportFieldValues,
  stored: ProductFields | undefined,
  { references, taxRateBps }: { readonly references: ImportReferences; readonly taxRateBps: number },
): ProductFields {
  const { sku = '', unit = '' } = values
  const kept = stored ?? NEW_PRODUCT
  return {
    ...kept,
    unitId: references.resolveUnit(unit.trim()),
    sku: sku.trim(),
    name: nameIn(values, stored?.name ?? null),
    nameAr: read(values.nameAr, kept.nameAr, textIn),
    supplierName: read(values.supplier, kept.supplierName, textIn),
    description: read(values.description, kept.description, textIn),
    ...importedPurchasePrice(
      parseNumberCell(values.purchasePrice),
      parseNumberCell(values.sellingPrice),
      stored,
    ),
    sellingPriceCents: shelfPriceIn(values, stored, effectiveTaxRateBps(kept.taxCategory, taxRateBps)),
    taxRateBps,
    minStock: read(values.minStock, kept.minStock, parseNumberCell),
    maxStock: read(values.maxStock, kept.maxStock, cell => (isBlank(cell) ? null : parseNumberCell(cell))),
    trackExpiry: read(values.trackExpiry, kept.trackExpiry, cell => parseBooleanCell(cell, false)),
    isActive: read(values.isActive, kept.isActive, cell => parseBooleanCell(cell, true)),
  }
}

/** Creates the category and the brand that don't exist yet. */
export const withReferences = (
  tx: Tx,
  fields: ProductFields,
  { category, brand }: ProductImportFieldValues,
  references: ImportReferences,
): ProductFields => ({
  ...fields,
  categoryId: read(category, fields.categoryId, cell =>
    isBlank(cell) ? null : references.resolveCategory(tx, cell.trim()),
  ),
  brandId: read(brand, fields.brandId, cell =>
    isBlank(cell) ? null : references.resolveBrand(tx, cell.trim()),
  ),
})

/** A field without a column keeps its value; a blank cell doesn't. */
const read = <Value>(
  cell: string | undefined,
  kept: Value,
  parse: (cell: string, kept: Value) => Value,
): Value => (cell === undefined ? kept : parse(cell, kept))

/** Keeps the stored text, with its line breaks, if the cell is just its exported one-line form. */
const textIn = (cell: string, kept: string | null): string | null =>
  kept !== null && cell.trim() === inOneLine(kept) ? kept : (normalizeOptionalUnicodeText(cell) ?? null)

function nameIn(values: ProductImportFieldValues, current: string | null): string {
  const name = textIn(values.name ?? '', current) ?? ''
  const english = textIn(values.nameEn ?? '', current)
  // an export writes the name into both `name` and `nameEn`, and the user may have edited either
  const isExport = PRODUCT_IMPORT_FIELDS.every(field => field === 'taxRate' || values[field] !== undefined)
  return english === null || (isExport && english === current) ? name : english
}

function shelfPriceIn(
  { sellingPrice }: ProductImportFieldValues,
  stored: ProductFields | undefined,
  rateBps: number,
): number {
  const current = stored && fromCents(stored.sellingPriceCents)
  const price = shelfPriceFromImport(parseNumberCell(sellingPrice), rateBps, current)
  if (price > MAX_AMOUNT) throw refusal(importMessages.sellingPriceWithVat)
  return toCents(price)
}

/**
 * Converts a price before VAT to the shelf price. Keeps the current one if `net` is what the products list or an
 * older export says of it, in halalas: these alone don't always give it back.
 */
export const shelfPriceFromImport = (net: number, rateBps: number, current?: number): number =>
  current !== undefined && netFromGross(current, rateBps) === net ? current : grossFromNet(net, rateBps)
