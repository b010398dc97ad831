import type { z } from 'zod'
import { moneySchema } from '#contract/building-blocks.ts'
import { countedQuantitySchema } from '#contract/inventory.ts'
import type { ProductImportFieldValues, ProductImportPreviewRow } from '#contract/product-import.ts'
import type { ProductImportField } from '#contract/product-import-fields.ts'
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
const NAME_LENGTH = 'use at most 200 characters'
const STOCK_RANGE = 'use a whole number from 0 to 1,000,000'

/** The product form's rules for text fields. */
const TEXT_RULES: readonly (readonly [ProductImportField, z.ZodType, message: string])[] = [
  ['sku', form.sku, 'Invalid SKU: use at most 64 letters (A to Z), digits, dots, hyphens and underscores'],
  ['name', nameSchema, `Invalid name: ${NAME_LENGTH}`],
  ['nameEn', nameSchema, `Invalid English name: ${NAME_LENGTH}`],
  ['nameAr', nameSchema, `Invalid Arabic name: ${NAME_LENGTH}`],
  ['category', nameSchema, `Invalid category: ${NAME_LENGTH}`],
  ['brand', nameSchema, `Invalid brand: ${NAME_LENGTH}`],
  ['supplier', nameSchema, `Invalid supplier: ${NAME_LENGTH}`],
]

/** The errors and warnings that need neither other rows nor the database. */
export function findingsOf(values: ProductImportFieldValues): Finding[] {
  const findings: Finding[] = []
  const error = (message: string) => findings.push({ status: 'error', message })

  const cells = Object.entries(values)
  for (const [field, cell = ''] of cells)
    if (cell.trim().length > LONGEST_VALUE) error(`Invalid ${field}: the cell has more than 2,000 characters`)
  if (findings.length > 0) return findings // skip the other rules: they would scan the oversized text

  for (const [field, cell] of cells)
    if (ERROR_VALUE.test(cell ?? '')) error(`Invalid ${field}: the cell shows an error`)
  for (const field of REQUIRED_IMPORT_FIELDS)
    if (isBlank(values[field])) error(`Missing required field: ${field}`)
  const purchasePrice = parseNumberCell(values.purchasePrice)
  const sellingPrice = parseNumberCell(values.sellingPrice)
  if (!accepts(moneySchema, purchasePrice)) error('Invalid purchase price')
  if (!accepts(moneySchema, sellingPrice)) error('Invalid selling price')
  if (sellingPrice < purchasePrice)
    findings.push({ status: 'warning', message: 'Selling price is below purchase price' })
  if (!accepts(countedQuantitySchema, parseNumberCell(values.initialStock)))
    error('Invalid initial stock quantity')
  if (!parseBarcodeCell(values.barcode).every(code => accepts(barcodeSchema, code)))
    error('Invalid barcode format')

  if (!accepts(form.minStock, parseNumberCell(values.minStock)))
    error(`Invalid minimum stock: ${STOCK_RANGE}`)
  if (!accepts(form.maxStock, parseNumberCell(values.maxStock)))
    error(`Invalid maximum stock: ${STOCK_RANGE}`)
  for (const [field, rule, message] of TEXT_RULES)
    if (!isBlank(values[field]) && !accepts(rule, values[field])) error(message)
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
    messages: worst ? findings.map(({ message }) => message) : ['Ready to import'],
  }
}
