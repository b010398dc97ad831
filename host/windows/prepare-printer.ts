import { type DeviceSize, openPrintDevice } from './print-device.ts'
import { showPrintDialog } from './print-dialog.ts'
import { changeSettings, ownSettings } from './print-settings.ts'
import { listPrinters } from './printers.ts'

interface Roll {
  readonly widthMm: number
  readonly heightMm: number
}

export interface PrinterRequest {
  /** Without one, the user chooses in Windows' print dialog. */
  readonly printerName: string | undefined
  readonly copies: number
  /** The size of the pages when they go onto a roll; they are A4 otherwise. */
  readonly roll: Roll | undefined
}

export interface ReadyPrinter {
  readonly printerName: string
  readonly copies: number
  /** What Windows needs to open the printer in the same way again. */
  readonly settings: Uint8Array
  readonly size: DeviceSize
}

/** Finds the printer of a job, and asks its driver how many dots the paper has. */
export function preparePrinter(
  request: PrinterRequest,
): ReadyPrinter | 'noPrinters' | 'missing' | 'cancelled' {
  const { printerName, copies, roll } = request
  const printers = listPrinters()
  if (printerName === undefined && printers.length === 0) return 'noPrinters'
  const chosen = printerName === undefined ? showPrintDialog(copies) : { printerName, copies }
  if (!chosen) return 'cancelled'
  // Windows would also open "Till, Job 3", and for no name the print server itself
  const name = printers.find(listed => listed.toLowerCase() === chosen.printerName.toLowerCase())
  if (name === undefined) return 'missing'
  const own = 'settings' in chosen ? chosen.settings : ownSettings(name)
  const settings = roll ? rollSettings(name, own, roll) : changeSettings(name, own, { ...UPRIGHT, ...A4 })
  return { printerName: name, copies: chosen.copies, settings, size: sizeOf(name, settings) }
}

/** Copies are drawn one after the other in the one job, because many receipt printers ignore their number. */
const UPRIGHT = { orientation: 1, copies: 1 }
const A4 = { paper: 9, width: undefined, height: undefined }

/** Drivers take a size of our own in one of two ways. Some know neither, and keep the paper that is set for them. */
function rollSettings(name: string, own: Buffer, { widthMm, heightMm }: Roll): Buffer {
  const kept = changeSettings(name, own, UPRIGHT)
  // a roll's driver names the width of its print head, such as 72 mm for 80 mm paper
  const width = Math.min(widthMm, paperWidthMm(name, kept))
  const lengths = { width: Math.round(width * 10), height: Math.ceil((heightMm * width * 10) / widthMm) }
  for (const paper of [undefined, 256]) {
    const settings = changeSettings(name, own, { ...UPRIGHT, ...lengths, paper })
    if (Math.abs(paperWidthMm(name, settings) - width) < 1) return settings
  }
  return kept
}

function paperWidthMm(name: string, settings: Buffer): number {
  const { paperWidth, dotsPerInchAcross } = sizeOf(name, settings)
  return (paperWidth / dotsPerInchAcross) * 25.4
}

function sizeOf(name: string, settings: Buffer): DeviceSize {
  using device = openPrintDevice(name, settings)
  const { width, height, dotsPerInchAcross, dotsPerInchDown } = device.size
  // nothing could be placed on such paper
  if (Math.min(width, height, dotsPerInchAcross, dotsPerInchDown) < 1)
    throw new Error(`The driver of "${name}" names no paper size.`)
  return device.size
}
