import { execFileSync } from 'node:child_process'
import jsqr from 'jsqr'
import { PNG } from 'pngjs'

/** This reader misses about one dense code in ten by where the dots fall, so it gets a second look, upside down. */
export function scanQr({ data, width, height }: PNG) {
  const pixels = new Uint8ClampedArray(data)
  const upright = jsqr.default(pixels, width, height)
  if (upright) return upright
  new Uint32Array(pixels.buffer).reverse()
  return jsqr.default(pixels, width, height)
}

/** What the QR code on a PDF's first page says. Each resolution lets the dots fall differently. */
export function qrCodeOn(pdf: Uint8Array): string {
  for (const dpi of [203, 240, 300, 360, 400, 450]) {
    const args = ['-png', '-singlefile', '-r', String(dpi), '-']
    const code = scanQr(PNG.sync.read(execFileSync('pdftoppm', args, { input: pdf, maxBuffer: Infinity })))
    if (code) return code.data
  }
  throw new Error('No QR code was found')
}
