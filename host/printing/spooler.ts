import type { SystemPrinter } from '../desktop-host.ts'
import type { Command, Outcome, System } from '../system.ts'
import { printFailure } from './failures.ts'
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
const PROGRAM_MS = 60_000
/** For a dialog that somebody has walked away from. */
export const DIALOG_MS = 15 * 60_000

export type RunProgram = (command: Command, ms?: number) => Promise<Outcome>

/** Runs the spooler's programs with a deadline, and ends them when the application quits. */
export const programRunner =
  (system: System, ending: AbortSignal): RunProgram =>
  async (command, ms = PROGRAM_MS) => {
    const late = AbortSignal.timeout(ms)
    const outcome = await system.execute(command, AbortSignal.any([ending, late]))
    if (outcome.status === 0) return outcome
    if (ending.aborted) throw printFailure('cancelled')
    if (late.aborted) throw printFailure(ms === DIALOG_MS ? 'cancelled' : 'noAnswer')
    return outcome
  }

/** The failure of a program, with the first line of what it said. */
export function refusedBy({ status, stderr }: Outcome): Error {
  const detail = stderr.trim().split(/\r?\n/)[0]?.slice(0, 300) || `exit code ${status}`
  return printFailure('refused', { detail, cause: stderr })
}
