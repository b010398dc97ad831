import { refusal } from '#contract/domain-error.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import { MAX_BARCODES } from '#contract/products.ts'
import type { Barcode } from '../products/write-product.ts'

/** Merges a row's barcodes with the product's current ones, the primary one first. */
export function importedBarcodes(given: readonly string[], current: readonly string[]): readonly string[] {
  const barcodes = [...new Set([...given, ...keptBeside(given, current)])]
  if (barcodes.length > MAX_BARCODES)
    throw refusal(importMessages.tooManyBarcodes, { detail: String(MAX_BARCODES) })
  return barcodes
}

function keptBeside(given: readonly string[], current: readonly string[]): readonly string[] {
  if (given.some(code => current.includes(code))) return current
  // an export holds only the primary barcode, so a single new code replaces that one and keeps the rest
  return given.length === 1 ? current.slice(1) : []
}

export const primaryFirst = (barcodes: readonly string[]): Barcode[] =>
  barcodes.map((barcode, index) => ({ barcode, isPrimary: index === 0 }))
