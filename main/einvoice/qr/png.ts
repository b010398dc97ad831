import { constants, crc32, deflateSync } from 'node:zlib'

const PNG_SIGNATURE = Buffer.from('89504e470d0a1a0a', 'hex')
const ONE_BIT_GREY = Buffer.of(1, 0, 0, 0, 0)
/** Fast deflate settings: only the previous line repeats, and a large window costs more to set up than it saves. */
const QUICKLY = { level: 1, windowBits: 10, memLevel: 5, chunkSize: 2048, strategy: constants.Z_FIXED }

/** A square of dark and light cells as a PNG of so many pixels a side, one bit each. */
export function blackAndWhitePng(cells: readonly (readonly boolean[])[], width: number): Buffer {
  const edges = Array.from({ length: cells.length + 1 }, (_, cell) =>
    Math.ceil((cell * width) / cells.length),
  )
  // each line begins with the number of its filter: 0, none
  const stride = 1 + Math.ceil(width / 8)
  const lines = Buffer.alloc(stride * width)
  cells.forEach((dark, row) => {
    const start = (edges[row] ?? 0) * stride
    drawLine(lines, start + 1, dark, edges)
    for (let copy = start + stride; copy < (edges[row + 1] ?? 0) * stride; copy += stride)
      lines.copyWithin(copy, start, start + stride)
  })
  return Buffer.concat([
    PNG_SIGNATURE,
    chunk('IHDR', Buffer.concat([uint32(width), uint32(width), ONE_BIT_GREY])),
    chunk('IDAT', deflateSync(lines, QUICKLY)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

function drawLine(lines: Buffer, start: number, dark: readonly boolean[], edges: readonly number[]): void {
  let bits = 0
  let x = 0
  for (let cell = 0; cell < dark.length; cell++) {
    const light = +(dark[cell] === false)
    for (const end = edges[cell + 1] ?? 0; x < end; x++) {
      bits = (bits << 1) | light
      lines[start + (x >> 3)] = bits << (7 - (x & 7))
    }
  }
}

function chunk(type: string, content: Buffer): Buffer {
  const typed = Buffer.concat([Buffer.from(type), content])
  return Buffer.concat([uint32(content.length), typed, uint32(crc32(typed))])
}

function uint32(value: number): Buffer {
  const bytes = Buffer.alloc(4)
  bytes.writeUInt32BE(value)
  return bytes
}
