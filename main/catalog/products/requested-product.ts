/*
 * Turns the input of a create or update into the values that are stored: money in cents, text
 * normalised, and absent values filled in or set to null. The fields, barcodes and price levels
 * are handled by separate functions, since they go to different tables. Nothing here reads or
 * writes the database, so the caller passes in the stored product and the shop's tax rate.
 */
import { toCents } from '#common/decimal.ts'
import { normalizeOptionalUnicodeText, normalizeUnicodeText } from '#common/unicode-text.ts'
import { normaliseExemptionCode } from '#common/vat-exemptions.ts'
import { refusal } from '#contract/domain-error.ts'
import { formMessages } from '#contract/messages/form-messages.ts'
import type { CreateProductInput, ProductBarcodeInput, ProductPriceLevelInput } from '#contract/products.ts'
import type { Handled } from '#main/runtime/index.ts'
import { givenPurchasePrice, keptPurchasePrice, type StoredPrices } from './purchase-price.ts'
import { type Barcode, NEW_PRODUCT, type PriceLevel, type ProductFields } from './write-product.ts'

type ProductInput = Handled<
  CreateProductInput,
  | keyof ProductFields
  | 'nameEn'
  | 'purchasePrice'
  | 'sellingPrice'
  // the shop has one rate
  | 'taxRate'
  | 'initialStock'
  | 'expiryDate'
  | 'barcodes'
  | 'priceLevels'
  | 'imageMimeType'
  | 'imageData'
>
type BarcodeRequest = Handled<ProductBarcodeInput, keyof Barcode>
type PriceLevelRequest = Handled<ProductPriceLevelInput, keyof PriceLevel | 'price'>
type StoredFields = StoredPrices & Pick<ProductFields, 'taxExemptionCode' | 'itemKind'>

/** Maps a request to the stored fields. Optional fields that it omits keep their values. */
export function requestedFields(
  input: ProductInput,
  taxRateBps: number,
  stored?: StoredFields,
): ProductFields {
  // Only the tax category, exemption code, item kind and purchase price fall back on this. An
  // absent category, brand, maximum stock or optional text is stored as null, on an update too.
  const kept = stored ?? NEW_PRODUCT
  const { purchasePrice, taxCategory = kept.taxCategory } = input
  const priced = { sellingPriceCents: toCents(input.sellingPrice), taxRateBps, taxCategory }
  // The check is for undefined, so a purchase price of 0 still counts as given. An exemption code
  // is read only together with a category. Without one the stored code stays, so that it keeps
  // matching the stored category.
  return {
    ...normalizeProductTextFields(input),
    ...priced,
    ...(purchasePrice === undefined
      ? keptPurchasePrice(priced, stored)
      : givenPurchasePrice(purchasePrice, stored)),
    sku: input.sku,
    categoryId: input.categoryId ?? null,
    brandId: input.brandId ?? null,
    unitId: input.unitId,
    minStock: input.minStock,
    maxStock: input.maxStock ?? null,
    trackExpiry: input.trackExpiry,
    isActive: input.isActive,
    taxExemptionCode: input.taxCategory
      ? normaliseExemptionCode(input.taxCategory, input.taxExemptionCode)
      : kept.taxExemptionCode,
    itemKind: input.itemKind ?? kept.itemKind,
  }
}

/**
 * The English name wins over name, which is used only when nameEn is absent or blank.
 */
const normalizeProductTextFields = ({ name, nameEn, nameAr, supplierName, description }: ProductInput) => ({
  name: normalizeOptionalUnicodeText(nameEn) ?? normalizeUnicodeText(name),
  nameAr: normalizeOptionalUnicodeText(nameAr) ?? null,
  supplierName: normalizeOptionalUnicodeText(supplierName) ?? null,
  description: normalizeOptionalUnicodeText(description) ?? null,
})

/** One of them is the primary one: the first that says so, or else the first of all. */
export function normalizeBarcodes(barcodes: readonly BarcodeRequest[]): Barcode[] {
  // Compares the barcodes exactly as they were sent.
  if (hasRepeated(barcodes.map(({ barcode }) => barcode)))
    throw refusal(formMessages.barcodeRepeated, { field: 'barcodes' })
  // findIndex gives -1 when none claims to be primary, and Math.max turns that into 0, the first
  // entry.
  const primary = Math.max(
    0,
    barcodes.findIndex(({ isPrimary }) => isPrimary),
  )
  // Rewrites each flag, so a second claim is dropped. An empty list stays empty and has no primary
  // barcode.
  return barcodes.map((barcode, index) => ({ ...barcode, isPrimary: index === primary }))
}

/**
 * Replaces each price by its cents, 1.5 becoming 150, and keeps the order given.
 */
export function normalizePriceLevels(levels: readonly PriceLevelRequest[]): PriceLevel[] {
  if (hasRepeated(levels.map(({ key }) => key)))
    throw refusal(formMessages.priceLevelRepeated, { field: 'priceLevels' })
  return levels.map(({ price, ...level }) => ({ ...level, priceCents: toCents(price) }))
}

/**
 * A Set drops repeats, so two equal texts give a size of 1 against a length of 2.
 */
const hasRepeated = (texts: readonly string[]): boolean => new Set(texts).size < texts.length
