import { setImmediate } from 'node:timers/promises'
import { AuthDomainError } from '#contract/domain-error.ts'
import type {
  ProductImportExecutedRow,
  ProductImportExecuteResult,
  ProductImportFieldValues,
  ProductImportProgress,
} from '#contract/product-import.ts'
import { analyseGrownSmallTables, type Db, recordError, type Tx } from '#main/runtime/index.ts'
import { uniformVatBps } from '#main/settings/index.ts'
import { AnsweredRows } from './answered-rows.ts'
import { checkedRow, findingsOf } from './check-row.ts'
import { type ImportRules, importRow, type RowOutcome } from './import-row.ts'
import { saidOfFailure, saidOfRow } from './said-of-row.ts'

type Row = ProductImportFieldValues
type RunningResult = Omit<ProductImportExecuteResult, 'rows'> & {
  rows: AnsweredRows<ProductImportExecutedRow>
}

export interface ImportRun {
  /** The rate is read anew for each slice: the shop may change it while the import runs. */
  readonly rules: Omit<ImportRules, 'taxRateBps'>
  readonly total: number
  readonly rows: (from: number, to: number) => readonly Row[] | Promise<readonly Row[]>
  readonly batchSize?: number
  readonly onProgress: (progress: ProductImportProgress) => void
}

/** Its commit can take twice as long again. */
const SLICE_MS = 10
const PROGRESS_STEP = 50

/** Imports the rows in short slices, one transaction each, so that other requests run in between. */
export async function runImport(
  db: Db,
  { rules, total, rows, batchSize = 250, onProgress }: ImportRun,
): Promise<ProductImportExecuteResult> {
  const counts = { created: 0, updated: 0, skipped: 0, failed: 0, warnings: 0 }
  const answered: RunningResult['rows'] = new AnsweredRows(({ status }) => status === 'failed')
  const result: RunningResult = { processed: 0, total, ...counts, rows: answered }
  for (let from = 0; from < total; from += batchSize) {
    const batch = await rows(from, from + batchSize)
    while (result.processed < from + batch.length) {
      // yield before the slice, not after it: a batch arrives before due timers have run
      await setImmediate()
      const before = result.processed
      db.transaction(tx => {
        importSlice(tx, batch.slice(before - from), { ...rules, taxRateBps: uniformVatBps(tx) }, result)
      })
      for (let reached = before + 1; reached <= result.processed; reached++)
        if (reached % PROGRESS_STEP === 0) onProgress({ processed: reached, total })
    }
    // after every batch: while its statistics say that a table has one row, SQLite scans it for each imported row
    analyseGrownSmallTables(db)
    onProgress({ processed: result.processed, total })
  }
  onProgress({ processed: total, total })
  return { ...result, rows: answered.list() }
}

function importSlice(tx: Tx, rows: readonly Row[], rules: ImportRules, result: RunningResult): void {
  const end = performance.now() + SLICE_MS
  for (const values of rows) {
    const row = result.processed + 2 // the headers stand in row 1
    const { status, labels } = checkedRow(values, row, findingsOf(values))
    const outcome: RowOutcome =
      status === 'error' ? { status: 'failed', ...saidOfRow(...labels) } : attempt(tx, values, rules)
    result.processed++
    result[outcome.status]++
    if (status === 'warning') result.warnings++
    result.rows.add({ row, sku: values.sku?.trim() || `row-${row}`, ...outcome })
    if (performance.now() > end) return
  }
}

/** A failed row is reported in the result, and the import continues. */
function attempt(tx: Tx, values: Row, rules: ImportRules): RowOutcome {
  try {
    return importRow(tx, values, rules)
  } catch (failure) {
    if (!(failure instanceof AuthDomainError)) recordError('products:import-execute', failure)
    return { status: 'failed', ...saidOfFailure(failure) }
  }
}
