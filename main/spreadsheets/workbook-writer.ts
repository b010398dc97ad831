import type { Row, SheetLayout } from './serialize-workbook.ts'
import { SheetProcess } from './sheet-process.ts'
import type { WorkbookTasks } from './workbook-tasks.ts'

export const WORKBOOK_MIME_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

/**
 * Writes one .xlsx workbook in a process of its own: `await using workbook = new WorkbookWriter()`. Await each call
 * before the next, and hand rows over a few hundred at a time, so that other requests run in between.
 */
export class WorkbookWriter {
  readonly #process = new SheetProcess<WorkbookTasks>(new URL('./workbook-tasks.ts', import.meta.url))

  async addSheet(layout: SheetLayout) {
    const index = await this.#process.ask('addSheet', layout)
    return { addRows: (rows: readonly Row[]) => this.#process.ask('addRows', index, rows) }
  }

  toBytes(): Promise<Uint8Array> {
    return this.#process.ask('writeBytes')
  }

  toBase64(): Promise<string> {
    return this.#process.ask('writeBase64')
  }

  [Symbol.asyncDispose](): Promise<void> {
    return this.#process[Symbol.asyncDispose]()
  }
}
