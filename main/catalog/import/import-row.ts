import { refusal } from '#contract/domain-error.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import type {
  DuplicateImportMode,
  ProductImportExecutedRow,
  ProductImportFieldValues,
} from '#contract/product-import.ts'
import type { Tx } from '#main/runtime/index.ts'
import { takenBarcodes } from '../products/write-product.ts'
import { parseBarcodeCell, parseNumberCell } from './cells.ts'
import type { ImportReferences } from './import-references.ts'
import { importedBarcodes } from './imported-barcodes.ts'
import { importedFields } from './imported-fields.ts'
import { saidOfRow } from './said-of-row.ts'
import { findStoredProduct } from './stored-product.ts'
import { type CorrectOpenCounts, createImported, updateImported } from './write-imported.ts'

export interface ImportRules {
  readonly references: ImportReferences
  readonly correctOpenCounts: CorrectOpenCounts
  readonly taxRateBps: number
  readonly duplicateSkuMode: DuplicateImportMode
  readonly duplicateBarcodeMode: DuplicateImportMode
  /** Null for the system user. */
  readonly actorUserId: string | null
}

export type RowOutcome = Omit<ProductImportExecutedRow, 'row' | 'sku'>

/** Writes a checked row in a savepoint. A category or brand created for it stays even if the row fails. */
export function importRow(tx: Tx, values: ProductImportFieldValues, rules: ImportRules): RowOutcome {
  const { sku = '' } = values
  const { duplicateSkuMode, duplicateBarcodeMode, actorUserId } = rules
  const stored = findStoredProduct(tx, sku.trim())
  if (stored && duplicateSkuMode === 'skip')
    return { status: 'skipped', ...saidOfRow(importMessages.skuSkipped) }
  if (stored && duplicateSkuMode === 'fail') throw refusal(importMessages.skuExists)

  const given = parseBarcodeCell(values.barcode)
  const [taken] = takenBarcodes(tx, given, stored?.id)
  if (taken && duplicateBarcodeMode === 'update' && !stored)
    return { status: 'skipped', ...saidOfRow(importMessages.barcodeSkipped) }
  if (taken && duplicateBarcodeMode !== 'skip') throw refusal(importMessages.barcodeTaken, { detail: taken })

  const current = stored?.barcodes ?? []
  const imported = {
    fields: importedFields(tx, values, stored?.fields, rules),
    barcodes: values.barcode === undefined || taken ? current : importedBarcodes(given, current),
    quantity: parseNumberCell(values.initialStock),
    actorUserId,
  }
  if (!stored) {
    tx.part(() => createImported(tx, imported))
    return { status: 'created', ...saidOfRow(importMessages.created) }
  }
  tx.part(() => updateImported(tx, stored, imported, rules.correctOpenCounts))
  return { status: 'updated', ...saidOfRow(importMessages.updated) }
}
