import type {
  ProductImportFieldValues,
  ProductImportFileInput,
  ProductImportMapping,
} from '#contract/product-import.ts'
import { type SheetLimits, SheetProcess } from '#main/spreadsheets/index.ts'
import type { ImportTasks, OpenedFile } from './sheet-tasks.ts'

/** Takes about a millisecond to hand over. */
const PIECE_LENGTH = 250_000
const SLICE_ROWS = 100

/** The spreadsheet process that knows the product file. */
export class ImportProcess extends SheetProcess<ImportTasks> {
  constructor(limits?: SheetLimits) {
    super(new URL('./sheet-tasks.ts', import.meta.url), limits)
  }

  /** Reads a file. It is handed over in pieces: copying a large one at once would keep the till waiting. */
  async open(
    { fileName, mimeType, dataBase64 }: ProductImportFileInput,
    mapping?: ProductImportMapping,
  ): Promise<OpenedFile> {
    for (let from = 0; from < dataBase64.length; from += PIECE_LENGTH)
      await this.ask('addContent', dataBase64.slice(from, from + PIECE_LENGTH))
    return this.ask('open', { fileName, mimeType }, mapping)
  }

  /** The rows of the opened file, a few at a time, so that other requests run in between. */
  async *slices(total: number): AsyncGenerator<readonly ProductImportFieldValues[]> {
    for (let from = 0; from < total; from += SLICE_ROWS) yield await this.ask('rows', from, from + SLICE_ROWS)
  }
}
