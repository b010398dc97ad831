import type { Label } from '#common/label.ts'
import { refusal } from '#contract/domain-error.ts'
import { countedQuantitySchema } from '#contract/inventory.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import type { ProductImportChoices, ProductImportFieldValues } from '#contract/product-import.ts'
import { MAX_STOCK_LEVEL } from '#contract/products.ts'
import type { Reader } from '#main/runtime/index.ts'
import { type ProductFields, takenBarcodes } from '../products/write-product.ts'
import { parseBarcodeCell, parseNumberCell } from './cells.ts'
import type { ImportReferences } from './import-references.ts'
import { importedBarcodes } from './imported-barcodes.ts'
import { importedFields } from './imported-fields.ts'
import { findStoredProduct, type StoredProduct } from './stored-product.ts'

export interface RowRules {
  readonly choices: ProductImportChoices
  readonly references: ImportReferences
  readonly taxRateBps: number
  /** Given by the preview, for which earlier rows aren't written. */
  readonly takenBarcodes?: typeof takenBarcodes
}

export interface PreparedRow {
  readonly stored: StoredProduct | undefined
  /** Without a new category or brand. */
  readonly fields: ProductFields
  /** The primary one first. */
  readonly barcodes: readonly string[]
  /** The barcode that the row gives and another product keeps. */
  readonly takenBarcode: string | undefined
  /** Undefined leaves the stock as it is. */
  readonly quantity: number | undefined
}

/**
 * Reads a row without errors of its own, and refuses what the shop doesn't take. The preview and the import share it,
 * so a row that was called ready isn't refused later.
 */
export function prepareRow(
  db: Reader,
  values: ProductImportFieldValues,
  rules: RowRules,
): PreparedRow | { readonly skipped: Label } {
  const { duplicateSkuMode, duplicateBarcodeMode, replaceStock } = rules.choices
  const stored = findStoredProduct(db, values.sku?.trim() ?? '')
  if (stored && duplicateSkuMode === 'skip') return { skipped: importMessages.skuSkipped }
  if (stored && duplicateSkuMode === 'fail') throw refusal(importMessages.skuExists)

  const given = parseBarcodeCell(values.barcode)
  const [takenBarcode] = (rules.takenBarcodes ?? takenBarcodes)(db, given, stored?.id)
  if (takenBarcode && duplicateBarcodeMode === 'update' && !stored)
    return { skipped: importMessages.barcodeSkipped }
  if (takenBarcode && duplicateBarcodeMode !== 'skip')
    throw refusal(importMessages.barcodeTaken, { detail: takenBarcode })

  const fields = importedFields(values, stored?.fields, rules)
  // the product form applies this rule to new products only
  if (!stored && fields.maxStock !== null && fields.maxStock < fields.minStock)
    throw refusal(importMessages.maxBelowMinStock)
  const current = stored?.barcodes ?? []
  return {
    stored,
    fields,
    barcodes: values.barcode === undefined || takenBarcode ? current : importedBarcodes(given, current),
    takenBarcode,
    quantity: stored ? replacedStock(values, replaceStock) : openingStock(values),
  }
}

function openingStock({ initialStock }: ProductImportFieldValues): number {
  const quantity = parseNumberCell(initialStock)
  if (!isCounted(quantity) || quantity > MAX_STOCK_LEVEL) throw refusal(importMessages.initialStock)
  return quantity
}

/** An export has 0 or less for what was sold out or oversold: that is no count, and changes nothing. */
function replacedStock(
  { initialStock }: ProductImportFieldValues,
  replaceStock: boolean,
): number | undefined {
  const quantity = parseNumberCell(initialStock)
  if (!replaceStock || quantity <= 0) return undefined
  if (!isCounted(quantity)) throw refusal(importMessages.initialStock)
  return quantity
}

const isCounted = (quantity: number): boolean => countedQuantitySchema.safeParse(quantity).success
