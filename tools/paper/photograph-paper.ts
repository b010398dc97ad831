/*
 * Prints sample sales and purchase documents and saves each page as a numbered PNG. Sales jobs
 * come from everyJob and purchase documents from their own HTML builder; both go through
 * photograph, which skips names that match none of the given words, prints the rest and draws the
 * pages. Jobs are awaited one by one, because the shared printer holds only the latest one.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { buildPurchaseReceiptHtml } from '#main/procurement/document/purchase-document.ts'
import { ensureCups } from '../cups.ts'
import { root } from '../root.ts'
import { attempt } from '../screenshots/attempt.ts'
import { PURCHASE_SAMPLES } from './purchase-samples.ts'
import { openSamplePrinter, ROLL_DPI, type SampleJob } from './sample-printer.ts'
import { SAMPLES } from './samples.ts'

/**
 * A4 is 210 mm wide, so a page becomes about 909 dots wide (210 / 25.4 × 110).
 */
const A4_DPI = 110
const PAPERS = [58, 80, 'a4'] as const

/** Every sample in both layouts and languages, on both rolls and on A4, as pictures in screenshots/paper. */
export async function photographPaper(words: readonly string[] = []): Promise<void> {
  if (process.platform !== 'linux')
    return console.error('The pictures of printed paper are made on Linux only.')
  ensureCups()
  const folder = join(root, 'screenshots', 'paper')
  mkdirSync(folder, { recursive: true })
  await using printer = openSamplePrinter()
  // Holds the words that have matched no name so far; what remains at the end is reported as an
  // error.
  const unknown = new Set(words)
  async function photograph(name: string, paper: SampleJob['paper'], print: () => Promise<Buffer>) {
    // A part of the name is enough: "retail-58" takes retail-58-sale-ar. Without words everything
    // is taken.
    const named = words.filter(word => name.includes(word))
    if (words.length > 0 && named.length === 0) return
    for (const word of named) unknown.delete(word)
    await attempt(name, async () => {
      const pdf = await print()
      const pictures = await (paper === 'a4'
        ? printer.picturesOf(pdf, A4_DPI, 'colour')
        : printer.picturesOf(pdf, ROLL_DPI, 'mono'))
      for (const [index, picture] of pictures.entries())
        writeFileSync(join(folder, `${name}-${index + 1}.png`), picture)
    })
  }
  for (const job of everyJob()) {
    const name = [job.layout, job.paper, job.subject, job.direction === 'rtl' ? 'ar' : 'en'].join('-')
    await photograph(name, job.paper, () => printer.print(job))
  }
  for (const [subject, sample] of Object.entries(PURCHASE_SAMPLES))
    for (const paper of PAPERS) {
      const [format, paperWidthMm] = paper === 'a4' ? [paper, 80] : ['thermal' as const, paper]
      const html = buildPurchaseReceiptHtml({ ...sample, format, paperWidthMm })
      await photograph(`purchase-${paper}-${subject}`, paper, () => printer.printHtml(html, paper))
    }
  // This comes last, so a mistyped word doesn't keep the pictures of the other words from being
  // made.
  if (unknown.size > 0) throw new Error(`No picture has a name with "${[...unknown].join('" or "')}"`)
}

/**
 * Each sample gives 12 jobs: two layouts, three papers and two directions.
 */
function* everyJob(): Generator<SampleJob & { subject: string }> {
  for (const [subject, sample] of Object.entries(SAMPLES))
    for (const layout of ['retail', 'cafe'] as const)
      for (const paper of PAPERS)
        for (const direction of ['rtl', 'ltr'] as const) yield { subject, layout, sample, paper, direction }
}

// `node tools/paper/photograph-paper.ts purchase` takes the pictures whose names hold one of the words.
if (import.meta.main) await photographPaper(process.argv.slice(2))
