import { execFileSync } from 'node:child_process'
import { PNG } from 'pngjs'
import { wineRoot } from '../wine/windows-command.ts'

/** The first page of what came to a printer: a PDF from Linux, and PostScript from Windows. */
export function drawJob(job: Buffer, dpi: number): PNG {
  const isPostScript = job.toString('latin1', 0, 4) === '%!PS'
  const [program = '', ...args] = isPostScript ? ghostscript(dpi, paperOf(job)) : poppler(dpi)
  return PNG.sync.read(execFileSync(program, args, { input: job, maxBuffer: Infinity }))
}

const poppler = (dpi: number): string[] => ['pdftoppm', '-png', '-singlefile', '-r', String(dpi), '-']

/** It is installed beside Wine. */
function ghostscript(dpi: number, paper: readonly number[]): string[] {
  const size = paper.map(points => Math.round((points * dpi) / 72)).join('x')
  return [
    ...['chroot', wineRoot, 'gs', '-q', '-dSAFER', '-dBATCH', '-dNOPAUSE'],
    ...['-dFIXEDMEDIA', `-g${size}`, `-r${dpi}`, '-dLastPage=1'],
    ...['-sDEVICE=png16m', '-sOutputFile=%stdout', '-sstdout=%stderr', '-'],
  ]
}

/** The width and height of PostScript's paper, in points: a 72nd of an inch. */
function paperOf(job: Buffer): [width: number, height: number] {
  const box = /^%%PageBoundingBox: (\d+) (\d+) (\d+) (\d+)/m.exec(job.toString('latin1'))
  const [left = 0, bottom = 0, right = 0, top = 0] = box?.slice(1).map(Number) ?? []
  // what can be printed on has equal margins around it
  return [left + right, bottom + top]
}
