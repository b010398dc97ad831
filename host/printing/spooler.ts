import { HostFailure, type SaveFile, type SystemPrinter } from '../desktop-host.ts'
import type { Sheet } from './sheets.ts'

/** The last step, and the only one that differs between systems: a finished PDF goes to a printer. */
export interface Spooler {
  listPrinters(): Promise<SystemPrinter[]>
  /** Resolves when the system has taken the job. It never falls back on another printer. */
  submit(job: SpoolJob): Promise<void>
}

export interface SpoolJob {
  readonly pdfFile: string
  /** The document's own, such as the number of an invoice. */
  readonly title: string
  /** Without one, the user chooses in a dialog. */
  readonly printerName: string | undefined
  readonly copies: number
  /** The size of the pages when they go onto a roll; they are A4 otherwise. */
  readonly roll: Sheet | undefined
  readonly saveFile: SaveFile
}

export const JOB_TITLE = 'KOLVENPOS'
export const WORK_MS = 60_000
/** For a dialog that somebody has walked away from. */
export const DIALOG_MS = 15 * 60_000

/**
 * Ends a step of the system that takes too long, or that would outlive the application, and says why it failed. One that
 * turns out to ask the user something gets the time of a dialog.
 */
export async function withinTime<Result>(
  ending: AbortSignal,
  ms: number,
  work: (signal: AbortSignal) => Promise<Result>,
  asksUser: () => boolean = () => false,
): Promise<Result> {
  const late = new AbortController()
  let limit = ms
  let timer = setTimeout(atLimit, limit)
  function atLimit(): void {
    if (limit < DIALOG_MS && asksUser()) {
      limit = DIALOG_MS
      timer = setTimeout(atLimit, limit)
    } else late.abort()
  }
  try {
    return await work(AbortSignal.any([ending, late.signal]))
  } catch (failure) {
    if (ending.aborted) throw new HostFailure({ code: 'printCancelled' })
    if (late.signal.aborted)
      throw new HostFailure({ code: limit === DIALOG_MS ? 'printCancelled' : 'noPrintAnswer' })
    throw failure
  } finally {
    clearTimeout(timer)
  }
}
