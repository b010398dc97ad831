import { createReadStream } from 'node:fs'
import type { PaperSource } from '../desktop-host.ts'
import { STEP_MS } from './deadline.ts'
import { beginDocument, endDocument, writePiece } from './in-page/lay-out-document.ts'
import { EMPTY_PAGE } from './own-pages.ts'
import type { PaperBrowser, Tab } from './paper-browser.ts'
import { type InPage, runInPage } from './run-in-page.ts'
import type { Face } from './typeface.ts'

/** Small enough to pass through this process in a few milliseconds. */
const PIECE_LENGTH = 256 * 1024
const LAYOUT_MS_PER_PIECE = 10_000

/** A tab for one document, with our policy and our typeface. */
export interface HiddenPage extends Tab {
  /** The time that a step may take which goes over the whole document. */
  layoutMs(): number
  /** Writes the document piece by piece, so that it is never held here as a whole. */
  load(source: PaperSource): Promise<void>
  /** Runs a function of `in-page/lay-out-document.ts`, with plain data in and out. */
  run<Args extends unknown[], Value>(work: InPage<Args, Value>, ...args: Args): Promise<Value>
}

export async function openHiddenPage(browser: PaperBrowser, faces: readonly Face[]): Promise<HiddenPage> {
  const tab = await browser.openTab(EMPTY_PAGE)
  let layoutMs = 2 * STEP_MS

  const run: HiddenPage['run'] = (work, ...args) => runInPage(tab, layoutMs, work, ...args)

  async function load(source: PaperSource): Promise<void> {
    for await (const piece of piecesOf(source)) {
      await run(writePiece, piece)
      layoutMs += LAYOUT_MS_PER_PIECE
    }
    await run(endDocument)
  }

  try {
    await run(beginDocument, EMPTY_PAGE, faces)
  } catch (error) {
    tab[Symbol.dispose]()
    throw error
  }
  return { ...tab, run, load, layoutMs: () => layoutMs }
}

async function* piecesOf(source: PaperSource): AsyncIterable<string> {
  if ('file' in source) {
    yield* createReadStream(source.file, { encoding: 'utf8', highWaterMark: PIECE_LENGTH })
    return
  }
  for (let at = 0; at < source.html.length; at += PIECE_LENGTH) yield source.html.slice(at, at + PIECE_LENGTH)
}
