import { readFileSync } from 'node:fs'
import { inflateSync } from 'node:zlib'
import type { ReadyPrinter } from './prepare-printer.ts'
import { openPrintDevice, type Place } from './print-device.ts'

/** One page of the printer: some rows of a drawn page. */
export interface PrintedPart {
  /** Holds all rows of the drawn page, deflated. */
  readonly file: string
  readonly width: number
  readonly bitsPerDot: 1 | 24
  readonly firstRow: number
  readonly rowCount: number
  readonly place: Place
}

export interface PictureJob {
  readonly printer: ReadyPrinter
  readonly title: string
  readonly parts: readonly PrintedPart[]
}

export function printPictures({ printer, title, parts }: PictureJob): 'printed' | 'cancelled' {
  using device = openPrintDevice(printer.printerName, Buffer.from(printer.settings))
  if (!device.startDocument(title)) return 'cancelled'
  for (let copy = 0; copy < printer.copies; copy++)
    for (const { file, width, bitsPerDot, firstRow, rowCount, place } of parts) {
      const rowBytes = Math.ceil((width * bitsPerDot) / 32) * 4
      const rows = inflateSync(readFileSync(file))
        .subarray(firstRow * rowBytes)
        .subarray(0, rowCount * rowBytes)
      device.printPage({ width, height: rowCount, bitsPerDot, rows }, place)
    }
  device.endDocument()
  return 'printed'
}
