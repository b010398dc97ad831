/*
 * Checks the moving-average arithmetic without a database. Each table row applies one step to a
 * state and compares the new quantity, the new value and the value of the movement. The later
 * tests chain steps, since units returned into negative stock affect the steps after them.
 */
import { expect, test } from 'vitest'
import { applyMovement, applyPurchase, type CostState } from './moving-average.ts'

/**
 * `state` and `after` are quantity and value in cents. `cost` is per unit in the first table, but
 * the total in the purchase table.
 */
type Case = [
  state: [number, number],
  delta: number,
  cost: number | null,
  after: [number, number],
  value: number,
]

const expectStep = (step: ReturnType<typeof applyMovement>, after: [number, number], value: number) =>
  expect(step).toMatchObject({ quantity: after[0], valueCents: after[1], movementValueCents: value })

// For -2 units at -200 and a receipt of 5 at 120, the total is 600 - 200 = 400. That lies within
// half to twice 3 × 120 = 360, so it stands.
test.each<Case>([
  [[3, 1000], -1, null, [2, 667], -333],
  [[2, 667], -2, null, [0, 0], -667],
  [[2, 300], -5, null, [-3, -450], -750],
  [[-2, -200], 5, 120, [3, 400], 600],
  [[0, 0], 1, 450, [1, 450], 450],
  [[-2, -200], 1, null, [-1, -200], 0],
  [[4, 1000], 2, null, [6, 1500], 500],
  [[4, 1000], 0, null, [4, 1000], 0],
  [[-3, -300], -2, null, [-5, -500], -200],
  [[0, 0], -2, 50, [-2, -100], -100],
  // a receipt without a unit cost takes the average cost of the oversold units
  [[-5, -500], 15, null, [10, 1000], 1500],
  [[-5, -500], 5, null, [0, 0], 500],
  // after negative stock, the average stays within half to twice the receipt's cost, else it is that cost
  [[-10, -1000], 11, 1, [1, 1], 1001],
  [[-10, -1000], 11, 250, [1, 250], 1250],
  [[-10, -1000], 11, 91, [1, 91], 1091],
  [[-500, 0], 510, 200, [10, 2000], 2000],
  [[-5, -500], 5, 120, [0, 0], 500],
  // stock that stays negative keeps its average, whatever the receipt cost
  [[-5, -100], 2, 100, [-3, -60], 40],
  [[-5, -500], 2, 90, [-3, -300], 200],
])('%j changed by %i at %j is %j', ([quantity, valueCents], delta, cost, after, value) => {
  expectStep(applyMovement({ quantity, valueCents }, delta, cost), after, value)
})

// Unlike other receipts, a purchase leaves the cost difference out of the stock: the 3 units left
// of 5 for 600 are worth 360, not 400.
test.each<Case>([
  [[-2, -200], 5, 600, [3, 360], 560],
  [[-5, -500], 2, 240, [-3, -300], 200],
  [[3, 100], 2, 333, [5, 433], 333],
])('%j and a purchase of %i for %i is %j', ([quantity, valueCents], delta, cost, after, value) => {
  expectStep(applyPurchase({ quantity, valueCents }, delta, cost ?? 0), after, value)
})

test('units returned while stock is negative add no value, and leave again without one', () => {
  const walk = (...steps: [delta: number, cost?: number][]) =>
    steps.reduce<CostState>((state, [delta, cost = null]) => applyMovement(state, delta, cost), {
      quantity: -2,
      valueCents: -200,
    })
  // Alternates +1 and -1, ending where it began.
  const exchanges = Array.from({ length: 50 }, (_, index): [number] => [index % 2 ? -1 : 1])
  expect(walk(...exchanges)).toMatchObject({ quantity: -2, valueCents: -200 })
  // One of the 3 units is the returned one and leaves at no value; the other 2 add -100 each.
  expect(walk([1], [-3])).toMatchObject({ quantity: -4, valueCents: -400 })
  expect(walk([1], [4])).toMatchObject({ quantity: 3, valueCents: 300 })
  // 4 × 120 = 480, less 100 for the one unit still missing.
  expect(walk([1], [4, 120])).toMatchObject({ quantity: 3, valueCents: 380 })
})

test('a value beyond the safe integers is refused before it is stored', () => {
  // The product is about 1e17, while safe integers end near 9e15.
  expect(() => applyMovement({ quantity: 0, valueCents: 0 }, 1_000_000, 99_999_999_999)).toThrow(RangeError)
})
