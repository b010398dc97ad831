import type { DeviceSize, Place } from '../windows/print-device.ts'
import { MM_PER_INCH, type Sheet } from './sheets.ts'

/** Finer dots than these would only take time and memory. */
const FINEST_DPI = 300
/** The end of a receipt is margin, which needs no page of its own. */
const MARGIN_MM = 2

interface PlacedSheet {
  /** The size of the picture that the whole sheet is drawn as. */
  readonly width: number
  readonly height: number
  /** The pages of the printer that it goes onto. */
  readonly parts: readonly SheetPart[]
}

export interface SheetPart {
  readonly firstRow: number
  readonly rowCount: number
  readonly place: Place
}

/** In its own size on the paper: the sheet's margins cover those that the printer can't print on. */
export function placeOnPage(sheet: Sheet, printer: DeviceSize): PlacedSheet {
  const full = sizeInDots(sheet, printer)
  const scale = Math.min(1, printer.paperWidth / full.width, printer.paperHeight / full.height)
  const size = { width: Math.round(full.width * scale), height: Math.round(full.height * scale) }
  const picture = pictureSize(sheet, size.width, printer)
  const place = { left: -printer.leftMargin, top: -printer.topMargin, ...size }
  return { ...picture, parts: [{ firstRow: 0, rowCount: picture.height, place }] }
}

/** As wide as the print head, and on several pages where the driver keeps shorter ones of its own. */
export function placeOnRoll(sheet: Sheet, printer: DeviceSize): PlacedSheet {
  const full = sizeInDots(sheet, printer)
  const across = Math.min(1, printer.width / full.width)
  const down = printer.height / full.height
  // a driver may keep a few millimetres for itself, and the end of the receipt would need a second page
  const scale = down < across && down > across * 0.95 ? down : across
  const [width, height] = [Math.round(full.width * scale), Math.round(full.height * scale)]
  const picture = pictureSize(sheet, width, printer)
  const rowAt = (top: number) => Math.round((top * picture.height) / height)

  const left = Math.round((printer.width - width) / 2)
  const end = height - (MARGIN_MM / MM_PER_INCH) * printer.dotsPerInchDown
  const parts: SheetPart[] = []
  for (let top = 0; top < end; top += printer.height) {
    const bottom = Math.min(height, top + printer.height)
    const place = { left, top: 0, width, height: bottom - top }
    parts.push({ firstRow: rowAt(top), rowCount: rowAt(bottom) - rowAt(top), place })
  }
  return { ...picture, parts }
}

const sizeInDots = ({ widthMm, heightMm }: Sheet, printer: DeviceSize) => ({
  width: (widthMm / MM_PER_INCH) * printer.dotsPerInchAcross,
  height: (heightMm / MM_PER_INCH) * printer.dotsPerInchDown,
})

/** Dot for dot, unless the printer's are finer than needed. */
function pictureSize({ widthMm, heightMm }: Sheet, dotsAcross: number, printer: DeviceSize) {
  const width = Math.round(dotsAcross / Math.max(1, printer.dotsPerInchAcross / FINEST_DPI))
  return { width, height: Math.round((width * heightMm) / widthMm) }
}
