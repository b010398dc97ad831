import { HostFailure, type SystemPrinter } from '../desktop-host.ts'
import { isDeclined } from '../dialogs/linux-dialogs.ts'
import { findProgram } from '../find-program.ts'
import type { Command, Outcome, System } from '../system.ts'
import type { Sheet } from './sheets.ts'
import { DIALOG_MS, JOB_TITLE, type Spooler, WORK_MS, withinTime } from './spooler.ts'

/** The answers are read, so they must be in English, with Arabic names left as they are. */
const environment = { LC_ALL: 'C.UTF-8', LANGUAGE: 'C' }

/** Prints with the programs of CUPS. */
export function cupsSpooler(system: System, ending: AbortSignal): Spooler {
  const run = (command: Command, ms = WORK_MS): Promise<Outcome> =>
    withinTime(ending, ms, async signal => {
      const outcome = await system.execute(command, signal)
      if (outcome.status !== 0) signal.throwIfAborted()
      return outcome
    })

  /** Undefined when CUPS isn't installed or doesn't run. */
  async function queues(): Promise<SystemPrinter[] | undefined> {
    const { status, stdout, stderr } = await run({ program: 'lpstat', args: ['-l', '-p'], environment })
    return status === 0 || stderr.includes('No destinations') ? printersIn(stdout) : undefined
  }

  /** Linux has no print dialog that another program can open, so this one only lists the printers. */
  async function choosePrinter(): Promise<string> {
    const printers = await queues()
    if (!printers) throw new HostFailure({ code: 'noPrintService' })
    if (printers.length === 0) throw new HostFailure({ code: 'noPrinters' })
    const program = findProgram(system, ['zenity'])
    if (!program) throw new HostFailure({ code: 'noDialogProgram' })
    const rows = printers.map(({ name, displayName }) => `${name}\n${displayName}\n`)
    const outcome = await run({ program, args: PRINTER_LIST, input: rows.join(''), environment }, DIALOG_MS)
    const chosen = outcome.stdout.trim()
    if (outcome.status === 0 && chosen) return chosen
    // OK with no row selected answers nothing
    if (outcome.status === 0 || isDeclined(outcome)) throw new HostFailure({ code: 'printCancelled' })
    throw new HostFailure({ code: 'dialogFailed' }, outcome.stderr)
  }

  /** Asked only after a failure: starting a program holds this process for some 30 ms. */
  async function reasonOf(outcome: Outcome, queue: string): Promise<Error> {
    const printers = await queues()
    if (!printers) return new HostFailure({ code: 'printerUnreachable', printer: queue })
    const exists = printers.some(({ name }) => name === queue)
    return exists ? refusedBy(outcome) : new HostFailure({ code: 'printerMissing', printer: queue })
  }

  return {
    listPrinters: async () => (await queues()) ?? [],
    async submit({ pdfFile, printerName, copies, roll }) {
      const queue = printerName ?? (await choosePrinter())
      // no queue has such a name, but lp would take "Till/2" for "Till"
      if (queue === '' || queue.includes('/'))
        throw new HostFailure({ code: 'printerMissing', printer: queue })
      const options = ['collate=true', ...paperOptions(roll)].flatMap(option => ['-o', option])
      const args = ['-d', queue, '-n', String(copies), '-t', JOB_TITLE, ...options, '--', pdfFile]
      const outcome = await run({ program: 'lp', args, environment })
      if (outcome.status !== 0) throw await reasonOf(outcome, queue)
    },
  }
}

/** With the first line of what the program said. */
function refusedBy({ status, stderr }: Outcome): Error {
  const words = stderr.trim().split(/\r?\n/)[0]?.slice(0, 300) || `exit code ${status}`
  return new HostFailure({ code: 'printRefused', words }, stderr)
}

const PRINTER_LIST = [
  '--list',
  '--title=طباعة / Print',
  '--text=اختر الطابعة / Choose a printer',
  '--column=Name',
  '--column=Printer',
  '--hide-column=1',
  '--hide-header',
  '--width=420',
  '--height=320',
]

/** A print head is narrower than its roll, so the page is fitted to it and nothing is cut off. */
const paperOptions = (roll: Sheet | undefined): string[] =>
  roll ? [`media=Custom.${roll.widthMm}x${roll.heightMm}mm`, 'fit-to-page', 'nopdfAutoRotate'] : ['media=A4']

function printersIn(report: string): SystemPrinter[] {
  return report
    .split(/^printer /m)
    .slice(1)
    .map(entry => {
      const [name = ''] = entry.split(' ', 1)
      return { name, displayName: /^\tDescription: (.*)$/m.exec(entry)?.[1]?.trim() || name }
    })
}
