import jsqr from 'jsqr'
import type { PNG } from 'pngjs'
import { drawJob } from './draw-job.ts'

/** This reader misses about one dense code in ten by where the dots fall, so it gets a second look, upside down. */
export function scanQr({ data, width, height }: PNG) {
  const pixels = new Uint8ClampedArray(data)
  const upright = jsqr.default(pixels, width, height)
  if (upright) return upright
  new Uint32Array(pixels.buffer).reverse()
  return jsqr.default(pixels, width, height)
}

/** What the QR code on the first page of a print job says. Each resolution lets the dots fall differently. */
export function qrCodeOn(job: Buffer): string {
  for (const dpi of [203, 240, 300, 360, 400, 450]) {
    const code = scanQr(drawJob(job, dpi))
    if (code) return code.data
  }
  throw new Error('No QR code was found')
}
