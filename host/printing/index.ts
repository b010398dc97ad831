/*
 * Turns a document into a PDF in a hidden browser page, then streams it to the caller or stores it
 * in a job folder for the system's spooler. Both ways take a page, load the source and settle the
 * sheet before `pdfPieces` runs, because a size set later would miss the PDF. A job with a named
 * printer goes through `inTurn`, one without goes straight to `printNow`. They share one browser,
 * which closes when `ending` aborts.
 */
import { rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import {
  HostFailure,
  type HostFolders,
  type HostPrinting,
  type PaperSource,
  type PdfLayout,
  type PrintJob,
  type SaveFile,
} from '../desktop-host.ts'
import { createDialogs } from '../dialogs/index.ts'
import { hasDisplay } from '../has-display.ts'
import type { System } from '../system.ts'
import { cupsSpooler } from './cups-spooler.ts'
import { openDrawingPage } from './drawing-page.ts'
import { openHiddenPage } from './hidden-page.ts'
import { documentTitle } from './in-page/lay-out-document.ts'
import { makeJobFolder } from './job-folder.ts'
import { notLaidOut } from './not-laid-out.ts'
import { createPaperBrowser } from './paper-browser.ts'
import { pdfPieces } from './pdf-pieces.ts'
import { A4, measureRoll, type Sheet, useSheet } from './sheets.ts'
import { keepSparePage } from './spare-page.ts'
import type { SpoolJob } from './spooler.ts'
import { takeTurns } from './take-turns.ts'
import { footerStyle, readTypeface } from './typeface.ts'
import { windowsSpooler } from './windows-spooler.ts'

const A4_LANDSCAPE: Sheet = { widthMm: A4.heightMm, heightMm: A4.widthMm }

interface Printing extends HostPrinting {
  /** Ends the hidden browser, as `ending` does, and waits until it is gone. */
  close(): Promise<void>
}

/**
 * Every document becomes a PDF in a hidden browser, and a print job hands that PDF to the system. The browser's
 * own printing isn't used: it says neither where a job went nor whether it went.
 */
export function createPrinting(
  system: System,
  folders: Pick<HostFolders, 'userData' | 'documents'>,
  ending: AbortSignal,
): Printing {
  const browser = createPaperBrowser(system, () => folders.userData)
  // The typeface is read before the page opens, because `openHiddenPage` loads it into the page
  // ahead of any document.
  const takePage = keepSparePage(async () => openHiddenPage(browser, await readTypeface()))
  const spooler =
    system.platform === 'win32'
      ? windowsSpooler(
          system,
          ending,
          closing => createDialogs(system, folders, closing),
          keepSparePage(
            () => openDrawingPage(browser),
            page => page.clear(),
          ),
        )
      : cupsSpooler(system, ending)
  // Closing also bars a restart: a later `openTab` fails with `printCancelled` instead of
  // launching the browser again.
  ending.addEventListener('abort', () => void browser.close())

  async function* renderPdf(source: PaperSource, { pageSize, landscape, footer }: PdfLayout) {
    try {
      // `using` closes the page even when the caller stops reading the PDF halfway.
      using hidden = await takePage()
      await hidden.load(source)
      if (pageSize === 'a4') await useSheet(hidden, landscape ? A4_LANDSCAPE : A4)
      // Without a footer, `&&` passes `undefined` on, and `pdfPieces` then leaves header and
      // footer off.
      yield* pdfPieces(hidden, { landscape, footer: footer && (await footerStyle()) + footer })
    } catch (error) {
      notLaidOut(error)
    }
  }

  async function writeJob(
    source: PaperSource,
    { paper }: PrintJob,
    file: string,
  ): Promise<Pick<SpoolJob, 'title' | 'roll'>> {
    try {
      using hidden = await takePage()
      await hidden.load(source)
      // Measured only after loading, since the content must be there. A4 leaves `roll` undefined,
      // and the spooler gets it that way.
      const roll = paper === 'a4' ? undefined : await measureRoll(hidden, paper.rollWidthMm)
      await useSheet(hidden, roll ?? A4)
      await writeFile(file, pdfPieces(hidden))
      return { title: await hidden.run(documentTitle), roll }
    } catch (error) {
      notLaidOut(error)
    }
  }

  const inTurn = takeTurns()

  async function print(source: PaperSource, job: PrintJob, saveFile: SaveFile): Promise<void> {
    const { printerName } = job
    if (printerName !== undefined) return inTurn(printerName, () => printNow(source, job, saveFile))
    // Fails before any layout work, since a job without a printer name needs a dialog.
    if (!hasDisplay(system)) throw new HostFailure({ code: 'noDisplay' })
    return printNow(source, job, saveFile) // others don't wait for its dialog
  }

  async function printNow(source: PaperSource, job: PrintJob, saveFile: SaveFile): Promise<void> {
    const { printerName, copies } = job
    // Stands before the `try`, because a folder that could not be made needs no removal.
    const folder = await makeJobFolder(folders.userData).catch(notLaidOut)
    try {
      const pdfFile = join(folder, 'job.pdf')
      const page = await writeJob(source, job, pdfFile)
      // The `await` keeps the PDF on disk until the spooler has settled; `finally` then removes
      // it.
      await spooler.submit({ ...page, pdfFile, printerName, copies, saveFile })
    } finally {
      // a file that a virus scanner still holds must not turn a printed job into a failure
      await rm(folder, { recursive: true, force: true, maxRetries: 3 }).catch(console.error)
    }
  }

  return {
    listPrinters: spooler.listPrinters,
    print,
    renderPdf,
    makeJobFolder: () => makeJobFolder(folders.userData),
    close: browser.close,
  }
}
