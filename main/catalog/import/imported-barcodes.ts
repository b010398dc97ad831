import { refusal } from '#contract/domain-error.ts'
import { MOST_BARCODES } from '#contract/products.ts'
import type { Barcode } from '../products/write-product.ts'

/** The barcodes of a product after a row gave some, the primary one first. */
export function importedBarcodes(given: readonly string[], current: readonly string[]): readonly string[] {
  const barcodes = [...new Set([...given, ...keptBeside(given, current)])]
  if (barcodes.length > MOST_BARCODES) throw refusal(`A product has at most ${MOST_BARCODES} barcodes.`)
  return barcodes
}

function keptBeside(given: readonly string[], current: readonly string[]): readonly string[] {
  if (given.some(code => current.includes(code))) return current
  // an export holds the primary one alone: a new code in its place changes that one
  return given.length === 1 ? current.slice(1) : []
}

export const primaryFirst = (barcodes: readonly string[]): Barcode[] =>
  barcodes.map((barcode, index) => ({ barcode, isPrimary: index === 0 }))
