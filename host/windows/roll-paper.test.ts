/*
 * Runs `paperForRoll` against invented drivers that differ in which sizes they accept, and
 * compares the paper it settles on in millimetres.
 */
import { expect, test } from 'vitest'
import { paperForRoll } from './roll-paper.ts'

const DOTS_PER_MM = 8

/** A driver whose paper stays 80 by 297 mm, unless a size comes to it in its own way. */
const driver =
  (answers: 'any size' | 'paper 256' | 'own paper' | 'refusal', own = { width: 720, height: 2970 }) =>
  (wished: { width?: number; height?: number; paper?: number }) => {
    // Only a wished width is refused: the first call, which asks for the driver's present paper,
    // has no fields and must succeed.
    if (answers === 'refusal' && wished.width) throw new Error('The parameter is incorrect.')
    const isTaken = answers === 'any size' || (answers === 'paper 256' && wished.paper === 256)
    const { width = own.width, height = own.height } = isTaken ? wished : {}
    // Sizes come in tenths of a millimetre: 720 is 72 mm, or 576 dots.
    const dots = { width: (width / 10) * DOTS_PER_MM, height: (height / 10) * DOTS_PER_MM }
    const size = { ...dots, paperWidth: dots.width, paperHeight: dots.height, leftMargin: 0, topMargin: 0 }
    const dpi = DOTS_PER_MM * 25.4
    return { settings: Buffer.of(), size: { ...size, dotsPerInchAcross: dpi, dotsPerInchDown: dpi } }
  }

// On a 72 mm print head the height shrinks with the width: 100 * 72 / 80 = 90. Paper of 210 mm
// doesn't limit the receipt, so it stays 80 by 100.
test.each([
  ['takes sizes', driver('any size'), 72, 90],
  ['takes sizes only as paper of its own', driver('paper 256'), 72, 90],
  ['takes no size', driver('own paper'), 72, 297],
  ['refuses any size', driver('refusal'), 72, 297],
  ['has wider paper for the moment', driver('paper 256', { width: 2100, height: 2970 }), 80, 100],
])('a receipt of 80 by 100 mm, on a driver that %s', (_, setPaper, widthMm, heightMm) => {
  const { size } = paperForRoll({ widthMm: 80, heightMm: 100 }, setPaper as never)
  expect({ width: size.paperWidth / DOTS_PER_MM, height: size.paperHeight / DOTS_PER_MM }).toEqual({
    width: widthMm,
    height: heightMm,
  })
})
