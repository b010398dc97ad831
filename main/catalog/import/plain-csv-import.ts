import { setImmediate } from 'node:timers/promises'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import type {
  ProductImportInput,
  ProductImportResult,
  ProductImportRowResult,
} from '#contract/product-import.ts'
import { recordChange } from '#main/access/index.ts'
import type { Db } from '#main/runtime/index.ts'
import { MAX_COLUMNS, MAX_ROWS } from './file-limits.ts'
import { importPlainRow } from './plain-csv-row.ts'
import { saidOfFailure, saidOfRow } from './said-of-row.ts'

const REQUIRED_COLUMNS = ['sku', 'name', 'unit', 'purchaseprice', 'sellingprice']

/** Creates products from plain CSV: lines are split at every comma, without quoting. */
export async function importCsv(
  db: Db,
  { csv, skipExisting }: ProductImportInput,
  actor: AuthenticatedUser,
): Promise<ProductImportResult> {
  const lines = csv.split('\n').filter(line => line.trim())
  const [header = '', ...products] = lines
  if (products.length === 0) throw refusal(importMessages.csvWithoutRows)
  if (products.length > MAX_ROWS) throw refusal(fileMessages.tooManyRows)
  const columns = cellsOf(header.toLowerCase())
  if (columns.length > MAX_COLUMNS) throw refusal(fileMessages.tooManyColumns)
  const missing = REQUIRED_COLUMNS.find(column => !columns.includes(column))
  if (missing) throw refusal(importMessages.csvColumnMissing, { detail: missing })

  const counts = { created: 0, skipped: 0, failed: 0 }
  const rows: ProductImportRowResult[] = []
  for (const line of products) {
    const cells = cellsOf(line)
    const cellOf = (column: string) => cells[columns.indexOf(column)] ?? ''
    const outcome = attempt(() => importPlainRow(db, cellOf, skipExisting))
    const row = rows.length + 2 // the header is the first one
    rows.push({ row, sku: cellOf('sku') || `row-${row}`, ...outcome })
    counts[outcome.status]++
    await setImmediate() // let other requests run between rows
  }
  db.transaction(tx =>
    recordChange(tx, {
      actor,
      action: 'product.import',
      entity: 'Product',
      newValue: { ...counts, totalRows: rows.length },
    }),
  )
  return { ...counts, rows }
}

const cellsOf = (line: string): string[] => line.split(',').map(cell => cell.trim())

/** A failed row is reported in the result, and the import continues. */
function attempt(importRow: () => 'created' | 'skipped'): Omit<ProductImportRowResult, 'row' | 'sku'> {
  try {
    const status = importRow()
    return { status, ...saidOfRow(status === 'created' ? importMessages.created : importMessages.skuExists) }
  } catch (failure) {
    return { status: 'failed', ...saidOfFailure(failure) }
  }
}
