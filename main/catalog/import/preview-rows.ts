/*
 * Checks rows that arrive in slices against each other and against the shop, and sums up what it
 * found. The inner function numbers a row, looks for codes that earlier rows had and asks the shop
 * last; the loop then counts the status and keeps the row for the answer. Maps and counters
 * outlive a slice, so a repeat is found across slice borders too.
 */
import { labelOf } from '#contract/messages/message.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import type {
  ProductImportFieldValues,
  ProductImportPreviewResult,
  ProductImportPreviewRow,
} from '#contract/product-import.ts'
import { AnsweredRows } from './answered-rows.ts'
import { parseBarcodeCell } from './cells.ts'
import { checkedRow, findingsOf, isError } from './check-row.ts'
import type { ShopCheck } from './shop-check.ts'

type Preview = Omit<ProductImportPreviewResult, 'headers' | 'suggestedMapping'>

/** Checks every row of a file, and writes nothing. */
export async function previewRows(
  slices: AsyncIterable<readonly ProductImportFieldValues[]>,
  shop: ShopCheck,
): Promise<Preview> {
  const skus = new Map<string, number>()
  const barcodes = new Map<string, number>()
  const counts = { valid: 0, warning: 0, error: 0, duplicateSku: 0, duplicateBarcode: 0 }
  const answered = new AnsweredRows<ProductImportPreviewRow>(({ status }) => status === 'error')
  let totalRows = 0

  function check(values: ProductImportFieldValues): ProductImportPreviewRow {
    // The counter rises first, so the first row of values gets number 2 and totalRows ends as the
    // plain number of rows.
    const rowNumber = ++totalRows + 1 // the headers stand in row 1
    const findings = findingsOf(values)
    const sku = values.sku?.trim().toLowerCase()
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
    // The shop is asked only about a row that has no error so far. A warning, such as a repeated
    // barcode, doesn't stop the question.
    return checkedRow(
      values,
      rowNumber,
      findings.some(isError) ? findings : [...findings, ...shop.findingsOf(values)],
    )
  }

  for await (const slice of slices)
    for (const values of slice) {
      const row = check(values)
      counts[row.status]++
      answered.add(row)
    }
  return {
    totalRows,
    validRows: counts.valid,
    warningRows: counts.warning,
    errorRows: counts.error,
    duplicateSkuRows: counts.duplicateSku,
    duplicateBarcodeRows: counts.duplicateBarcode,
    changedStockRows: shop.changedStocks,
    rows: answered.list(),
  }
}

/** Returns the earlier row that has one of the codes, and adds the new codes to `seen`. */
function earlierRow(seen: Map<string, number>, codes: readonly string[], rowNumber: number) {
  // With the codes 333 and 111, of which row 2 had 111, this gives 2. The order of the codes
  // decides, not the lowest row.
  const earlier = codes.map(code => seen.get(code)).find(row => row !== undefined)
  for (const code of codes) if (!seen.has(code)) seen.set(code, rowNumber)
  return earlier
}
