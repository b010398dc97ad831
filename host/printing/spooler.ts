import { HostFailure, type SystemPrinter } from '../desktop-host.ts'
import type { Sheet } from './sheets.ts'

/** The last step, and the only one that differs between systems: a finished PDF goes to a printer. */
export interface Spooler {
  listPrinters(): Promise<SystemPrinter[]>
  /** Resolves when the system has taken the job. It never falls back on another printer. */
  submit(job: SpoolJob): Promise<void>
}

export interface SpoolJob {
  readonly pdfFile: string
  /** Without one, the user chooses in a dialog. */
  readonly printerName: string | undefined
  readonly copies: number
  /** The size of the pages when they go onto a roll; they are A4 otherwise. */
  readonly roll: Sheet | undefined
}

export const JOB_TITLE = 'KOLVENPOS'
export const WORK_MS = 60_000
/** For a dialog that somebody has walked away from. */
export const DIALOG_MS = 15 * 60_000

/** Ends a step of the system that takes too long, or that would outlive the application, and says why it failed. */
export async function withinTime<Result>(
  ending: AbortSignal,
  ms: number,
  work: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const late = AbortSignal.timeout(ms)
  try {
    return await work(AbortSignal.any([ending, late]))
  } catch (failure) {
    if (ending.aborted) throw new HostFailure({ code: 'printCancelled' })
    if (late.aborted) throw new HostFailure({ code: ms === DIALOG_MS ? 'printCancelled' : 'noPrintAnswer' })
    throw failure
  }
}
