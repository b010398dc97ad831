/*
 * Reads the header of one DER element at a given offset and returns positions into the buffer,
 * without copying the content. A reader of nested data goes on from contentStart to step inside,
 * or from end to reach the next element.
 */
import type { DerElement } from '#main/einvoice/index.ts'

/** One DER element. Unlike the library's reader, a failure names the field, because it is shown in the journal. */
export function readTlv(der: Buffer, start: number, what: string): DerElement {
  const tag = der[start]
  const first = der[start + 1]
  if (tag === undefined || first === undefined) throw new Error(`${what}: truncated at byte ${start}`)
  // Below 0x80 the byte is the length itself; 0x82 says that two length bytes follow.
  const lengthBytes = first < 0x80 ? 0 : first - 0x80
  if (first === 0x80 || lengthBytes > 4) throw new Error(`${what}: unsupported length form`)
  const contentStart = start + 2 + lengthBytes
  if (contentStart > der.length) throw new Error(`${what}: truncated length`)
  // For 30 82 01 0a at offset 0, the content starts at 4, the length is 266 and the end is 270.
  const length = lengthBytes === 0 ? first : der.readUIntBE(start + 2, lengthBytes)
  const end = contentStart + length
  if (end > der.length) throw new Error(`${what}: element runs past the end (${end} > ${der.length})`)
  return { tag, start, contentStart, length, end }
}

export function expectTag(element: DerElement, tag: number, what: string): DerElement {
  if (element.tag !== tag)
    throw new Error(`${what}: expected tag 0x${tag.toString(16)}, found 0x${element.tag.toString(16)}`)
  return element
}
