import { readFileSync, writeFileSync } from 'node:fs'
import { inflateSync } from 'node:zlib'
import type { SheetPart } from '../printing/place-sheet.ts'
import { withDialogsInFront } from './driver-dialogs.ts'
import type { ReadyPrinter } from './prepare-printer.ts'
import { openPrintDevice } from './print-device.ts'
import { printsOnBothSides } from './print-settings.ts'

/** One page of the printer: some rows of a drawn page. */
export interface PrintedPart extends SheetPart {
  /** Holds all rows of the drawn page, deflated. */
  readonly file: string
  readonly width: number
  readonly bitsPerDot: 1 | 24
}

export interface PictureJob {
  readonly printer: ReadyPrinter
  readonly title: string
  readonly parts: readonly PrintedPart[]
  /** Receipts are printed while the cashier scans on: "low on paper" must not swallow the next code. */
  readonly isReceipt: boolean
  /** A file that appears when the driver asks the user something: the job then takes as long as they do. */
  readonly dialogNote: string
}

export const printPictures = (job: PictureJob): 'printed' | 'cancelled' =>
  withDialogsInFront(() => printNow(job), {
    takesKeyboard: !job.isReceipt,
    onDialog: () => writeFileSync(job.dialogNote, ''),
  })

function printNow({ printer, title, parts }: PictureJob): 'printed' | 'cancelled' {
  const settings = Buffer.from(printer.settings)
  using device = openPrintDevice(printer.printerName, settings)
  if (!device.startDocument(title)) return 'cancelled'
  for (const part of inCopies(parts, printer.copies, printsOnBothSides(settings))) {
    if (part === EMPTY_PAGE) device.skipPage()
    else device.printPage({ ...part, height: part.rowCount, rows: rowsOf(part) }, part.place)
  }
  device.endDocument()
  return 'printed'
}

const EMPTY_PAGE = 'empty page'

/** One copy after the other. On both sides of the paper, none begins on the back of the one before. */
export function inCopies<Part>(
  parts: readonly Part[],
  copies: number,
  isOnBothSides: boolean,
): (Part | typeof EMPTY_PAGE)[] {
  const between = isOnBothSides && parts.length % 2 === 1 ? ([EMPTY_PAGE] as const) : []
  return Array.from({ length: copies }, (_, copy) => (copy === 0 ? parts : [...between, ...parts])).flat()
}

function rowsOf({ file, width, bitsPerDot, firstRow, rowCount }: PrintedPart): Uint8Array {
  const rowBytes = Math.ceil((width * bitsPerDot) / 32) * 4
  return inflateSync(readFileSync(file)).subarray(firstRow * rowBytes, (firstRow + rowCount) * rowBytes)
}
