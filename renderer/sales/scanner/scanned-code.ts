/**
 * Sets the length limits of a barcode, cleans scanned text and tells why it can't be a code.
 */
export const BARCODE_MIN_LENGTH = 3
export const BARCODE_MAX_LENGTH = 64
const RETAIL_BARCODE_PATTERN = /^[0-9A-Za-z-]{3,64}$/

export type RejectReason = 'too-long' | 'unsupported-characters'

export function normalizeScannedBarcode(raw: string, prefix = ''): string {
  const text = raw.trim()
  // With the prefix "PFX", "PFX 12345" becomes "12345": the second trim takes the space left
  // behind.
  const code = text.startsWith(prefix) ? text.slice(prefix.length).trim() : text
  return code.replace(/[\r\n\t]/g, '')
}

/** Why the code can't be a barcode; undefined when it can. */
export function classifyScannedBarcode(code: string): RejectReason | undefined {
  // Comes first because the pattern also fails on 65 characters, and would blame the characters
  // instead of the length.
  if (code.length > BARCODE_MAX_LENGTH) return 'too-long'
  return RETAIL_BARCODE_PATTERN.test(code) ? undefined : 'unsupported-characters'
}
