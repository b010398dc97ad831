/*
 * Reads the produced QR codes back with an independent decoder, so that encoding and drawing are
 * tested together. The lengths of the fields are checked byte by byte, the images by their
 * payload, size and position of the first dark pixel.
 */
import jsqr from 'jsqr'
import { PNG } from 'pngjs'
import { expect, test } from 'vitest'
import { unwrap } from '../result.ts'
import { signInvoice } from '../signing/sign-invoice.ts'
import { credentials, EXAMPLES, exampleInvoice, expected } from '../test-examples.ts'
import { bytes, errorOf } from '../test-tools.ts'
import { generateQRDataURL } from './qr-image.ts'
import { tlvEncode } from './tlv.ts'

const imageOf = (dataUrl = '') =>
  PNG.sync.read(Buffer.from(dataUrl.replace('data:image/png;base64,', ''), 'base64'))
const scan = ({ data, width, height }: PNG) => jsqr.default(new Uint8ClampedArray(data), width, height)

// The rows stand at the edges where the form changes: one byte up to 127, two up to 255, three up
// to 65,535.
test.each([
  [0, '00'],
  [127, '7f'],
  [128, '81 80'],
  [255, '81 ff'],
  [256, '82 01 00'],
  [65_535, '82 ff ff'],
])('a field of %i bytes has the length %s', (count, length) => {
  const value = Buffer.alloc(count, 7)
  expect(tlvEncode(2, value).equals(Buffer.concat([bytes(`02 ${length}`), value]))).toBe(true)
})

test.each(EXAMPLES)('a reader finds the payload in the image of the %s example', async name => {
  const image = imageOf(unwrap(await signInvoice(exampleInvoice(name), { credentials })).qrDataUrl)
  expect([image.width, image.height]).toEqual([300, 300])
  expect(scan(image)?.data).toBe(expected.invoices[name].qrTlvBase64)
})

// 14 bytes are the most that 21 modules hold at level M; at level H they need 25
test.each([
  [{}, { width: 300, version: 1, firstDark: 24 }],
  [
    { margin: 1, width: 460 },
    { width: 460, version: 1, firstDark: 20 },
  ],
  [
    { margin: 0, width: 105 },
    { width: 105, version: 1, firstDark: 0 },
  ],
  [
    { errorCorrectionLevel: 'H', width: 290 },
    { width: 290, version: 2, firstDark: 20 },
  ],
] as const)('the image with the options %j', (options, { width, version, firstDark }) => {
  // With the defaults, 21 modules and two margins of 2 make 25, so each gets 300 / 25 = 12 pixels
  // and the first dark one is at 24. At level H it is 29 modules of 10 pixels, hence 20.
  const image = imageOf(unwrap(generateQRDataURL('fourteen bytes', options)))
  // A pixel takes four bytes and the next on the diagonal lies one row and one column on, so its
  // red value is at 4 × at × (width + 1).
  const diagonal = Array.from({ length: image.width }, (_, at) => image.data[4 * at * (image.width + 1)])
  expect([image.width, diagonal.indexOf(0)]).toEqual([width, firstDark])
  expect(scan(image)).toMatchObject({ data: 'fourteen bytes', version })
})

test('a payload too long for any QR code is an error', () => {
  // Even the largest symbol holds only 2331 bytes at the default level M.
  expect(errorOf(generateQRDataURL('x'.repeat(3000)))).toMatchObject({
    name: 'ZATCAError',
    code: 'QR_ERROR',
    message: expect.stringMatching(/^QR generation failed: ./),
  })
})
