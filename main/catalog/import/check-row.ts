import type { z } from 'zod'
import { moneySchema } from '#contract/building-blocks.ts'
import { countedQuantitySchema } from '#contract/inventory.ts'
import { withDetail } from '#contract/messages/message.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import type { ProductImportFieldValues, ProductImportPreviewRow } from '#contract/product-import.ts'
import { barcodeSchema, createProductInputSchema, nameSchema } from '#contract/products.ts'
import { isBlank, parseBarcodeCell, parseNumberCell } from './cells.ts'
import { LONGEST_VALUE } from './file-limits.ts'
import { REQUIRED_IMPORT_FIELDS } from './import-fields.ts'

export interface Finding {
  readonly status: 'warning' | 'error'
  readonly message: string
}

const { shape: form } = createProductInputSchema
/** The error values of a spreadsheet formula. */
const ERROR_VALUE = /^#(?:N\/A|DIV\/0!|REF!|VALUE!|NAME\?|NUM!|NULL!|ERROR)$/

/** The product form's rules for text fields. */
const TEXT_RULES = [
  ['sku', form.sku],
  ['name', nameSchema],
  ['nameEn', nameSchema],
  ['nameAr', nameSchema],
  ['category', nameSchema],
  ['brand', nameSchema],
  ['supplier', nameSchema],
] as const

/** The errors and warnings that need neither other rows nor the database. */
export function findingsOf(values: ProductImportFieldValues): Finding[] {
  const findings: Finding[] = []
  const error = ({ en }: { readonly en: string }, detail = '') =>
    findings.push({ status: 'error', message: withDetail(en, detail) })

  const cells = Object.entries(values)
  for (const [field, cell = ''] of cells)
    if (cell.trim().length > LONGEST_VALUE) error(importMessages.longCell, field)
  if (findings.length > 0) return findings // skip the other rules: they would scan the oversized text

  for (const [field, cell] of cells) if (ERROR_VALUE.test(cell ?? '')) error(importMessages.errorCell, field)
  for (const field of REQUIRED_IMPORT_FIELDS)
    if (isBlank(values[field])) error(importMessages.missingField, field)
  const purchasePrice = parseNumberCell(values.purchasePrice)
  const sellingPrice = parseNumberCell(values.sellingPrice)
  if (!accepts(moneySchema, purchasePrice)) error(importMessages.purchasePrice)
  if (!accepts(moneySchema, sellingPrice)) error(importMessages.sellingPrice)
  if (sellingPrice < purchasePrice)
    findings.push({ status: 'warning', message: importMessages.belowPurchasePrice.en })
  if (!accepts(countedQuantitySchema, parseNumberCell(values.initialStock)))
    error(importMessages.initialStock)
  if (!parseBarcodeCell(values.barcode).every(code => accepts(barcodeSchema, code)))
    error(importMessages.barcode)

  if (!accepts(form.minStock, parseNumberCell(values.minStock))) error(importMessages.minStock)
  if (!accepts(form.maxStock, parseNumberCell(values.maxStock))) error(importMessages.maxStock)
  for (const [field, rule] of TEXT_RULES)
    if (!isBlank(values[field]) && !accepts(rule, values[field])) error(importMessages[field])
  return findings
}

const accepts = (schema: z.ZodType, value: unknown): boolean => schema.safeParse(value).success

export const validateMappedRow = (
  values: ProductImportFieldValues,
  rowNumber: number,
): ProductImportPreviewRow => checkedRow(values, rowNumber, findingsOf(values))

export function checkedRow(
  values: ProductImportFieldValues,
  rowNumber: number,
  findings: readonly Finding[],
): ProductImportPreviewRow {
  const worst = findings.find(({ status }) => status === 'error') ?? findings[0]
  return {
    rowNumber,
    values,
    status: worst?.status ?? 'valid',
    messages: worst ? findings.map(({ message }) => message) : [importMessages.ready.en],
  }
}
