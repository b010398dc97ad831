import { MM_PER_INCH, type Sheet } from '../printing/sheets.ts'
import type { DeviceSize } from './print-device.ts'
import type { PrinterFields } from './print-settings.ts'

/** What a printer's driver makes of the wished paper. */
export interface Paper {
  /** What Windows needs to open the printer in the same way again. */
  readonly settings: Uint8Array
  readonly size: DeviceSize
}

const OWN_SIZE = 256

/**
 * Drivers take a size of our own in one of two ways. Some know neither, and keep a paper of theirs: the one that is
 * nearest to the receipt wastes least.
 */
export function paperForRoll(
  { widthMm, heightMm }: Sheet,
  setPaper: (fields: PrinterFields) => Paper,
): Paper {
  const kept = setPaper({})
  // a roll's driver names the width of its print head, such as 72 mm for 80 mm paper
  const width = Math.min(widthMm, sizeInMm(kept).width)
  const height = (heightMm * width) / widthMm

  const misfit = (paper: Paper): number => {
    const size = sizeInMm(paper)
    return 10_000 * Math.round(Math.abs(size.width - width)) + Math.abs(size.height - height)
  }
  function take(paper: number | undefined): Paper {
    try {
      return setPaper({ width: Math.round(width * 10), height: Math.ceil(height * 10), paper })
    } catch {
      return kept // a driver may also refuse it
    }
  }
  let best = kept
  for (const paper of [undefined, OWN_SIZE]) {
    const taken = take(paper)
    if (misfit(taken) < misfit(best)) best = taken
    if (misfit(best) < 2) break
  }
  return best
}

const sizeInMm = ({ size }: Paper) => ({
  width: (size.paperWidth / size.dotsPerInchAcross) * MM_PER_INCH,
  height: (size.paperHeight / size.dotsPerInchDown) * MM_PER_INCH,
})
