/*
 * Opens the host's printing for a test in a new folder, which serves as both user data and
 * documents, and builds small pages to print with it. One abort signal stands for the end of the
 * application: `quit` triggers it alone, while disposal also closes the printing and removes the
 * folder.
 */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import type { PaperSource, PdfLayout, PrintJob } from '../desktop-host.ts'
import type { System } from '../system.ts'
import { thisSystem } from '../this-system.ts'
import { createPrinting } from './index.ts'

export type TestPrinting = ReturnType<typeof openTestPrinting>

/** The host's printing, with the real browser, in a temporary folder. */
export function openTestPrinting(system: System = thisSystem) {
  const userData = mkdtempSync(join(tmpdir(), 'kolven-printing-'))
  const temporary = join(userData, 'temporary')
  mkdirSync(temporary)
  const ending = new AbortController()
  const printing = createPrinting(system, { userData, documents: async () => userData }, ending.signal)
  return {
    ...printing,
    // Must come after the spread, whose own `print` it replaces. Tests pass two arguments, and a
    // job that tries to save a file fails.
    print: (source: PaperSource, job: PrintJob) => printing.print(source, job, makesNoFile),
    userData,
    temporary,
    quit: () => ending.abort(),
    pdfOf: (source: PaperSource, layout: PdfLayout = { pageSize: 'css' }) =>
      buffer(printing.renderPdf(source, layout)),
    async [Symbol.asyncDispose]() {
      // The order matters: running work is told to end, then the printing closes, and only then
      // does its folder go. After `quit` this second abort changes nothing.
      ending.abort()
      await printing.close()
      rmSync(userData, { recursive: true, force: true, maxRetries: 5 })
    },
  }
}

async function makesNoFile(path: string): Promise<void> {
  throw new Error(`No printer of these tests makes a file, but one made ${path}`)
}

/** A page as the documents are made: with a policy of its own that allows no font. */
export const testPage = (style: string, body: string): { html: string } => ({
  html: `<!doctype html><html><head><meta charset="utf-8">
    <meta http-equiv="Content-Security-Policy" content="default-src 'none'; style-src 'unsafe-inline'; img-src data:">
    <style>body { margin: 0; font: 12px/1.4 "IBM Plex Sans Arabic" } ${style}</style></head><body>${body}</body></html>`,
})
