import { createReadStream, existsSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { type HostDialogs, HostFailure } from '../desktop-host.ts'
import type { System } from '../system.ts'
import { type DeskInput, type DeskTask, runInDesk } from '../windows/desk.ts'
import type { DeviceSize } from '../windows/print-device.ts'
import type { PrintedPart } from '../windows/print-pictures.ts'
import type { DrawingPage } from './drawing-page.ts'
import { notLaidOut } from './not-laid-out.ts'
import { placeOnPage, placeOnRoll } from './place-sheet.ts'
import { A4 } from './sheets.ts'
import { DIALOG_MS, JOB_TITLE, type Spooler, type SpoolJob, WORK_MS, withinTime } from './spooler.ts'

/** An A4 page is 26 MB in the printer's dots, which a slow driver needs seconds for. */
const PAGE_MS = 10_000

const NOT_IN_NAMES = /[\\/:*?"<>|\p{Cc}]/gu

/**
 * Windows takes no PDF, so the hidden browser draws its pages in the printer's own dots. Whatever a printer's driver does
 * runs in a process of its own.
 */
export function windowsSpooler(
  system: System,
  ending: AbortSignal,
  dialogsUntil: (closing: AbortSignal) => Pick<HostDialogs, 'saveFile'>,
  takeDrawingPage: () => Promise<DrawingPage>,
): Spooler {
  const run = <Task extends DeskTask>(
    task: Task,
    input: DeskInput<Task>,
    ms = WORK_MS,
    asksUser?: () => boolean,
  ) => withinTime(ending, ms, signal => runInDesk(system, task, input, signal), asksUser)

  /** Writes the pictures beside the PDF, one page at a time. */
  async function drawPages({ pdfFile, roll }: SpoolJob, printer: DeviceSize): Promise<PrintedPart[]> {
    using page = await takeDrawingPage()
    const pageCount = await page.load(pdfFile)
    const { width, height, parts } = roll ? placeOnRoll(roll, printer) : placeOnPage(A4, printer)
    // a print head burns black or nothing
    const bitsPerDot = roll ? 1 : 24
    const drawn: PrintedPart[] = []
    for (let index = 0; index < pageCount; index++) {
      const file = join(dirname(pdfFile), `page-${index + 1}`)
      await writeFile(file, page.draw(index, { width, height, bitsPerDot }))
      drawn.push(...parts.map(part => ({ ...part, file, width, bitsPerDot }) as const))
    }
    return drawn
  }

  /**
   * Windows' own PDF printer would open its dialog behind the till's window, and make pictures of the pages. What we have
   * is a PDF already.
   */
  async function savePdf({ pdfFile, title, saveFile }: SpoolJob): Promise<void> {
    const name = title.replace(NOT_IN_NAMES, '-') || JOB_TITLE
    const request = { proposed: `${name}.pdf`, filter: { name: 'PDF', extension: 'pdf' } }
    const file = await withinTime(ending, DIALOG_MS, closing => dialogsUntil(closing).saveFile(request))
    if (file === null) throw new HostFailure({ code: 'printCancelled' })
    await saveFile(file, createReadStream(pdfFile))
  }

  return {
    async listPrinters() {
      try {
        const names = await run('listPrinters', undefined)
        return names.map(name => ({ name, displayName: name }))
      } catch (cause) {
        throw new HostFailure({ code: 'noPrintService' }, cause)
      }
    },

    async submit(job) {
      const { printerName, copies, roll } = job
      const ms = printerName === undefined ? DIALOG_MS : WORK_MS
      const printer = await run('preparePrinter', { printerName, copies, roll }, ms).catch(refuse)
      if (printer === 'cancelled') throw new HostFailure({ code: 'printCancelled' })
      if (printer === 'noPrinters') throw new HostFailure({ code: 'noPrinters' })
      if (printer === 'missing') throw new HostFailure({ code: 'printerMissing', printer: printerName ?? '' })
      if (printer === 'makesPdf') return savePdf(job)
      const parts = await drawPages(job, printer.size).catch(notLaidOut)
      const dialogNote = join(dirname(job.pdfFile), 'dialog')
      const pictures = { printer, title: JOB_TITLE, parts, isReceipt: roll !== undefined, dialogNote }
      const allMs = ms + parts.length * printer.copies * PAGE_MS
      const outcome = await run('printPictures', pictures, allMs, () => existsSync(dialogNote)).catch(refuse)
      if (outcome === 'cancelled') throw new HostFailure({ code: 'printCancelled' })
    },
  }
}

/** With the driver's own words. */
function refuse(cause: Error): never {
  throw cause instanceof HostFailure
    ? cause
    : new HostFailure({ code: 'printRefused', words: cause.message }, cause)
}
