/*
 * Judges one row of an import by its own cells. `findingsOf` turns the texts into errors and
 * warnings, borrowing the limits from the product form's schemas, and `checkedRow` condenses the
 * findings it is given into one status and the messages for the user. The order of the findings is
 * kept throughout, so the order of the rules is the order of the messages.
 */
import type { z } from 'zod'
import type { Label } from '#common/label.ts'
import { moneySchema } from '#contract/building-blocks.ts'
import { labelOf } from '#contract/messages/message.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import type { ProductImportFieldValues, ProductImportPreviewRow } from '#contract/product-import.ts'
import { barcodeSchema, createProductInputSchema, nameSchema } from '#contract/products.ts'
import { isBlank, parseBarcodeCell, parseNumberCell } from './cells.ts'
import { MAX_VALUE_LENGTH } from './file-limits.ts'
import { REQUIRED_IMPORT_FIELDS } from './import-fields.ts'

type CheckedRow = Required<ProductImportPreviewRow>

export interface Finding {
  readonly status: CheckedRow['status']
  readonly label: Label
}

const { shape: form } = createProductInputSchema
/** The error values of a spreadsheet formula. */
const ERROR_VALUE = /^#(?:N\/A|DIV\/0!|REF!|VALUE!|NAME\?|NUM!|NULL!|ERROR)$/
/** What a narrow column shows of a long number, such as 6.28E+12. A CSV file keeps only that. */
const SHORTENED_NUMBER = /^\d(?:[.,]\d+)?E\+\d+$/i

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

/** The errors and warnings that need neither other rows nor the database; `prepareRow` has the others. */
export function findingsOf(values: ProductImportFieldValues): Finding[] {
  const findings: Finding[] = []
  const error = (label: Label) => findings.push({ status: 'error', label })

  const cells = Object.entries(values)
  for (const [field, cell = ''] of cells)
    if (cell.trim().length > MAX_VALUE_LENGTH) error(labelOf(importMessages.longCell, field))
  if (findings.length > 0) return findings // skip the other rules: they would scan the oversized text

  for (const [field, cell] of cells)
    if (ERROR_VALUE.test(cell ?? '')) error(labelOf(importMessages.errorCell, field))
  // A barcode like this also fails the barcode rule further down; this message adds the cause,
  // which the general one can't tell.
  for (const code of [values.sku, values.barcode])
    if (code && SHORTENED_NUMBER.test(code)) error(labelOf(importMessages.shortenedNumber, code))
  for (const field of REQUIRED_IMPORT_FIELDS)
    if (isBlank(values[field])) error(labelOf(importMessages.missingField, field))
  // A blank price becomes 0 and passes as money, so the rule for missing fields has to report it.
  // A text such as 1,50 becomes NaN: it fails the schema and can't cause the warning below, since
  // comparisons with NaN are false.
  const purchasePrice = parseNumberCell(values.purchasePrice)
  const sellingPrice = parseNumberCell(values.sellingPrice)
  if (!accepts(moneySchema, purchasePrice)) error(importMessages.purchasePrice)
  if (!accepts(moneySchema, sellingPrice)) error(importMessages.sellingPrice)
  // in halalas: an export has 8.6957 beside a purchase price of 8.70
  if (Math.round(sellingPrice * 100) < Math.round(purchasePrice * 100))
    findings.push({ status: 'warning', label: importMessages.belowPurchasePrice })
  // Gives one error for the cell, however many of its codes are bad. A blank cell has no codes and
  // passes.
  if (!parseBarcodeCell(values.barcode).every(code => accepts(barcodeSchema, code)))
    error(importMessages.barcode)

  // A blank limit counts as 0 and passes, while a word becomes NaN and fails.
  if (!accepts(form.minStock, parseNumberCell(values.minStock))) error(importMessages.minStock)
  if (!accepts(form.maxStock, parseNumberCell(values.maxStock))) error(importMessages.maxStock)
  // Blank texts are skipped, since the required ones have been reported above.
  for (const [field, rule] of TEXT_RULES)
    if (!isBlank(values[field]) && !accepts(rule, values[field])) error(importMessages[field])
  return findings
}

/**
 * `safeParse` returns a failure instead of throwing, so one bad cell doesn't hide the findings
 * after it.
 */
const accepts = (schema: z.ZodType, value: unknown): boolean => schema.safeParse(value).success

export const isError = ({ status }: Finding): boolean => status === 'error'

export function checkedRow(
  values: ProductImportFieldValues,
  rowNumber: number,
  findings: readonly Finding[],
): CheckedRow {
  // The first error decides, even if a warning stands before it; with neither, the row is valid.
  const worst = findings.find(isError) ?? findings.find(({ status }) => status === 'warning')
  const labels = findings.length > 0 ? findings.map(({ label }) => label) : [importMessages.ready]
  return { rowNumber, values, status: worst?.status ?? 'valid', messages: labels.map(({ en }) => en), labels }
}
