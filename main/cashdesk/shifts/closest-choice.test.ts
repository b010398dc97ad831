/*
 * Checks which payments are chosen to come closest to a counted amount: first by what is left
 * over, then by which choice wins a tie.
 */
import { expect, test } from 'vitest'
import { sumOf } from '#common/sum-of.ts'
import { closestChoice } from './closest-choice.ts'

// in riyals; what goes out is below zero, and so is a drawer that is short
test.each<[payments: number[], counted: number, left: number]>([
  [[], 5, 5],
  [[200], 180, -20],
  [[200, 350], 180, -20],
  [[200, 350], 350, 0],
  [[200], 5, 5],
  [[400, -500], -120, -20],
  [[-300], -280, 20],
  [[20, 30, 50, -10, -15, 70], 100, 0],
])(
  'payments of %j leave a drawer that is counted %i over at %i, and the other way round',
  (payments, counted, left) => {
    const leftOf = (sign: 1 | -1) => {
      const chosen = closestChoice(
        payments.map(cents => ({ cents: sign * cents })),
        sign * counted,
      )
      return sign * counted - sumOf(chosen, ({ cents }) => cents)
    }
    // `0 - left` because `-left` would turn 0 into -0, which toEqual tells apart from 0.
    expect([leftOf(1), leftOf(-1)]).toEqual([left, 0 - left])
  },
)

// At equal distance the larger sum wins: for 110, 120 is chosen over 100. Of two exact fits, the
// one with fewer payments is chosen.
test.each<[payments: number[], counted: number, chosen: number[]]>([
  [[200], 100, [200]],
  [[-200], -100, []],
  [[100, 120], 110, [120]],
  [[200, 50, -200], 50, [50]], // the 200 were entered by mistake
])('of payments of %j that fit a difference of %i equally, the choice is %j', (payments, counted, chosen) => {
  const cents = payments.map(cents => ({ cents }))
  expect(closestChoice(cents, counted).map(payment => payment.cents)).toEqual(chosen)
})
