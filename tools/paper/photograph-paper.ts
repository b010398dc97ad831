import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { ensureCups } from '../cups.ts'
import { root } from '../root.ts'
import { openSamplePrinter, ROLL_DPI, type SampleJob } from './sample-printer.ts'
import { SAMPLES } from './samples.ts'

const A4_DPI = 110

/** Every sample in both layouts and languages, on both rolls and on A4, as pictures in screenshots/paper. */
export async function photographPaper(): Promise<void> {
  if (process.platform !== 'linux')
    return console.error('The pictures of printed paper are made on Linux only.')
  ensureCups()
  const folder = join(root, 'screenshots', 'paper')
  mkdirSync(folder, { recursive: true })
  await using printer = openSamplePrinter()
  for (const job of everyJob()) {
    const pdf = await printer.print(job)
    const pictures = await (job.paper === 'a4'
      ? printer.picturesOf(pdf, A4_DPI, 'colour')
      : printer.picturesOf(pdf, ROLL_DPI, 'mono'))
    const name = [job.layout, job.paper, job.subject, job.direction === 'rtl' ? 'ar' : 'en'].join('-')
    for (const [index, picture] of pictures.entries())
      writeFileSync(join(folder, `${name}-${index + 1}.png`), picture)
  }
}

function* everyJob(): Generator<SampleJob & { subject: string }> {
  for (const [subject, sample] of Object.entries(SAMPLES))
    for (const layout of ['retail', 'cafe'] as const)
      for (const paper of [58, 80, 'a4'] as const)
        for (const direction of ['rtl', 'ltr'] as const) yield { subject, layout, sample, paper, direction }
}

if (import.meta.main) await photographPaper()
