/*
 * Offers preview, import, template and export of products to its callers, and leaves the work on
 * rows and files to other modules. A preview and an import of a file both open an ImportProcess,
 * read the rows from it in portions and close it at the end. Both ways of importing, from a file
 * or from rows in the request, meet in one private method, which refuses an empty import and
 * records the finished one.
 */
import { readFile } from 'node:fs/promises'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import type {
  ProductExportQuery,
  ProductExportResult,
  ProductImportExecuteInput,
  ProductImportExecuteResult,
  ProductImportInput,
  ProductImportPreviewInput,
  ProductImportPreviewResult,
  ProductImportProgress,
  ProductImportResult,
} from '#contract/product-import.ts'
import { PRODUCT_IMPORT_FIELDS } from '#contract/product-import-fields.ts'
import { recordChange, storedUserId } from '#main/access/index.ts'
import { type Db, isoNow } from '#main/runtime/index.ts'
import { uniformVatBps } from '#main/settings/index.ts'
import { limitsFor } from '#main/spreadsheets/index.ts'
import { exportedCells } from './exported-cells.ts'
import { exportedProducts } from './exported-products.ts'
import { PRODUCT_IMPORT_TEMPLATE_HEADERS, PRODUCT_IMPORT_TEMPLATE_SAMPLE } from './import-fields.ts'
import { ImportProcess } from './import-process.ts'
import { ImportReferences } from './import-references.ts'
import { importCsv } from './plain-csv-import.ts'
import { previewRows } from './preview-rows.ts'
import { type ImportRun, runImport } from './run-import.ts'
import { ShopCheck } from './shop-check.ts'
import type { CorrectOpenCounts } from './write-imported.ts'
import { MIME_TYPES, writeProductFile } from './write-product-file.ts'

type Format = ProductExportResult['format']
type OnProgress = (progress: ProductImportProgress) => void

/** Brings products in from spreadsheets, and writes them into one. */
export class ProductImportService {
  readonly #db: Db
  readonly #correctOpenCounts: CorrectOpenCounts

  constructor(db: Db, correctOpenCounts: CorrectOpenCounts) {
    this.#db = db
    this.#correctOpenCounts = correctOpenCounts
  }

  /** Plain CSV, split at every comma. No screen uses it. */
  importCsv(input: ProductImportInput, actor: AuthenticatedUser): Promise<ProductImportResult> {
    return importCsv(this.#db, input, actor)
  }

  async preview(input: ProductImportPreviewInput): Promise<ProductImportPreviewResult> {
    // Closed whenever the method is left, also when opening the file or checking a row throws.
    await using sheet = new ImportProcess(limitsFor(input.dataBase64.length))
    const { headers, mapping, total } = await sheet.open(input, input.mapping)
    const shop = new ShopCheck(this.#db, {
      choices: input,
      references: new ImportReferences(this.#db),
      taxRateBps: uniformVatBps(this.#db),
    })
    // The await inside the spread matters: the slices still come from the sheet, so the preview
    // has to finish before the sheet is closed.
    return { headers, suggestedMapping: mapping, ...(await previewRows(sheet.slices(total), shop)) }
  }

  async execute(
    { file, mapping, rows = [], batchSize, ...choices }: ProductImportExecuteInput,
    actor: AuthenticatedUser,
    onProgress: OnProgress,
  ): Promise<ProductImportExecuteResult> {
    const references = new ImportReferences(this.#db)
    // The rules carry no VAT rate, since runImport adds it for each slice. An undefined batchSize
    // falls back to the default there.
    const run = {
      rules: {
        choices,
        references,
        correctOpenCounts: this.#correctOpenCounts,
        actorUserId: storedUserId(actor),
      },
      batchSize,
      onProgress,
    }
    // Rows from the request count only when there is no file. Neither rows nor file gives a total
    // of 0, which #run refuses.
    if (!file)
      return this.#run(actor, { ...run, total: rows.length, rows: (from, to) => rows.slice(from, to) })
    await using sheet = new ImportProcess(limitsFor(file.dataBase64.length))
    const { total } = await sheet.open(file, mapping)
    // Without this await the sheet would be closed as soon as the promise is returned, while the
    // import still asks it for rows.
    return await this.#run(actor, { ...run, total, rows: (from, to) => sheet.ask('rows', from, to) })
  }

  /** Imports a local file; no channel exposes this. */
  async executeFromCsvPath(
    path: string,
    input: Omit<ProductImportExecuteInput, 'file' | 'rows'>,
    actor: AuthenticatedUser,
    onProgress: OnProgress,
  ): Promise<ProductImportExecuteResult> {
    const file = { fileName: path, mimeType: MIME_TYPES.csv, dataBase64: await readFile(path, 'base64') }
    return this.execute({ ...input, file }, actor, onProgress)
  }

  buildTemplate(format: Format): Promise<ProductExportResult> {
    // One page that holds one row, as the writer takes its rows in pages.
    const sample = [PRODUCT_IMPORT_TEMPLATE_SAMPLE]
    return writeProductFile('product-import-template', format, PRODUCT_IMPORT_TEMPLATE_HEADERS, [sample])
  }

  export(query: ProductExportQuery): Promise<ProductExportResult> {
    // The headers are the import's own field names, so an exported file can be imported again.
    const pages = exportedProducts(this.#db, query).map(page => page.map(exportedCells))
    const name = `products-export-${isoNow().slice(0, 10)}`
    return writeProductFile(name, query.format, PRODUCT_IMPORT_FIELDS, pages)
  }

  async #run(actor: AuthenticatedUser, run: ImportRun): Promise<ProductImportExecuteResult> {
    // Thrown before anything is imported, so a refused import leaves no audit entry either.
    if (run.total === 0) throw refusal(fileMessages.importWithoutRows)
    const result = await runImport(this.#db, run)
    const { created, updated, skipped, failed, total } = result
    // The slices have been committed by now, so the entry gets a transaction of its own. It holds
    // the counts without the answered rows.
    this.#db.transaction(tx =>
      recordChange(tx, {
        actor,
        action: 'product.import',
        entity: 'Product',
        newValue: { created, updated, skipped, failed, total },
      }),
    )
    return result
  }
}
