import { createReadStream } from 'node:fs'
import { STEP_MS } from './deadline.ts'
import { addPdfPiece, awaitLibrary, closePdf, drawPage, openPdf, readPicture } from './in-page/draw-pages.ts'
import { packBlackAndWhite, packColours } from './in-page/pack-page.ts'
import { DRAWING_PAGE } from './own-pages.ts'
import type { PaperBrowser, Tab } from './paper-browser.ts'
import { type InPage, runInPage } from './run-in-page.ts'

const PIECE_BYTES = 192 * 1024
const DRAWING_MS = 2 * STEP_MS

export interface PictureSize {
  readonly width: number
  readonly height: number
  readonly bitsPerDot: 1 | 24
}

/** A tab that draws a PDF in the dots of a printer. */
export interface DrawingPage extends Tab {
  /** Returns the number of its pages. */
  load(pdfFile: string): Promise<number>
  /** The rows of a page as a Windows bitmap has them, deflated, in pieces. */
  draw(page: number, size: PictureSize): AsyncIterable<Uint8Array>
  /** Makes it ready for another PDF. */
  clear(): Promise<void>
}

export async function openDrawingPage(browser: PaperBrowser): Promise<DrawingPage> {
  const tab = await browser.openTab(DRAWING_PAGE)
  const run = <Args extends unknown[], Value>(work: InPage<Args, Value>, ...args: Args): Promise<Value> =>
    runInPage(tab, DRAWING_MS, work, ...args)
  try {
    await run(awaitLibrary)
  } catch (error) {
    tab[Symbol.dispose]()
    throw error
  }
  return {
    ...tab,
    async load(pdfFile) {
      for await (const piece of createReadStream(pdfFile, { encoding: 'base64', highWaterMark: PIECE_BYTES }))
        await run(addPdfPiece, piece)
      return run(openPdf)
    },
    async *draw(page, { width, height, bitsPerDot }) {
      await run(drawPage, page, width, height)
      const length = await run(bitsPerDot === 1 ? packBlackAndWhite : packColours)
      for (let from = 0; from < length; from += PIECE_BYTES)
        yield Buffer.from(await run(readPicture, from, PIECE_BYTES), 'base64')
    },
    clear: () => run(closePdf),
  }
}
