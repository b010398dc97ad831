/*
 * Defines how products are imported from a file and exported to one. An import can be previewed
 * first: the preview takes a file and answers with counts, sample rows and a suggested mapping.
 * The execution then takes a file, mapped rows or both, with the same choices about duplicates and
 * stock. The field list is the common base: the cells of a row and the targets of a mapping are
 * both built from it. An older-style import of plain CSV text has its own, smaller input and
 * result.
 */
import { z } from 'zod'
import { recordIdSchema } from './building-blocks.ts'
import { defineChannels, typed } from './channel.ts'
import { countSchema, searchTextSchema } from './list-fields.ts'
import { fileMessages } from './messages/file-messages.ts'
import { importMessages } from './messages/product-import-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import { PRODUCT_IMPORT_FIELDS, type ProductImportField } from './product-import-fields.ts'
import { productStatusFilterSchema } from './products.ts'

/**
 * The text is trimmed before it is measured, so a text of nothing but spaces or line breaks is
 * refused. Without a choice, existing products are skipped.
 */
const productImportInputSchema = z.object({
  csv: z.string().trim().min(1).max(5_000_000),
  skipExisting: z.boolean().default(true),
})
export type ProductImportInput = z.infer<typeof productImportInputSchema>

/**
 * Cells are text, even for prices and stock: the number 5 is refused, '5' passes. They are
 * deliberately left untrimmed, so ' A ' arrives as it stands, and whoever reads a cell has to trim
 * and convert it.
 */
const cellSchema = z.string().optional()
/**
 * Built from the field list, so a field added there is accepted in rows and in mappings at once.
 * `Object.fromEntries` forgets the exact keys in its type, which is why the cast below is needed.
 */
const cells = Object.fromEntries(PRODUCT_IMPORT_FIELDS.map(field => [field, cellSchema]))

/** One row of an import file, its cells under the names of the fields that they fill. */
const productImportFieldValuesSchema = z.object(
  cells as Record<ProductImportField, typeof cellSchema>, // an entry for each of them
)
export type ProductImportFieldValues = z.infer<typeof productImportFieldValuesSchema>

/** From a header of the file to the field that its column fills. */
const columnMappingSchema = z.record(z.string(), z.enum(PRODUCT_IMPORT_FIELDS))
/**
 * Two headers may point to the same field. A column that fills nothing has to be left out, because
 * neither null nor an empty text is one of the fields.
 */
export type ProductImportMapping = z.infer<typeof columnMappingSchema>

/**
 * Counts characters of Base64, where four stand for three bytes: 50,000,000 characters are a file
 * of about 37,500,000 bytes.
 */
export const MAX_FILE_BASE64_LENGTH = 50_000_000

const productImportFileInputSchema = z.object({
  fileName: z.string().trim().min(1).max(240),
  mimeType: z.string().trim().min(1).max(120),
  dataBase64: z
    .string()
    .min(1, schemaText(fileMessages.importWithoutHeaders))
    .max(MAX_FILE_BASE64_LENGTH, schemaText(fileMessages.fileTooLarge)),
})
export type ProductImportFileInput = z.infer<typeof productImportFileInputSchema>

const duplicateImportModeSchema = z.enum(['skip', 'update', 'fail'])

/** What the user decides beside the columns. The preview takes it too, because it changes what is refused. */
const importChoicesSchema = z.object({
  duplicateSkuMode: duplicateImportModeSchema.default('skip'),
  duplicateBarcodeMode: duplicateImportModeSchema.default('skip'),
  /** Existing products get the file's stock, too. Without it, what was sold since an export stays sold. */
  replaceStock: z.boolean().default(false),
})
export type ProductImportChoices = z.infer<typeof importChoicesSchema>

/**
 * Spreading the shape brings the defaults along, so a preview and an execution that name no
 * choices both get 'skip', 'skip' and false. The mapping may be missing, as in a first preview
 * that is meant to suggest one.
 */
const productImportPreviewInputSchema = productImportFileInputSchema.extend({
  mapping: columnMappingSchema.optional(),
  ...importChoicesSchema.shape,
})
export type ProductImportPreviewInput = z.infer<typeof productImportPreviewInputSchema>

/**
 * The check at the end needs at least one row or a file: `rows: []` has length 0 and counts as
 * nothing, while `rows: [{}]` passes. Rows and a file together pass too, and which of them is used
 * is not settled here. A given batch size lies between 50 and 1000.
 */
export const productImportExecuteInputSchema = z
  .object({
    file: productImportFileInputSchema.optional(),
    mapping: columnMappingSchema.optional(),
    rows: z.array(productImportFieldValuesSchema).max(100_000).optional(),
    ...importChoicesSchema.shape,
    batchSize: z.int().min(50).max(1000).optional(),
  })
  .refine(({ rows, file }) => rows?.length || file, schemaText(importMessages.rowsAndFileMissing))
export type ProductImportExecuteInput = z.infer<typeof productImportExecuteInputSchema>

const sheetFormatSchema = z.enum(['csv', 'xlsx'])

const productImportTemplateInputSchema = z.object({ format: sheetFormatSchema.default('xlsx') })

/**
 * An empty query is valid and asks for all products as xlsx. A category or brand may be null as
 * well as missing.
 */
const productExportQuerySchema = z.object({
  search: searchTextSchema.optional(),
  status: productStatusFilterSchema.default('all'),
  categoryId: recordIdSchema.nullish(),
  brandId: recordIdSchema.nullish(),
  lowStockOnly: z.boolean().optional(),
  format: sheetFormatSchema.default('xlsx'),
})
export type ProductExportQuery = z.infer<typeof productExportQuerySchema>

const rowNumberSchema = z.int().min(1)

/** What is said of a row, in both languages; a failure that is no refusal has none. */
const saidSchema = z.array(z.object({ en: z.string(), ar: z.string() })).optional()

/**
 * This row can't be 'updated', since the plain CSV import only creates, skips or fails.
 */
const productImportRowResultSchema = z.object({
  row: rowNumberSchema,
  sku: z.string(),
  status: z.enum(['created', 'skipped', 'failed']),
  message: z.string(),
  labels: saidSchema,
})
export type ProductImportRowResult = z.infer<typeof productImportRowResultSchema>

const productImportResultSchema = z.object({
  created: countSchema,
  skipped: countSchema,
  failed: countSchema,
  rows: z.array(productImportRowResultSchema),
})
export type ProductImportResult = z.infer<typeof productImportResultSchema>

/**
 * The values are the cells under their field names, still as text, beside the verdict on them.
 */
const previewRowSchema = z.object({
  rowNumber: rowNumberSchema,
  values: productImportFieldValuesSchema,
  status: z.enum(['valid', 'warning', 'error']),
  messages: z.array(z.string()),
  labels: saidSchema,
})
export type ProductImportPreviewRow = z.infer<typeof previewRowSchema>

/**
 * The counts may be larger than the list: a file of 3,000 rows can report 3,000 in `totalRows` but
 * carry at most 500 in `rows`. Totals must therefore be read from the counts, not from the list.
 * The suggested mapping has the same schema as the requested one, so it can be sent back
 * unchanged.
 */
const productImportPreviewResultSchema = z.object({
  totalRows: countSchema,
  validRows: countSchema,
  warningRows: countSchema,
  errorRows: countSchema,
  duplicateSkuRows: countSchema,
  duplicateBarcodeRows: countSchema,
  /** The existing products that would get another stock. */
  changedStockRows: countSchema,
  headers: z.array(z.string()),
  suggestedMapping: columnMappingSchema,
  /** Rows with errors come first. */
  rows: z.array(previewRowSchema).max(500),
})
export type ProductImportPreviewResult = z.infer<typeof productImportPreviewResultSchema>

/**
 * `extend` replaces the status instead of adding to it, so the three earlier values have to be
 * repeated beside 'updated'.
 */
const executedRowSchema = productImportRowResultSchema.extend({
  status: z.enum(['created', 'updated', 'skipped', 'failed']),
})
export type ProductImportExecutedRow = z.infer<typeof executedRowSchema>

const productImportExecuteResultSchema = z.object({
  processed: countSchema,
  total: countSchema,
  created: countSchema,
  updated: countSchema,
  skipped: countSchema,
  failed: countSchema,
  warnings: countSchema,
  /** Failed rows come first. */
  rows: z.array(executedRowSchema).max(500),
})
export type ProductImportExecuteResult = z.infer<typeof productImportExecuteResultSchema>

/** What the page is told while an import runs. */
export interface ProductImportProgress {
  processed: number
  total: number
}

/**
 * Also the result for the import template, so a template has to give a row count too.
 */
const productExportResultSchema = z.object({
  format: sheetFormatSchema,
  fileName: z.string(),
  mimeType: z.string(),
  dataBase64: z.string(),
  rowCount: countSchema,
})
export type ProductExportResult = z.infer<typeof productExportResultSchema>

/**
 * The progress channel is a push: it has no request, and its result is given as a TypeScript type
 * instead of a schema. The template's `absent` value repeats the default format of its schema, so
 * the two should be changed together.
 */
export const productImportChannels = defineChannels({
  productsImport: {
    channel: 'products:import',
    api: 'products.importCsv',
    does: 'writes',
    browsers: 'signed in',
    request: productImportInputSchema,
    result: productImportResultSchema,
  },
  productsImportPreview: {
    channel: 'products:import-preview',
    api: 'products.previewImport',
    does: 'reads',
    browsers: 'signed in',
    request: productImportPreviewInputSchema,
    result: productImportPreviewResultSchema,
  },
  productsImportExecute: {
    channel: 'products:import-execute',
    api: 'products.executeImport',
    does: 'writes',
    browsers: 'signed in',
    request: productImportExecuteInputSchema,
    result: productImportExecuteResultSchema,
  },
  productsImportProgress: {
    channel: 'products:import-progress',
    api: 'products.onImportProgress',
    does: 'reads',
    browsers: 'closed',
    push: true,
    result: typed<ProductImportProgress>(),
  },
  productsImportTemplate: {
    channel: 'products:import-template',
    api: 'products.downloadImportTemplate',
    does: 'reads',
    browsers: 'closed',
    result: productExportResultSchema,
    request: productImportTemplateInputSchema,
    absent: { format: 'xlsx' },
  },
  productsExport: {
    channel: 'products:export',
    api: 'products.exportProducts',
    does: 'reads',
    browsers: 'closed',
    request: productExportQuerySchema,
    result: productExportResultSchema,
  },
})
