/*
 * Checks the DER and PEM helpers against fixed octets, mostly in tables of cases at the edges of
 * each rule. Writer and reader are held to the same octets separately, so an error shared by both
 * would not cancel out.
 */
import { expect, test } from 'vitest'
import { bytes } from '../test-tools.ts'
import { decodeOid, decodeTime, derChildren, readDer } from './der-reader.ts'
import { der, derInteger, derIntegerFromBytes, derOid, encodeLength } from './der-writer.ts'
import { OID } from './oids.ts'
import { pemDecode, pemEncode } from './pem.ts'
import { TAG } from './tags.ts'

// At 128 two rules change: a length needs a second octet, and an integer needs a zero in front to
// stay positive.
test.each([
  [encodeLength(127), '7f'],
  [encodeLength(128), '81 80'],
  [encodeLength(256), '82 01 00'],
  [encodeLength(65_536), '83 01 00 00'],
  [der(TAG.NULL, bytes('')), '05 00'],
  [derInteger(0), '02 01 00'],
  [derInteger(127), '02 01 7f'],
  [derInteger(128), '02 02 00 80'],
  [derInteger(256), '02 02 01 00'],
  [derInteger(2 ** 53 - 1), '02 07 1f ff ff ff ff ff ff'],
  [derIntegerFromBytes(bytes('00 00 7f')), '02 01 7f'],
  [derIntegerFromBytes(bytes('00 80')), '02 02 00 80'],
  [derIntegerFromBytes(bytes('00 00 00')), '02 01 00'],
  [derIntegerFromBytes(bytes('')), '02 01 00'],
])('case %# is written as its octets', (written, hex) => expect(written).toEqual(bytes(hex)))

// The last two cases have a second arc above 39, which only a first arc of 2 allows, and an arc
// too large for an exact number.
test.each([
  [OID.ecPublicKey, '06 07 2A 86 48 CE 3D 02 01'],
  [OID.secp256k1, '06 05 2B 81 04 00 0A'],
  [OID.userId, '06 0A 09 92 26 89 93 F2 2C 64 01 01'],
  [OID.extensionRequest, '06 09 2A 86 48 86 F7 0D 01 09 0E'],
  ['2.999', '06 02 88 37'],
  [`1.2.${2n ** 70n + 1n}`, '06 0C 2A 81 80 80 80 80 80 80 80 80 80 01'],
])('the identifier %s survives a round trip', (dotted, hex) => {
  expect(derOid(dotted)).toEqual(bytes(hex))
  // Skips the tag and the length, which is a single octet in all these cases.
  expect(decodeOid(bytes(hex).subarray(2))).toBe(dotted)
})

// "30 82 00" promises two length octets and has one. The absent one counts as zero, but the
// content would then start at 4, past the end at 3.
test.each<[string, () => unknown]>([
  ['derInteger only supports non-negative integers, got -1', () => derInteger(-1)],
  ['derInteger only supports non-negative integers, got 1.5', () => derInteger(1.5)],
  ['Invalid OID: 1', () => derOid('1')],
  ['Invalid OID: 1.x', () => derOid('1.x')],
  ['DER: empty OID', () => decodeOid(bytes(''))],
  ['DER: read past end of buffer', () => readDer(bytes('30'))],
  ['DER: unsupported length encoding', () => readDer(bytes('30 80'))],
  ['DER: unsupported length encoding', () => readDer(bytes('30 85 00 00 00 00 00'))],
  ['DER: content exceeds buffer', () => readDer(bytes('30 82 01 00 01 02'))],
  ['DER: content exceeds buffer', () => readDer(bytes('30 82 00'))],
  ['DER: content exceeds buffer', () => readDer(bytes('30 84 FF FF FF FF 01 02 03'))],
  ['PEM: no content found', () => pemDecode('-----BEGIN X-----\n\n-----END X-----')],
])('refuses with "%s"', (message, work) => expect(work).toThrow(message))

// The parent ends at 7 and its second child at 8: a child is measured against the whole buffer,
// not against its parent.
test('a length with needless octets is read, and so is a child that outgrows its parent', () => {
  const buffer = bytes('30 81 04 05 00 04 01 aa')
  expect(derChildren(buffer, readDer(buffer))).toEqual([
    { tag: 5, start: 3, contentStart: 5, length: 0, end: 5 },
    { tag: 4, start: 5, contentStart: 7, length: 1, end: 8 },
  ])
})

// Two-digit years from 50 belong to the 1900s, lower ones to the 2000s. Only the first 14
// characters are read, so the fraction and the offset have no effect.
test.each([
  [TAG.UTC_TIME, '491231235959Z', '2049-12-31T23:59:59.000Z'],
  [TAG.UTC_TIME, '500101000000Z', '1950-01-01T00:00:00.000Z'],
  [TAG.GENERALIZED_TIME, '20510607080910.5+0300', '2051-06-07T08:09:10.000Z'],
  [TAG.UTC_TIME, '4912Z', null],
])('the time with the tag %i and the text %s', (tag, text, instant) => {
  const element = der(tag, Buffer.from(text))
  // An invalid date gives null here, where toISOString would throw.
  expect(decodeTime(readDer(element), element).toJSON()).toBe(instant)
})

// 48 bytes make exactly 64 characters and one line; a 49th starts a second.
test('PEM has lines of 64 characters, and is read however it was laid out', () => {
  expect(pemEncode('X', Buffer.alloc(48))).toBe(`-----BEGIN X-----\n${'A'.repeat(64)}\n-----END X-----`)
  expect(pemEncode('X', Buffer.alloc(49))).toBe(`-----BEGIN X-----\n${'A'.repeat(64)}\nAA==\n-----END X-----`)
  for (const text of [' -----BEGIN A B-----\r\nAQ\r\n\r\n ID\r\n-----END C-----\n', 'AQID'])
    expect(pemDecode(text)).toEqual(bytes('01 02 03'))
})
