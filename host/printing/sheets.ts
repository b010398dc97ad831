import type { HiddenPage } from './hidden-page.ts'
import { addStyle, contentHeight, pageMargins } from './in-page/lay-out-document.ts'

export interface Sheet {
  readonly widthMm: number
  readonly heightMm: number
}

export const A4: Sheet = { widthMm: 210, heightMm: 297 }
export const MM_PER_INCH = 25.4
const PIXELS_PER_MM = 96 / MM_PER_INCH

/** The drivers of roll printers refuse pages not much longer than this. */
const MAX_MM = 2000
/** A page rounded a hair too short would push its last line onto a second one. */
const ROUNDING_MM = 1
/** A block that must not be split, such as the QR code, leaves a gap at the end of a page. */
const GAP_AT_BREAK_MM = 50

/** Lays every page out on this sheet, whatever size the document asks for. */
export const useSheet = (hidden: HiddenPage, { widthMm, heightMm }: Sheet): Promise<void> =>
  hidden.run(addStyle, `@page { size: ${widthMm}mm ${heightMm}mm !important }`)

/** A sheet as wide as the roll and as long as the content. A very long receipt gets several equal sheets. */
export async function measureRoll(hidden: HiddenPage, widthMm: number): Promise<Sheet> {
  const { page, step } = hidden
  const { top, right, bottom, left } = await hidden.run(pageMargins)
  const width = widthMm * PIXELS_PER_MM - left - right
  // one width for measuring and printing, so that lines break in the same places
  await hidden.run(
    addStyle,
    `@page { margin: ${top}px ${right}px ${bottom}px ${left}px !important } html { width: ${width}px !important }`,
  )
  const viewport = { width: Math.ceil(width), height: 1, deviceScaleFactor: 1, mobile: false }
  await step(page.send('Emulation.setDeviceMetricsOverride', viewport))
  await step(page.send('Emulation.setEmulatedMedia', { media: 'print' }))

  const contentMm = (await hidden.run(contentHeight)) / PIXELS_PER_MM
  const marginsMm = (top + bottom) / PIXELS_PER_MM
  const sheets = Math.ceil(contentMm / (MAX_MM - marginsMm - GAP_AT_BREAK_MM))
  const spareMm = sheets > 1 ? GAP_AT_BREAK_MM : ROUNDING_MM
  return { widthMm, heightMm: Math.ceil(contentMm / sheets + marginsMm + spareMm) }
}
