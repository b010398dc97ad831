import type { Sheet } from '../printing/sheets.ts'
import { openPrintDevice } from './print-device.ts'
import { showPrintDialog } from './print-dialog.ts'
import { changeSettings, ownSettings, type PrinterFields } from './print-settings.ts'
import { makesPdf } from './printer-port.ts'
import { listPrinters } from './printers.ts'
import { type Paper, paperForRoll } from './roll-paper.ts'

export interface PrinterRequest {
  /** Without one, the user chooses in Windows' print dialog. */
  readonly printerName: string | undefined
  readonly copies: number
  /** The size of the pages when they go onto a roll; they are A4 otherwise. */
  readonly roll: Sheet | undefined
}

export interface ReadyPrinter extends Paper {
  readonly printerName: string
  readonly copies: number
}

/** Finds the printer of a job, and asks its driver how many dots the paper has. */
export function preparePrinter(
  request: PrinterRequest,
): ReadyPrinter | 'noPrinters' | 'missing' | 'cancelled' | 'makesPdf' {
  const { printerName, copies, roll } = request
  const printers = listPrinters()
  if (printerName === undefined && printers.length === 0) return 'noPrinters'
  const chosen = printerName === undefined ? showPrintDialog(copies) : { printerName, copies }
  if (!chosen) return 'cancelled'
  // Windows would also open "Till, Job 3", and for no name the print server itself
  const name = printers.find(listed => listed.toLowerCase() === chosen.printerName.toLowerCase())
  if (name === undefined) return 'missing'
  if (makesPdf(name)) return 'makesPdf'
  const own = 'settings' in chosen ? chosen.settings : ownSettings(name)
  using device = openPrintDevice(name, own)
  const setPaper = (fields: PrinterFields): Paper => {
    const settings = changeSettings(name, own, { ...UPRIGHT, ...fields })
    return { settings, size: device.sizeWith(settings) }
  }
  const paper = roll ? paperForRoll(roll, setPaper) : setPaper(A4)
  const { width, height, dotsPerInchAcross, dotsPerInchDown } = paper.size
  // nothing could be placed on such paper
  if (Math.min(width, height, dotsPerInchAcross, dotsPerInchDown) < 1)
    throw new Error(`The driver of "${name}" names no paper size.`)
  return { printerName: name, copies: chosen.copies, ...paper }
}

/** Copies are drawn one after the other in the one job, because many receipt printers ignore their number. */
const UPRIGHT = { orientation: 1, copies: 1 }
const A4 = { paper: 9, width: undefined, height: undefined }
