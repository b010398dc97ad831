/*
 * Prints samples through one shared printer and examines the result, either as dots of the drawn
 * page or as text taken from the PDF. The roll tests go through printedRoll, whose picture is then
 * scanned for its QR code or measured in millimetres. The A4 tests look at page breaks, white
 * space and the text of rows. The printer remembers only its latest job, so these tests must not
 * run concurrently.
 */
import { execFileSync } from 'node:child_process'
import { PNG } from 'pngjs'
import { afterAll, describe, expect, test } from 'vitest'
import { testLine } from '#common/documents/test-documents.ts'
import { pagesOf } from '#host/printing/test-pdf.ts'
import { openSamplePrinter, ROLL_DPI, type SampleJob } from './sample-printer.ts'
import { SAMPLES, signedQrPayload, UNSIGNED_QR_PAYLOAD } from './samples.ts'
import { scanQr } from './scan-qr.ts'

/**
 * Just under 8 dots, so a 58 mm roll is about 464 dots wide.
 */
const DOTS_PER_MM = ROLL_DPI / 25.4
/** What a driver leaves of a 58 mm page when it fits it to the print head. */
const FITTED_TO_HEAD = 48 / 58

const printer = openSamplePrinter()
// Disposal also gives the process its earlier font configuration back.
afterAll(() => printer[Symbol.asyncDispose]())

async function printedRoll(job: SampleJob): Promise<PNG> {
  const [picture, ...more] = await printer.picturesOf(await printer.print(job), ROLL_DPI, 'mono')
  if (!picture || more.length > 0) throw new Error('A receipt of this length is one page')
  return PNG.sync.read(picture)
}

/** In millimetres: the white beside all ink, and the longest unbroken line, which is a rule of the total. */
function measure({ data, width, height }: PNG) {
  // The first ink starts at the far right and the last at the far left, so that any dark dot moves
  // them inwards.
  let [first, last, longest] = [width, 0, 0]
  for (let y = 0; y < height; y++)
    for (let x = 0, line = 0; x < width; x++) {
      // Looks at the red byte of each RGBA dot, where 0 is black in a mono picture. The run starts
      // anew in each row, so a line can't continue from one row into the next.
      line = data[(y * width + x) * 4] === 0 ? line + 1 : 0
      if (line > 0) [first, last, longest] = [Math.min(first, x), Math.max(last, x), Math.max(longest, line)]
    }
  const mm = (dots: number) => Math.round(dots / DOTS_PER_MM)
  return { paper: mm(width), left: mm(first), right: mm(width - 1 - last), rule: mm(longest) }
}

describe.each([
  ['retail', 'rtl'],
  ['retail', 'ltr'],
  ['cafe', 'rtl'],
  ['cafe', 'ltr'],
] as const)('the %s layout, %s, on a machine without Arabic fonts', (layout, direction) => {
  test.each([
    ['signed', SAMPLES.sale, signedQrPayload()],
    ['unsigned', SAMPLES['credit-note'], UNSIGNED_QR_PAYLOAD],
  ] as const)(
    'a reader reads the %s QR code from the dots of the 58 mm receipt',
    async (_, sample, payload) => {
      const code = scanQr(await printedRoll({ layout, direction, sample, paper: 58 }))
      if (!code) throw new Error('No QR code was found')
      expect(code.data).toBe(payload)
      const { topLeftCorner, topRightCorner } = code.location
      // A QR code of version v has 17 + 4v modules on a side, for example 57 for version 10. The
      // corners lie that many modules apart.
      const dotsPerModule = Math.abs(topRightCorner.x - topLeftCorner.x) / (17 + 4 * code.version)
      // Because the driver shrinks the page to 48/58, a module needs at least 3.625 dots here to
      // keep 3 on the paper.
      expect(dotsPerModule * FITTED_TO_HEAD).toBeGreaterThanOrEqual(3)
    },
  )

  // the browser scales a page down when something sticks out, which would shorten the rule
  test.each([58, 80] as const)('the longest texts and amounts stay within %i mm', async paper => {
    // The rule fills what the margins leave: 54 mm for retail on 58 mm, 52 mm for café on 58 mm
    // and 74 mm on 80 mm.
    const edge = layout === 'retail' && paper === 58 ? 2 : 3
    const picture = await printedRoll({ layout, direction, sample: SAMPLES.extremes, paper })
    expect(measure(picture)).toEqual({ paper, left: edge, right: edge, rule: paper - 2 * edge })
  })
})

test.each([80, 'a4'] as const)(
  "a café item's amounts keep their currency on their line (%s)",
  async paper => {
    const sample = { sale: { lines: [testLine({ quantity: 1, unitPrice: 160, lineTotal: 184 })] } }
    const linesOf = async (direction: 'ltr' | 'rtl') => {
      const input = await printer.print({ layout: 'cafe', direction, sample, paper })
      return execFileSync('pdftotext', ['-layout', '-', '-'], { input, encoding: 'utf8' }).split('\n')
    }
    expect(await linesOf('ltr')).toContainEqual(expect.stringMatching(/160\.00 SAR.*184\.00 SAR/))
    // Each amount's currency has this letter once, so two on the row mean that both amounts kept
    // theirs.
    const arabicRow = (await linesOf('rtl')).find(line => line.includes('184.00'))
    expect(arabicRow?.match(/س/g)).toHaveLength(2)
  },
)

test.each(['retail', 'cafe'] as const)('around the %s invoice the A4 paper stays white', async layout => {
  const pdf = await printer.print({ layout, direction: 'rtl', sample: {}, paper: 'a4' })
  const [picture = Buffer.alloc(0)] = await printer.picturesOf(pdf, 30, 'colour')
  const { data, width, height } = PNG.sync.read(picture)
  // Takes the lowest tenth of the first page, about 35 of 351 rows at 30 dpi. Every byte, alpha
  // included, has to be 255.
  expect(new Set(data.subarray(Math.ceil(height * 0.9) * width * 4))).toEqual(new Set([255]))
})

describe.each(['retail', 'cafe'] as const)('the %s layout', layout => {
  test('60 tall lines on A4: every page has the column heads and only whole rows', async () => {
    // Alpha begins a row and Omega, the last modifier, ends it. Equal counts of both on a page
    // therefore mean that no row is split.
    const modifiers = [...Array(12).fill('Extra shot'), 'Omega'].map(name => ({ name, quantity: 1 }))
    const sample = { sale: { lines: Array(60).fill(testLine({ productName: 'Alpha', modifiers })) } }
    const pages = pagesOf(await printer.print({ layout, direction: 'ltr', sample, paper: 'a4' }))
    const counts = (word: string) => pages.map(({ text }) => text.split(word).length - 1)
    const rows = counts('Alpha')
    expect(rows.reduce((sum, count) => sum + count)).toBe(60)
    expect(counts('Omega')).toEqual(rows)
    // The sign turns a page's row count into 1 or 0: one set of heads where there are rows, none
    // elsewhere.
    expect(counts('Qty')).toEqual(rows.map(count => Math.sign(count)))
  })

  test('the Arabic currency has its letters, which the monospaced font of the amount lacks', async () => {
    const [page] = pagesOf(await printer.print({ layout, direction: 'rtl', sample: SAMPLES.sale, paper: 58 }))
    // Poppler lists letters from left to right
    expect(page?.text).toContain('254.63 س.ر')
  })
})
