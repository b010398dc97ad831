import { execFileSync } from 'node:child_process'
import { PNG } from 'pngjs'

interface Size {
  readonly width: number
  readonly height: number
}

/** The paper's size in points, which are a 72nd of an inch. */
export function paperOf(job: Buffer): Size {
  const box = /^%%PageBoundingBox: (\d+) (\d+) (\d+) (\d+)/m.exec(job.toString('latin1'))
  const [left = 0, bottom = 0, right = 0, top = 0] = box?.slice(1).map(Number) ?? []
  // what can be printed on has equal margins around it
  return { width: left + right, height: bottom + top }
}

/** Draws the page of a job that Windows has sent to CUPS, with the Ghostscript that is installed beside Wine. */
export function drawPostScript(job: Buffer, { width, height }: Size, dpi: number): PNG {
  const paper = ['-dFIXEDMEDIA', `-g${width}x${height}`, `-r${dpi}`]
  const output = ['-sDEVICE=png16m', '-sOutputFile=%stdout', '-sstdout=%stderr']
  const args = ['gs', '-q', '-dSAFER', '-dBATCH', '-dNOPAUSE', ...paper, ...output, '-']
  const picture = execFileSync('chroot', [process.env.KOLVEN_WINDOWS ?? '', ...args], {
    input: job,
    maxBuffer: Infinity,
  })
  return PNG.sync.read(picture)
}
