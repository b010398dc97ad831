// These functions are serialized and run in the drawing page, so they must not use outer variables.
// Each packs the drawn page as the rows of a Windows bitmap, from the top, and returns the packed length.

import type { Drawing } from './draw-pages.ts'

/** Three bytes for each dot. */
export async function packColours(): Promise<number> {
  const drawing = window as unknown as Drawing
  const { width, height } = drawing.page.canvas
  const rowBytes = Math.ceil((width * 3) / 4) * 4
  let top = 0
  const slices = new ReadableStream<Uint8Array<ArrayBuffer>>({
    pull(stream) {
      const count = Math.min(256, height - top)
      if (count === 0) return stream.close()
      const { data } = drawing.page.getImageData(0, top, width, count)
      const rows = new Uint8Array(rowBytes * count)
      for (let y = 0, from = 0; y < count; y++)
        for (let x = 0, to = y * rowBytes; x < width; x++, from += 4, to += 3) {
          rows[to] = data[from + 2] ?? 0
          rows[to + 1] = data[from + 1] ?? 0
          rows[to + 2] = data[from] ?? 0
        }
      top += count
      stream.enqueue(rows)
    },
  })
  drawing.picture = await new Response(slices.pipeThrough(new CompressionStream('deflate'))).blob()
  return drawing.picture.size
}

/**
 * One bit for each dot: a print head burns black or nothing. Letters, lines and QR codes get hard edges, and the grey
 * of a logo is scattered into dots.
 */
export async function packBlackAndWhite(): Promise<number> {
  const drawing = window as unknown as Drawing
  const { width, height } = drawing.page.canvas
  const grey = new Uint8Array(width * height)
  for (let top = 0; top < height; top += 256) {
    const { data } = drawing.page.getImageData(0, top, width, Math.min(256, height - top))
    for (let from = 0, to = top * width; from < data.length; from += 4, to++)
      grey[to] = 0.299 * (data[from] ?? 0) + 0.587 * (data[from + 1] ?? 0) + 0.114 * (data[from + 2] ?? 0)
  }

  /** Whether black and white meet here, so that the grey is only half a dot of either. */
  function isEdge(x: number, y: number): boolean {
    let [darkest, lightest] = [255, 0]
    for (let row = Math.max(0, y - 1); row <= Math.min(height - 1, y + 1); row++)
      for (let column = Math.max(0, x - 1); column <= Math.min(width - 1, x + 1); column++) {
        const value = grey[row * width + column] ?? 0
        darkest = Math.min(darkest, value)
        lightest = Math.max(lightest, value)
      }
    return darkest < 64 && lightest > 192
  }

  const rowBytes = Math.ceil(width / 32) * 4
  const rows = new Uint8Array(rowBytes * height)
  // by how much the dots so far were too dark or too light, for this row and the next one (Floyd and Steinberg)
  let [owed, owedBelow] = [new Float32Array(width + 2), new Float32Array(width + 2)]
  const owe = (row: Float32Array, x: number, amount: number): void => {
    row[x + 1] = (row[x + 1] ?? 0) + amount
  }
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      let value = grey[y * width + x] ?? 0
      if (value > 8 && value < 247 && !isEdge(x, y)) {
        value += owed[x + 1] ?? 0
        const rest = value - (value < 128 ? 0 : 255)
        owe(owed, x + 1, (rest * 7) / 16)
        owe(owedBelow, x - 1, (rest * 3) / 16)
        owe(owedBelow, x, (rest * 5) / 16)
        owe(owedBelow, x + 1, rest / 16)
      }
      const byte = y * rowBytes + (x >> 3)
      if (value >= 128) rows[byte] = (rows[byte] ?? 0) | (0x80 >> (x & 7))
    }
    ;[owed, owedBelow] = [owedBelow, owed.fill(0)]
  }
  const packed = new Blob([rows]).stream().pipeThrough(new CompressionStream('deflate'))
  drawing.picture = await new Response(packed).blob()
  return drawing.picture.size
}
