import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { refusal } from '#contract/domain-error.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import type { PrinterSummary, PrintSettingsSummary, ReceiptFormat } from '#contract/printing.ts'
import type { HostDialogs, HostPrinting, PdfLayout, SaveFileRequest } from '#host/desktop-host.ts'
import { recordError } from '#main/runtime/index.ts'
import { refusingHostFailures } from './host-refusal.ts'
import { type FileContent, fileRefusal, writeWholeFile } from './write-whole-file.ts'

/** What the machine offers. A hosted shop has no printers and no dialogs. */
export interface PaperOptions {
  readonly printing?: HostPrinting
  readonly dialogs?: Pick<HostDialogs, 'saveFile'>
}

const PDF = { name: 'PDF', extension: 'pdf' }

/** Puts any HTML page on paper or into a file. It checks no permission and writes no audit record. */
export class PrintRunner {
  readonly #host: PaperOptions
  readonly #jobs = new Set<Promise<unknown>>()
  #isClosed = false

  constructor(host: PaperOptions) {
    this.#host = host
  }

  async listSystemPrinters(): Promise<PrinterSummary[]> {
    const { printing } = this.#host
    const printers = printing ? await refusingHostFailures(() => printing.listPrinters()) : []
    return printers.map(({ name, displayName }) => ({
      name,
      displayName: displayName || name,
      isDefault: false,
      status: 0,
    }))
  }

  /** Prints silently on the format's printer and returns its name. Null: none is set, so the user chose one. */
  async printHtmlDocument(
    html: string,
    format: ReceiptFormat,
    settings: Omit<PrintSettingsSummary, 'defaultFormat' | 'autoPrintOnComplete'>,
  ): Promise<string | null> {
    const printing = onDesktop(this.#host.printing)
    const printerName = (format === 'a4' ? settings.a4PrinterName : settings.thermalPrinterName) || undefined
    const paper = format === 'a4' ? format : { rollWidthMm: settings.thermalPaperWidthMm }
    const job = { printerName, copies: settings.copies, paper }
    await this.#run(() => printing.print({ html }, job, writeWholeFile))
    return printerName ?? null
  }

  /** Asks where to save, and only then makes the content. Returns the path, or null when the user cancelled. */
  async saveFile(
    request: SaveFileRequest,
    makeContent: () => FileContent | Promise<FileContent>,
  ): Promise<string | null> {
    const dialogs = onDesktop(this.#host.dialogs)
    return this.#run(async () => {
      const path = await dialogs.saveFile(request)
      if (!path) return null
      await writeWholeFile(path, await makeContent())
      return path
    })
  }

  async exportHtmlToPdf(
    html: string,
    proposed: string,
    layout: PdfLayout = { pageSize: 'a4' },
  ): Promise<string | null> {
    const printing = onDesktop(this.#host.printing)
    return this.saveFile({ proposed, filter: PDF }, () => printing.renderPdf({ html }, layout))
  }

  /** For a page that is too long to hold in memory. It keeps its own page sizes. */
  async exportPiecesToPdf(pieces: AsyncIterable<string>, proposed: string): Promise<string | null> {
    const pdf = this.renderPieces(pieces, { pageSize: 'css' })
    return this.saveFile({ proposed, filter: PDF }, () => pdf)
  }

  /** The PDF of a long page, made when it is read. The page waits in a file. */
  renderPieces(pieces: AsyncIterable<string>, layout: PdfLayout): AsyncIterable<Uint8Array> {
    return renderThroughFile(onDesktop(this.#host.printing), this.#untilClosed(pieces), layout)
  }

  /** At the quit, which has cancelled the host's jobs and dialogs: waits until they have removed their files. */
  async close(): Promise<void> {
    this.#isClosed = true
    await Promise.allSettled(this.#jobs)
    // their callers still write an audit record
    await setImmediate()
  }

  #run<Result>(work: () => Promise<Result>): Promise<Result> {
    const job = refusingHostFailures(work)
    this.#jobs.add(job)
    return job.finally(() => this.#jobs.delete(job))
  }

  async *#untilClosed(pieces: AsyncIterable<string>): AsyncGenerator<string> {
    for await (const piece of pieces) {
      if (this.#isClosed) throw refusal(printingMessages.printCancelled)
      yield piece
    }
  }
}

async function* renderThroughFile(
  printing: HostPrinting,
  pieces: AsyncIterable<string>,
  layout: PdfLayout,
): AsyncGenerator<Uint8Array> {
  const folder = await printing
    .makeJobFolder()
    .catch(failure => Promise.reject(fileRefusal(failure.path ?? '', failure)))
  try {
    const file = join(folder, 'page.html')
    await writeWholeFile(file, pieces, 0o600)
    yield* printing.renderPdf({ file }, layout)
  } finally {
    await rm(folder, { recursive: true, maxRetries: 3 }).catch(failure =>
      recordError('documents.file', failure),
    )
  }
}

function onDesktop<Facility>(facility: Facility | undefined): Facility {
  if (!facility) throw refusal(printingMessages.desktopOnly)
  return facility
}
