import { TAG } from './tags.ts'

/** Where an element lies in the bytes that were read. */
export interface DerElement {
  readonly tag: number
  readonly start: number
  readonly contentStart: number
  readonly length: number
  readonly end: number
}

export function readDer(bytes: Uint8Array, start = 0): DerElement {
  const tag = bytes[start]
  const first = bytes[start + 1]
  if (tag === undefined || first === undefined) throw new RangeError('DER: read past end of buffer')
  const lengthOctets = first < 0x80 ? 0 : first - 0x80
  if (first === 0x80 || lengthOctets > 4) throw new RangeError('DER: unsupported length encoding')
  const contentStart = start + 2 + lengthOctets
  let length = first < 0x80 ? first : 0
  // multiplied, since a shift would make four octets negative
  for (let at = start + 2; at < contentStart; at++) length = length * 256 + (bytes[at] ?? 0)
  const end = contentStart + length
  if (end > bytes.length) throw new RangeError('DER: content exceeds buffer')
  return { tag, start, contentStart, length, end }
}

/** A view of the element's content, not a copy. */
export const derContent = (bytes: Uint8Array, { contentStart, length }: DerElement): Buffer =>
  Buffer.from(bytes.buffer, bytes.byteOffset + contentStart, length)

export function derChildren(bytes: Uint8Array, parent: DerElement): DerElement[] {
  const children: DerElement[] = []
  for (let at = parent.contentStart; at < parent.end; ) {
    const child = readDer(bytes, at)
    children.push(child)
    at = child.end
  }
  return children
}

export function decodeOid(content: Uint8Array): string {
  const arcs: bigint[] = []
  // collected as text: shifting a big integer at every octet would take ages for a huge arc
  let bits = '0b'
  for (const octet of content) {
    bits += (octet | 0x80).toString(2).slice(1)
    if (octet >= 0x80) continue
    arcs.push(BigInt(bits))
    bits = '0b'
  }
  const [combined, ...rest] = arcs
  if (combined === undefined) throw new RangeError('DER: empty OID')
  const first = combined < 80n ? combined / 40n : 2n
  return [first, combined - 40n * first, ...rest].join('.')
}

/** An invalid date when the text names no instant. */
export function decodeTime(element: DerElement, bytes: Uint8Array): Date {
  const text = derContent(bytes, element).toString('latin1', 0, 14)
  const century = element.tag !== TAG.UTC_TIME ? '' : text >= '50' ? '19' : '20'
  const fields = /^(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)/.exec(century + text)
  return new Date(fields ? `${fields.slice(1, 4).join('-')}T${fields.slice(4).join(':')}Z` : Number.NaN)
}
