import { execFileSync } from 'node:child_process'
import { PNG } from 'pngjs'
import { wineRoot } from '../wine/windows-command.ts'

interface Size {
  readonly width: number
  readonly height: number
}

/** The first page of what came to a printer: a PDF from Linux, and PostScript from Windows. `size` is in dots. */
export function drawJob(job: Buffer, dpi: number, size?: Size): PNG {
  const program = isPostScript(job) ? ghostscript(dpi, size ?? sizeInDots(job, dpi)) : poppler(dpi)
  const [name = '', ...args] = program
  return PNG.sync.read(execFileSync(name, args, { input: job, maxBuffer: Infinity }))
}

const isPostScript = (job: Buffer): boolean => job.toString('latin1', 0, 4) === '%!PS'

const poppler = (dpi: number): string[] => ['pdftoppm', '-png', '-singlefile', '-r', String(dpi), '-']

/** It is installed beside Wine. */
const ghostscript = (dpi: number, { width, height }: Size): string[] => [
  ...['chroot', wineRoot, 'gs', '-q', '-dSAFER', '-dBATCH', '-dNOPAUSE'],
  ...['-dFIXEDMEDIA', `-g${width}x${height}`, `-r${dpi}`, '-dLastPage=1'],
  ...['-sDEVICE=png16m', '-sOutputFile=%stdout', '-sstdout=%stderr', '-'],
]

/** The paper of a job from Windows, in points: a 72nd of an inch. */
export function paperOf(job: Buffer): Size {
  const box = /^%%PageBoundingBox: (\d+) (\d+) (\d+) (\d+)/m.exec(job.toString('latin1'))
  const [left = 0, bottom = 0, right = 0, top = 0] = box?.slice(1).map(Number) ?? []
  // what can be printed on has equal margins around it
  return { width: left + right, height: bottom + top }
}

function sizeInDots(job: Buffer, dpi: number): Size {
  const { width, height } = paperOf(job)
  return { width: Math.round((width * dpi) / 72), height: Math.round((height * dpi) / 72) }
}
