import { inFront, powerShell, withPlainErrors } from '../powershell.ts'
import type { System } from '../system.ts'
import { printFailure } from './failures.ts'
import { A4, MM_PER_INCH } from './sheets.ts'
import { DIALOG_MS, JOB_TITLE, type RunProgram, refusedBy, type Spooler } from './spooler.ts'
import { CHOOSE_PRINTER, LIST_PRINTERS, NAMED_PRINTER, PRINT_PDF } from './windows-scripts.ts'

/** Prints through PowerShell, with nothing but what comes with Windows 10 and later. */
export function windowsSpooler(system: System, run: RunProgram): Spooler {
  return {
    async listPrinters() {
      const { status, stdout, stderr } = await run(powerShell(system, LIST_PRINTERS, {}))
      if (status !== 0) throw printFailure('noService', { cause: stderr })
      return (stdout.match(/\S+/g) ?? []).map(line => {
        const name = Buffer.from(line, 'base64').toString()
        return { name, displayName: name }
      })
    },

    async submit({ pdfFile, printerName, copies, roll }) {
      const { widthMm, heightMm } = roll ?? A4
      const environment = {
        KOLVEN_FILE: pdfFile,
        KOLVEN_TITLE: JOB_TITLE,
        KOLVEN_PRINTER: printerName ?? '',
        KOLVEN_COPIES: String(copies),
        KOLVEN_PAPER: roll ? 'roll' : 'a4',
        KOLVEN_WIDTH: hundredthsOfInch(widthMm),
        KOLVEN_HEIGHT: hundredthsOfInch(heightMm),
      }
      const asks = printerName === undefined
      const script = withPlainErrors((asks ? inFront(CHOOSE_PRINTER) : NAMED_PRINTER) + PRINT_PDF)
      const outcome = await run(powerShell(system, script, { environment }), asks ? DIALOG_MS : undefined)
      const answer = outcome.status === 0 ? outcome.stdout.trim().split(/\s+/).at(-1) : undefined
      if (answer === 'cancelled') throw printFailure('cancelled')
      if (answer === 'missing') throw printFailure('printerMissing', { detail: printerName })
      // a script that ends without saying "printed" has not printed, whatever its exit code
      if (answer !== 'printed') throw refusedBy(outcome)
    },
  }
}

const hundredthsOfInch = (mm: number): string => String(Math.round((mm / MM_PER_INCH) * 100))
