/*
 * Checks the unsigned QR payload byte for byte, and the one-byte limit on a field's length.
 */
import { expect, test } from 'vitest'
import { buildPhase1QrBase64, buildUnsignedQrFields, encodeField } from './phase1-qr.ts'

test('the payload is five fields of tag, length in bytes and text', () => {
  // The name is trimmed to three letters of two bytes each, hence length 6; the blank VAT number
  // becomes "-" and NaN "0.00".
  const sale = { sellerName: ' نخل ', vatNumber: ' ', timestamp: '2026-03-07', total: 1150, tax: Number.NaN }
  expect(buildPhase1QrBase64(buildUnsignedQrFields(sale))).toBe(
    Buffer.from('\x01\x06نخل\x02\x01-\x03\x0a2026-03-07\x04\x071150.00\x05\x040.00').toString('base64'),
  )
})

test('a field holds 255 bytes, with a length of one byte', () => {
  expect([...encodeField(1, 'a'.repeat(255)).slice(0, 3)]).toEqual([1, 255, 97])
  // 128 letters of two bytes make 256, one too many.
  expect(() => encodeField(2, 'ن'.repeat(128))).toThrow('ZATCA_TLV_TOO_LONG: tag 2 exceeds 255 bytes')
})
