import { crc32, deflateSync } from 'node:zlib'

const PNG_SIGNATURE = Buffer.from('89504e470d0a1a0a', 'hex')
const ONE_BIT_GREY = Buffer.of(1, 0, 0, 0, 0)

/** A square of dark and light cells as a PNG of so many pixels a side, one bit each. */
export function blackAndWhitePng(cells: readonly (readonly boolean[])[], width: number): Buffer {
  const cellAt = Uint16Array.from({ length: width }, (_, pixel) => (pixel * cells.length) / width)
  // each line begins with the number of its filter: 0, none
  const stride = 1 + Math.ceil(width / 8)
  const lines = Buffer.alloc(stride * width)
  cellAt.forEach((row, y) => {
    const start = y * stride
    if (row === cellAt[y - 1]) lines.copyWithin(start, start - stride, start)
    else drawLine(lines, start + 1, cells[row] ?? [], cellAt)
  })
  return Buffer.concat([
    PNG_SIGNATURE,
    chunk('IHDR', Buffer.concat([uint32(width), uint32(width), ONE_BIT_GREY])),
    chunk('IDAT', deflateSync(lines, { level: 1 })),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

function drawLine(lines: Buffer, start: number, dark: readonly boolean[], cellAt: Uint16Array): void {
  let bits = 0
  for (let x = 0; x < cellAt.length; x++) {
    bits = (bits << 1) | Number(!dark[cellAt[x] ?? 0])
    lines[start + (x >> 3)] = bits << (7 - (x & 7))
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
