import type {
  ProductImportFieldValues,
  ProductImportFileInput,
  ProductImportMapping,
  ProductImportPreviewInput,
} from '#contract/product-import.ts'
import { serveTasks } from '#main/spreadsheets/index.ts'
import { rowMapper, suggestColumnMapping } from './column-mapping.ts'
import { serializeCsv } from './csv.ts'
import { parseSpreadsheet } from './parse-spreadsheet.ts'
import { previewFile } from './preview-file.ts'

// Runs in the spreadsheet process. Rows are transferred in chunks, so that no message blocks the service for long.

let imported: readonly ProductImportFieldValues[] = []
const exported: (readonly string[])[] = []

/** What the process can be asked for. */
const tasks = {
  preview: ({ mapping, ...file }: ProductImportPreviewInput) => previewFile(parseSpreadsheet(file), mapping),

  /** Reads a file and returns its row count. */
  open(file: ProductImportFileInput, mapping?: ProductImportMapping): number {
    const { headers, rows } = parseSpreadsheet(file)
    imported = rows.map(rowMapper(headers, mapping ?? suggestColumnMapping(headers)))
    return imported.length
  },
  rows: (from: number, to: number) => imported.slice(from, to),

  addLines: (lines: readonly (readonly string[])[]) => exported.push(...lines),
  writeCsv: () => Buffer.from(serializeCsv(exported)).toString('base64'),
}
export type ImportTasks = typeof tasks

serveTasks(tasks)
