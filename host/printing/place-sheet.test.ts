/*
 * Checks how a sheet in millimetres becomes a picture in dots and how its rows are shared out over
 * the printer's pages. The roll cases start from one till and change single fields of it; the
 * laser case hands a whole size to `placeOnPage`. Expected values are exact dots, so a change in
 * rounding shows here.
 */
import { expect, test } from 'vitest'
import type { DeviceSize } from '../windows/print-device.ts'
import { placeOnPage, placeOnRoll } from './place-sheet.ts'
import { A4 } from './sheets.ts'

/** A receipt printer of 203 dpi whose head has 576 dots, 72 mm. */
const TILL: DeviceSize = {
  width: 576,
  height: 1200,
  dotsPerInchAcross: 203,
  dotsPerInchDown: 203,
  paperWidth: 576,
  paperHeight: 1200,
  leftMargin: 0,
  topMargin: 0,
}
const onRoll = (heightMm: number, printer: Partial<DeviceSize> = {}) =>
  placeOnRoll({ widthMm: 80, heightMm }, { ...TILL, ...printer })

test('a receipt is as wide as the print head, dot for dot', () => {
  // 80 mm at 203 dpi would be 639 dots, so the sheet shrinks to the head's 576, and its 150 mm
  // become 576 * 150 / 80 = 1080.
  const place = { left: 0, top: 0, width: 576, height: 1080 }
  expect(onRoll(150)).toEqual({ width: 576, height: 1080, parts: [{ firstRow: 0, rowCount: 1080, place }] })
})

// Each place is left, width and height. On a page of 1050 dots the 1080 are less than 5 percent
// too long, so the receipt shrinks to 560 by 1050 instead of taking a second page.
test.each([
  ['a narrow receipt on wide paper stands in the middle', 100, { width: 1600 }, [[481, 639, 799]]],
  ['a page that is a little too short', 150, { height: 1050 }, [[8, 560, 1050]]],
  [
    'shorter pages of the driver',
    400,
    {},
    [
      [0, 576, 1200],
      [0, 576, 1200],
      [0, 576, 480],
    ],
  ],
  [
    'an end that is only margin',
    150,
    { height: 540 },
    [
      [0, 576, 540],
      [0, 576, 540],
    ],
  ],
])('%s', (_, heightMm, printer, places) => {
  const { height, parts } = onRoll(heightMm, printer)
  expect(parts.map(({ place }) => [place.left, place.width, place.height])).toEqual(places)
  // every row once, in order
  let next = 0
  for (const { firstRow, rowCount } of parts) {
    expect(firstRow).toBe(next)
    next += rowCount
  }
  expect(next).toBe(height)
})

test('A4 keeps its size on a laser printer, and is drawn with at most 300 dpi', () => {
  const laser = { width: 4760, height: 6816, dotsPerInchAcross: 600, dotsPerInchDown: 600 }
  const paper = { paperWidth: 4961, paperHeight: 7016, leftMargin: 100, topMargin: 100 }
  const { width, height, parts } = placeOnPage(A4, { ...laser, ...paper })
  // At 600 dpi the sheet is 4961 dots wide; half of that, 2480.5, rounds up to 2481.
  expect({ width, height }).toEqual({ width: 2481, height: 3509 })
  expect(parts).toEqual([
    { firstRow: 0, rowCount: 3509, place: { left: -100, top: -100, width: 4961, height: 7016 } },
  ])
})
