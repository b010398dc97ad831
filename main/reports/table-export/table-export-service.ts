/*
 * Takes an export request from its raw payload to a saved file. The payload is read first, and for
 * a PDF its parts are checked, so a refusal comes before any dialog. The letterhead is then built
 * once, and rendering is passed on as a function that runs only when it is known where the file
 * goes. That is either the test folder or the path that the runner's save dialog gives.
 */
import { join } from 'node:path'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { TableExportInput, TableExportResult } from '#contract/table-export.ts'
import { type PrintRunner, refusingHostFailures, writeWholeFile } from '#main/documents/index.ts'
import { now, type Reader } from '#main/runtime/index.ts'
import { companyHeader, type Letterhead } from './letterhead.ts'
import { needsLandscape, pageParts, requirePrintable } from './page-parts.ts'
import { readTable } from './read-table.ts'
import { safeName } from './safe-name.ts'
import { pageFooter, tablePage } from './table-page.ts'
import { tableWorkbook } from './table-workbook.ts'

export interface ExportFolders {
  /** Where the save dialog opens. */
  readonly findDocumentsFolder?: () => Promise<string>
  /** With this folder, files are written there without a dialog. */
  readonly exportTestFolder?: string
}

const FILTER_NAMES = { pdf: 'PDF', xlsx: 'Excel' } as const

/** Saves any table of the screens as a workbook or a PDF, under the shop's header. */
export class TableExportService {
  readonly #db: Reader
  readonly #runner: PrintRunner
  readonly #folders: ExportFolders

  constructor(db: Reader, runner: PrintRunner, folders: ExportFolders) {
    this.#db = db
    this.#runner = runner
    this.#folders = folders
  }

  async export(payload: unknown, actor: AuthenticatedUser): Promise<TableExportResult> {
    const table = await readTable(payload)
    // Only the refusal matters here, as the parts are worked out again for rendering. A workbook
    // skips this check.
    if (table.format === 'pdf') requirePrintable(pageParts(table))
    // One reading of the clock serves both the document and the day in the proposed name.
    const letterhead = { company: companyHeader(this.#db), exporter: actor.displayName, exportedAt: now() }
    const filePath = await this.#save(table, letterhead)
    return filePath ? { saved: true, filePath } : { saved: false, filePath: null }
  }

  async #save(table: TableExportInput, letterhead: Letterhead): Promise<string | null> {
    const { findDocumentsFolder, exportTestFolder } = this.#folders
    const { format } = table
    const name = safeName(table.fileName)
    // Put off, so that a cancelled dialog costs no rendering. A PDF comes in pieces, a workbook as
    // one array of bytes.
    const render = () => (format === 'pdf' ? this.#pdf(table, letterhead) : tableWorkbook(table, letterhead))
    if (exportTestFolder) {
      const path = join(exportTestFolder, `${name}.${format}`)
      await refusingHostFailures(async () => writeWholeFile(path, await render()))
      return path
    }
    // ISO text is in UTC, so 23:30Z on 1 March gives 2027-03-01 whatever the machine's time zone.
    const day = letterhead.exportedAt.toISOString().slice(0, 10)
    const proposed = join((await findDocumentsFolder?.()) ?? '', `${name}-${day}.${format}`)
    return this.#runner.saveFile(
      { proposed, filter: { name: FILTER_NAMES[format], extension: format } },
      render,
    )
  }

  #pdf(table: TableExportInput, letterhead: Letterhead): AsyncIterable<Uint8Array> {
    // The page's own style takes its orientation from these same parts, so it agrees with the one
    // passed to the printer.
    const parts = pageParts(table)
    return this.#runner.renderPieces(tablePage(table, parts, letterhead), {
      pageSize: 'css',
      landscape: needsLandscape(parts),
      footer: pageFooter(table.title),
    })
  }
}
