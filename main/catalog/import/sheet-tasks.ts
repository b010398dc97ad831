import type {
  ProductImportFieldValues,
  ProductImportFileInput,
  ProductImportMapping,
} from '#contract/product-import.ts'
import { serveTasks } from '#main/spreadsheets/index.ts'
import { rowMapper, suggestColumnMapping } from './column-mapping.ts'
import { serializeCsv } from './csv.ts'
import { parseSpreadsheet } from './parse-spreadsheet.ts'

// Runs in the spreadsheet process. File and rows are transferred in pieces, so that none holds the service for long.

let pieces: string[] = []
let imported: readonly ProductImportFieldValues[] = []
const exported: (readonly string[])[] = []

/** What an import file holds. */
export interface OpenedFile {
  readonly headers: string[]
  readonly mapping: ProductImportMapping
  readonly total: number
}

/** What the process can be asked for. */
const tasks = {
  /** Takes the next piece of the file's base64 text. */
  addContent: (piece: string) => void pieces.push(piece),
  open(about: Omit<ProductImportFileInput, 'dataBase64'>, given?: ProductImportMapping): OpenedFile {
    const file = parseSpreadsheet({ ...about, dataBase64: pieces.join('') })
    pieces = []
    const { headers, rows } = file
    const mapping = given ?? suggestColumnMapping(headers)
    imported = rows.map(rowMapper(file, mapping))
    return { headers: [...headers], mapping, total: imported.length }
  },
  rows: (from: number, to: number) => imported.slice(from, to),

  addLines: (lines: readonly (readonly string[])[]) => exported.push(...lines),
  writeCsv: () => Buffer.from(serializeCsv(exported)).toString('base64'),
}
export type ImportTasks = typeof tasks

serveTasks(tasks)
