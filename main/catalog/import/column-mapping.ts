import { decimalMarkOf, normalizeDigits } from '#common/normalize-digits.ts'
import type { ProductImportFieldValues, ProductImportMapping } from '#contract/product-import.ts'
import type { ProductImportField } from '#contract/product-import-fields.ts'
import { MAX_VALUE_LENGTH } from './file-limits.ts'
import { HEADER_ALIASES, MARKLESS_FIELDS, NUMBER_FIELDS } from './import-fields.ts'
import type { ParsedFile } from './parsed-file.ts'

/** "Purchase Price", "purchase_price" and "PURCHASE-PRICE" are one header. */
const normalizeHeader = (header: string): string => withoutMarks(header.toLowerCase()).replace(/[\s_-]+/g, '')

/** Of several columns for one field, the first is taken. */
export function suggestColumnMapping(headers: readonly string[]): ProductImportMapping {
  const headerOf = new Map<ProductImportField, string>()
  for (const header of headers) {
    const field = HEADER_ALIASES.get(normalizeHeader(header))
    if (field && !headerOf.has(field)) headerOf.set(field, header)
  }
  return Object.fromEntries([...headerOf].map(([field, header]) => [header, field]))
}

/** Maps a row's cells to their fields; a field without a column is absent, not blank. */
export function rowMapper({ headers, rows, hasDecimalCommas }: ParsedFile, mapping: ProductImportMapping) {
  const fields = new Map(Object.entries(mapping))
  const columns = headers.flatMap((header, index) => {
    const field = fields.get(header)
    if (!field) return []
    const textIn = MARKLESS_FIELDS.includes(field)
      ? (cells: readonly string[]) => withoutMarks(shortened(cells[index]))
      : (cells: readonly string[]) => shortened(cells[index])
    if (!hasDecimalCommas || !NUMBER_FIELDS.includes(field)) return { field, textIn }
    const mark = decimalMarkOf(rows.values().map(textIn))
    return { field, textIn: (cells: readonly string[]) => normalizeDigits(textIn(cells), mark) }
  })
  return (cells: readonly string[]): ProductImportFieldValues =>
    // the last of several columns for one field counts
    Object.fromEntries(columns.map(({ field, textIn }) => [field, textIn(cells)]))
}

const withoutMarks = (text: string): string => text.replace(/\p{Cf}/gu, '')

/** Truncates, since a workbook can repeat one huge text in every cell. The result still fails the length check. */
const shortened = (cell = ''): string =>
  cell.length > MAX_VALUE_LENGTH ? `${cell.slice(0, MAX_VALUE_LENGTH)}…` : cell
