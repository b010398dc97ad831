import { encodeQR } from 'qr'

const WIDTH = 480

/** The QR code as a PNG data URL, drawn like that of a real document. */
export function drawQr(payload: string): string {
  const modules = encodeQR(payload, 'raw', { ecc: 'medium', border: 1 })
  const canvas = Object.assign(document.createElement('canvas'), { width: WIDTH, height: WIDTH })
  // kept in memory: reading a canvas back from the graphics card is slow
  const pen = canvas.getContext('2d', { willReadFrequently: true })
  if (!pen) throw new Error('The QR code cannot be drawn in this browser.')
  const edge = (module: number) => Math.ceil((module * WIDTH) / modules.length)
  pen.fillStyle = 'white'
  pen.fillRect(0, 0, WIDTH, WIDTH)
  pen.fillStyle = 'black'
  for (const [y, row] of modules.entries())
    for (const [x, isDark] of row.entries())
      if (isDark) pen.fillRect(edge(x), edge(y), edge(x + 1) - edge(x), edge(y + 1) - edge(y))
  return canvas.toDataURL('image/png')
}
