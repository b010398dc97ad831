import { importMessages } from '#contract/messages/product-import-messages.ts'
import type { ProductImportExecutedRow, ProductImportFieldValues } from '#contract/product-import.ts'
import type { Tx } from '#main/runtime/index.ts'
import { withReferences } from './imported-fields.ts'
import { prepareRow, type RowRules } from './prepare-row.ts'
import { saidOfRow } from './said-of-row.ts'
import { type CorrectOpenCounts, createImported, updateImported } from './write-imported.ts'

export interface ImportRules extends RowRules {
  readonly correctOpenCounts: CorrectOpenCounts
  /** Null for the system user. */
  readonly actorUserId: string | null
}

export type RowOutcome = Omit<ProductImportExecutedRow, 'row' | 'sku'>

/** Writes a checked row in a savepoint. A category or brand created for it stays even if the row fails. */
export function importRow(tx: Tx, values: ProductImportFieldValues, rules: ImportRules): RowOutcome {
  const row = prepareRow(tx, values, rules)
  if ('skipped' in row) return { status: 'skipped', ...saidOfRow(row.skipped) }
  const { stored, barcodes, quantity } = row
  const fields = withReferences(tx, row.fields, values, rules.references)
  const imported = { fields, barcodes, quantity, actorUserId: rules.actorUserId }
  if (!stored) {
    tx.part(() => createImported(tx, imported))
    return { status: 'created', ...saidOfRow(importMessages.created) }
  }
  tx.part(() => updateImported(tx, stored, imported, rules.correctOpenCounts))
  return { status: 'updated', ...saidOfRow(importMessages.updated) }
}
