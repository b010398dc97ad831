import type { DeviceSize, Place } from '../windows/print-device.ts'
import { MM_PER_INCH, type Sheet } from './sheets.ts'

/** Finer dots than these would only take time and memory. */
const FINEST_DPI = 300
/** The end of a page is margin, which needs no paper of its own. */
const MARGIN_MM = 2

interface DrawnPage {
  /** The size of the whole page's picture. */
  readonly width: number
  readonly height: number
  /** Where its rows go. More than one part where the driver keeps a shorter page of its own. */
  readonly parts: readonly PagePart[]
}

export interface PagePart {
  readonly firstRow: number
  readonly rowCount: number
  readonly place: Place
}

/** Places a sheet on the printer's paper, dot for dot wherever its dots aren't too fine. */
export function placeSheet(sheet: Sheet, isRoll: boolean, printer: DeviceSize): DrawnPage {
  const fullWidth = (sheet.widthMm / MM_PER_INCH) * printer.dotsPerInchAcross
  const fullHeight = (sheet.heightMm / MM_PER_INCH) * printer.dotsPerInchDown
  const scale = isRoll
    ? rollScale(printer.width / fullWidth, printer.height / fullHeight)
    : Math.min(1, printer.paperWidth / fullWidth, printer.paperHeight / fullHeight)
  const [placeWidth, placeHeight] = [fullWidth * scale, fullHeight * scale].map(Math.round) as [
    number,
    number,
  ]
  const width = Math.round(placeWidth / Math.max(1, printer.dotsPerInchAcross / FINEST_DPI))
  const height = Math.round((width * sheet.heightMm) / sheet.widthMm)
  const place = { width: placeWidth, height: placeHeight }
  // a sheet's own margins cover those that the printer can't print on
  if (!isRoll) {
    const corner = { left: -printer.leftMargin, top: -printer.topMargin }
    return { width, height, parts: [{ firstRow: 0, rowCount: height, place: { ...corner, ...place } }] }
  }

  const left = Math.round((printer.width - placeWidth) / 2)
  const rowAt = (top: number) => Math.round((top * height) / placeHeight)
  const end = placeHeight - (MARGIN_MM / MM_PER_INCH) * printer.dotsPerInchDown
  const parts: PagePart[] = []
  for (let top = 0; top < end; top += printer.height) {
    const partHeight = Math.min(printer.height, placeHeight - top)
    const firstRow = rowAt(top)
    const rowCount = rowAt(top + partHeight) - firstRow
    parts.push({ firstRow, rowCount, place: { left, top: 0, width: placeWidth, height: partHeight } })
  }
  return { width, height, parts }
}

/** A print head is narrower than its roll, and nothing may be cut off. */
function rollScale(across: number, down: number): number {
  const scale = Math.min(1, across)
  // a driver may keep a few millimetres of the page for itself, and the rest would need a second one
  return down < scale && down > scale * 0.95 ? down : scale
}
