/*
 * Writes DER elements, each as a tag, a length and the content. The length comes before the
 * content, so nested elements are built from the inside out and every helper ends in der. digitsOf
 * serves lengths and integers in groups of 8 bits, and identifiers in groups of 7.
 */
import { contextTag, TAG } from './tags.ts'

export function encodeLength(length: number): Buffer {
  // From 128 on, the first octet holds 0x80 plus the number of length octets: 256 becomes 82 01
  // 00.
  if (length < 0x80) return Buffer.of(length)
  const octets = digitsOf(BigInt(length), 8n)
  return Buffer.of(0x80 + octets.length, ...octets)
}

export const der = (tag: number, content: Uint8Array): Buffer =>
  Buffer.concat([Buffer.of(tag), encodeLength(content.length), content])

export const derSequence = (...elements: Uint8Array[]): Buffer => der(TAG.SEQUENCE, Buffer.concat(elements))

/** The members stay in the order given: every set that we write has only one. */
export const derSet = (...elements: Uint8Array[]): Buffer => der(TAG.SET, Buffer.concat(elements))

export function derInteger(value: number): Buffer {
  if (!Number.isInteger(value) || value < 0)
    throw new RangeError(`derInteger only supports non-negative integers, got ${value}`)
  return derIntegerFromBytes(Uint8Array.from(digitsOf(BigInt(value), 8n)))
}

export function derIntegerFromBytes(magnitude: Uint8Array): Buffer {
  // DER wants the shortest form, so leading zeros go; an empty or all-zero magnitude is written as
  // 0.
  const first = magnitude.findIndex(octet => octet !== 0)
  if (first < 0) return der(TAG.INTEGER, Buffer.of(0))
  const octets = magnitude.subarray(first)
  // A set top bit would mean a negative number, so 80 is written as 00 80.
  const readsAsNegative = (octets[0] ?? 0) >= 0x80
  return der(TAG.INTEGER, readsAsNegative ? Buffer.concat([Buffer.of(0), octets]) : octets)
}

export function derOid(dotted: string): Buffer {
  if (!/^\d+(\.\d+)+$/.test(dotted)) throw new RangeError(`Invalid OID: ${dotted}`)
  const [first = 0n, second = 0n, ...rest] = dotted.split('.').map(BigInt)
  // The first two arcs share one number: 2.999 gives 1079, or 8 and 55 in groups of 7 bits,
  // written 88 37. The high bit marks each group that has a successor.
  const octets = [40n * first + second, ...rest].flatMap(arc =>
    digitsOf(arc, 7n).map((group, index, groups) => (index < groups.length - 1 ? group | 0x80 : group)),
  )
  return der(TAG.OID, Uint8Array.from(octets))
}

export const derUtf8String = (text: string): Buffer => der(TAG.UTF8_STRING, Buffer.from(text))
export const derPrintableString = (text: string): Buffer =>
  der(TAG.PRINTABLE_STRING, Buffer.from(text, 'latin1'))
/**
 * The leading zero says that no bits of the last octet are unused.
 */
export const derBitString = (bytes: Uint8Array): Buffer =>
  der(TAG.BIT_STRING, Buffer.concat([Buffer.of(0), bytes]))
export const derOctetString = (bytes: Uint8Array): Buffer => der(TAG.OCTET_STRING, bytes)
export const derContextExplicit = (number: number, element: Uint8Array): Buffer =>
  der(contextTag(number), element)

/** The digits of so many bits each, most significant first, and at least one. */
function digitsOf(value: bigint, bits: bigint): number[] {
  const higher = value >> bits
  return [...(higher > 0n ? digitsOf(higher, bits) : []), Number(value - (higher << bits))]
}
