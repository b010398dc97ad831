import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { VatCategory } from '#common/vat-exemptions.ts'
import type { ModifierSelectionType } from '#contract/modifiers.ts'
import type { ProductItemKind } from '#contract/products.ts'
import { createdAt, flag, recordKeys, updatedAt } from '#main/runtime/index.ts'

const referenceFields = () => ({
  isActive: flag().notNull().default(true),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
})

export const units = sqliteTable('Unit', {
  ...recordKeys(),
  name: text().notNull(),
  symbol: text().notNull(),
  ...referenceFields(),
})

export const brands = sqliteTable('Brand', {
  ...recordKeys(),
  name: text().notNull(),
  ...referenceFields(),
})

export const categories = sqliteTable('Category', {
  ...recordKeys(),
  name: text().notNull(),
  code: text(),
  parentId: text(),
  ...referenceFields(),
})

export const products = sqliteTable('Product', {
  ...recordKeys(),
  sku: text().notNull(),
  name: text().notNull(),
  nameAr: text(),
  supplierName: text(),
  description: text(),
  categoryId: text(),
  brandId: text(),
  unitId: text().notNull(),
  purchasePriceCents: integer().notNull(),
  /** Whether a purchase price was entered. If not, the selling price before VAT stands in for it. */
  hasPurchasePrice: flag().notNull().default(false),
  /** The shelf price, with VAT. */
  sellingPriceCents: integer().notNull(),
  /** The shop's one rate on every product; the category says whether it applies. */
  taxRateBps: integer().notNull(),
  minStock: integer().notNull().default(0),
  maxStock: integer(),
  trackExpiry: flag().notNull().default(false),
  isActive: flag().notNull().default(true),
  taxCategory: text().$type<VatCategory>().notNull().default('S'),
  taxExemptionCode: text(),
  itemKind: text().$type<ProductItemKind>().notNull().default('sale'),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
  imageMimeType: text(),
  /** Base64, up to 350,000 characters: select it only where the image is needed. */
  imageData: text(),
})

/** Its `seq` and `id` are the product's. */
export const productSearch = sqliteTable('ProductSearch', {
  ...recordKeys(),
  /** The names and the SKU in all their spellings, each on a line, then the words that begin inside others. */
  text: text().notNull(),
  /** The same names and SKU, each as one word. */
  names: text().notNull(),
  barcodes: text().notNull(),
})

export const productBarcodes = sqliteTable('ProductBarcode', {
  ...recordKeys(),
  productId: text().notNull(),
  // text, not a number: leading zeros belong to the barcode
  barcode: text().notNull(),
  isPrimary: flag().notNull().default(false),
})

export const productPriceLevels = sqliteTable('ProductPriceLevel', {
  ...recordKeys(),
  productId: text().notNull(),
  key: text().notNull(),
  label: text().notNull(),
  priceCents: integer().notNull(),
})

export const modifierGroups = sqliteTable('ModifierGroup', {
  ...recordKeys(),
  name: text().notNull(),
  nameAr: text(),
  selectionType: text().$type<ModifierSelectionType>().notNull(),
  required: flag().notNull(),
  maxSelect: integer(),
  sortOrder: integer().notNull(),
  isActive: flag().notNull(),
})

export const modifierOptions = sqliteTable('ModifierOption', {
  ...recordKeys(),
  groupId: text().notNull(),
  name: text().notNull(),
  nameAr: text(),
  priceCents: integer().notNull(),
  sortOrder: integer().notNull(),
  isActive: flag().notNull(),
})

export const productModifierGroups = sqliteTable('ProductModifierGroup', {
  seq: integer().primaryKey(),
  productId: text().notNull(),
  groupId: text().notNull(),
  sortOrder: integer().notNull(),
})
