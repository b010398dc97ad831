/*
 * Draws a PDF of two pages in a browser tab and checks the inflated bitmap rows byte by byte. The
 * pages measure 80 by 40 mm and are drawn at 80 by 40 dots, so one millimetre is one dot. Both
 * tests draw from the same loaded PDF.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { inflateSync } from 'node:zlib'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { thisSystem } from '../this-system.ts'
import { type DrawingPage, openDrawingPage } from './drawing-page.ts'
import { createPaperBrowser, type PaperBrowser } from './paper-browser.ts'
import { openTestPrinting, type TestPrinting, testPage } from './test-printing.ts'

let printing: TestPrinting
let browser: PaperBrowser
let page: DrawingPage
beforeAll(async () => {
  printing = openTestPrinting()
  browser = createPaperBrowser(thisSystem, () => join(printing.userData, 'drawing'))
  const pdf = await printing.pdfOf(
    testPage(
      '@page { size: 80mm 40mm; margin: 0 } p { margin: 0; height: 10mm } .next { break-before: page }',
      `<p style="width: 40mm; background: #000"></p><p style="background: #bfbfbf"></p>
      <p style="height: 0.25mm; background: #000"></p><p class="next" style="background: #f00"></p>`,
    ),
  )
  const file = join(printing.temporary, 'job.pdf')
  writeFileSync(file, pdf)
  page = await openDrawingPage(browser)
  expect(await page.load(file)).toBe(2)
  // Loading again after `clear` must still count two pages, so nothing of the first PDF may
  // linger.
  await page.clear()
  expect(await page.load(file)).toBe(2)
})
afterAll(async () => {
  await browser.close()
  await printing[Symbol.asyncDispose]()
})

const rowsOf = async (index: number, bitsPerDot: 1 | 24): Promise<Buffer> =>
  inflateSync(await buffer(page.draw(index, { width: 80, height: 40, bitsPerDot })))

test('a print head gets black or nothing: hard edges, hair lines, and grey as scattered dots', async () => {
  const rows = await rowsOf(0, 1)
  const rowBytes = 12 // 80 dots, filled up to four bytes
  const black = (from: number, to: number) => {
    const bits = [...rows.subarray(from * rowBytes, to * rowBytes)]
    // A 0 bit is black. Only the first 10 of the 12 bytes hold dots, so the filling is left out of
    // the count.
    return bits.flatMap((byte, index) =>
      index % rowBytes < 10 ? [...byte.toString(2).padStart(8, '0')].filter(bit => bit === '0') : [],
    ).length
  }
  expect(rows).toHaveLength(40 * rowBytes)
  // The bar covers 40 of 80 dots: five black bytes, then five white ones.
  expect(rows.subarray(0, 10).toString('hex')).toBe('0000000000ffffffffff')
  expect(black(0, 10)).toBe(400)
  // The grey is about three quarters white, so some 200 of these 800 dots should be black.
  expect(black(10, 20) / 800).toBeCloseTo(0.25, 1)
  // The line is only a quarter of a dot high, yet must not vanish.
  expect(black(20, 40)).toBeGreaterThan(0)
})

test('a colour printer gets every dot as blue, green and red', async () => {
  const rows = await rowsOf(1, 24)
  // 80 dots of three bytes make 240, a multiple of four that needs no filling.
  expect(rows).toHaveLength(40 * 240)
  expect(rows.subarray(0, 3).toString('hex')).toBe('0000ff')
  expect(rows.subarray(20 * 240, 20 * 240 + 3).toString('hex')).toBe('ffffff')
})
