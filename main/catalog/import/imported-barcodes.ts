import { AuthDomainError } from '#contract/domain-error.ts'

const MOST_BARCODES = 20

/**
 * The barcodes of a product after a row gave some, the primary one first. An export holds the primary one alone:
 * the file can change that one, and the others stay.
 */
export function importedBarcodes(given: readonly string[], current: readonly string[]): readonly string[] {
  if (given.length === 0) return []
  const others = given.some(code => current.includes(code)) ? current : current.slice(1)
  const barcodes = [...new Set([...given, ...others])]
  if (barcodes.length > MOST_BARCODES)
    throw new AuthDomainError('VALIDATION_FAILED', `A product has at most ${MOST_BARCODES} barcodes.`)
  return barcodes
}
