/*
 * Checks the rows of a parsed file against the rules for one row and against each other, and
 * answers with counts and a list of rows. Column mapping turns cells into values, and both
 * searches for repeated codes add to that row's findings before it gets a status. The maps and
 * counters live for one call. Rows must be visited in file order, because the maps remember which
 * row had a code first.
 */
import { labelOf } from '#contract/messages/message.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import type {
  ProductImportMapping,
  ProductImportPreviewResult,
  ProductImportPreviewRow,
} from '#contract/product-import.ts'
import { AnsweredRows } from './answered-rows.ts'
import { parseBarcodeCell } from './cells.ts'
import { checkedRow, type Finding, findingsOf } from './check-row.ts'
import { rowMapper, suggestColumnMapping } from './column-mapping.ts'
import type { ParsedFile } from './parsed-file.ts'

/** Checks every row of a file, without comparing it with the stored products. */
export function previewFile(
  { headers, rows }: ParsedFile,
  mapping: ProductImportMapping = suggestColumnMapping(headers),
): ProductImportPreviewResult {
  const toValues = rowMapper(headers, mapping)
  const skus = new Map<string, number>()
  const barcodes = new Map<string, number>()
  const counts = { valid: 0, warning: 0, error: 0, duplicateSku: 0, duplicateBarcode: 0 }
  const answered = new AnsweredRows<ProductImportPreviewRow>(({ status }) => status === 'error')

  rows.forEach((cells, index) => {
    const values = toValues(cells)
    const rowNumber = index + 2
    const findings: Finding[] = findingsOf(values)
    const sku = values.sku?.trim().toLowerCase()
    // A blank SKU gives an empty list, so rows without one are no repeats of each other.
    const skuRow = earlierRow(skus, sku ? [sku] : [], rowNumber)
    if (skuRow) {
      counts.duplicateSku++
      findings.push({ status: 'error', label: labelOf(importMessages.skuRepeated, String(skuRow)) })
    }
    const barcodeRow = earlierRow(barcodes, parseBarcodeCell(values.barcode), rowNumber)
    if (barcodeRow) {
      counts.duplicateBarcode++
      findings.push({
        status: 'warning',
        label: labelOf(importMessages.barcodeRepeated, String(barcodeRow)),
      })
    }
    const row = checkedRow(values, rowNumber, findings)
    counts[row.status]++
    answered.add(row)
  })

  return {
    totalRows: rows.length,
    validRows: counts.valid,
    warningRows: counts.warning,
    errorRows: counts.error,
    duplicateSkuRows: counts.duplicateSku,
    duplicateBarcodeRows: counts.duplicateBarcode,
    headers: [...headers],
    suggestedMapping: mapping,
    rows: answered.list(),
  }
}

/** Returns the earlier row that has one of the codes, and adds the new codes to `seen`. */
function earlierRow(seen: Map<string, number>, codes: readonly string[], rowNumber: number) {
  // This must come before the loop below, or a row would find its own number.
  const earlier = codes.map(code => seen.get(code)).find(row => row !== undefined)
  // The first holder keeps a code: if rows 2, 3 and 4 share one, row 4 is pointed to row 2.
  for (const code of codes) if (!seen.has(code)) seen.set(code, rowNumber)
  return earlier
}
