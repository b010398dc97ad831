import { Worker } from 'node:worker_threads'
import { AuthDomainError } from '#contract/domain-error.ts'
import type {
  ProductExportQuery,
  ProductImportFieldValues,
  ProductImportFileInput,
  ProductImportMapping,
  ProductImportPreviewInput,
} from '#contract/product-import.ts'
import { rowMapper, suggestColumnMapping } from './column-mapping.ts'
import { serializeCsv } from './csv.ts'
import { parseSpreadsheet } from './parse-spreadsheet.ts'
import { previewFile } from './preview-file.ts'
import { serializeWorkbook } from './workbook.ts'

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
  /** Makes a file of the lines, the first of which are the headers. */
  write(format: ProductExportQuery['format']) {
    const bytes = format === 'csv' ? Buffer.from(serializeCsv(exported)) : serializeWorkbook(exported)
    return { dataBase64: bytes.toString('base64'), rowCount: exported.length - 1 }
  },
}
export type SheetTasks = typeof tasks
export type SheetAnswer<Answer = unknown> = { answer: Answer } | { refused: string } | { failure: unknown }

function answerTo([name, ...input]: [keyof SheetTasks, ...never[]]): SheetAnswer {
  try {
    const task: (...input: never[]) => unknown = tasks[name]
    return { answer: task(...input) }
  } catch (failure) {
    return failure instanceof AuthDomainError ? { refused: failure.message } : { failure }
  }
}

const workerData = { memoryMb: Number(process.argv[2]), servicePid: process.ppid }
new Worker(new URL('./sheet-guard.ts', import.meta.url), { workerData, execArgv: [] }).unref()
process.on('message', (task: Parameters<typeof answerTo>[0]) => process.send?.(answerTo(task)))
process.send?.('started')
