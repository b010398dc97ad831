import { normalizeDigits } from '#common/normalize-digits.ts'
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
export function rowMapper(
  { headers, hasDecimalCommas }: Omit<ParsedFile, 'rows'>,
  mapping: ProductImportMapping,
) {
  const fields = new Map(Object.entries(mapping))
  const columns = headers.flatMap((header, index) => {
    const field = fields.get(header)
    return field ? [{ field, index }] : []
  })
  function textOf(field: ProductImportField, cell = ''): string {
    const text = MARKLESS_FIELDS.includes(field) ? withoutMarks(shortened(cell)) : shortened(cell)
    return hasDecimalCommas && NUMBER_FIELDS.includes(field) ? normalizeDigits(text) : text
  }
  return (cells: readonly string[]): ProductImportFieldValues =>
    // the last of several columns for one field counts
    Object.fromEntries(columns.map(({ field, index }) => [field, textOf(field, cells[index])]))
}

const withoutMarks = (text: string): string => text.replace(/\p{Cf}/gu, '')

/** Truncates, since a workbook can repeat one huge text in every cell. The result still fails the length check. */
const shortened = (cell: string): string =>
  cell.length > MAX_VALUE_LENGTH ? `${cell.slice(0, MAX_VALUE_LENGTH)}…` : cell
