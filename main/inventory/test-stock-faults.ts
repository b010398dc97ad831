import type { Standing } from './test-stock.ts'
import { MAX_COST_CENTS } from './test-stock-steps.ts'

export interface Move {
  readonly type: string
  readonly delta: number
}

/** The stock invariants of a product that are broken after `moves` led from `before` to `now`. */
export const stockFaults = (before: Standing, now: Standing, moves: readonly Move[]): string[] => [
  ...sumFaults(now),
  ...batchFaults(before, now, moves),
]

function sumFaults({ balance, moved, costed, valueCents, movedCents, returnedUnits }: Standing): string[] {
  const highestValue = 2 * MAX_COST_CENTS * (Math.abs(balance) + returnedUnits)
  return [
    moved !== balance && 'the movements do not add up to the balance',
    costed !== balance && 'the cost record has another quantity than the balance',
    movedCents !== valueCents && 'the values of the movements do not add up',
    valueCents * balance < 0 && 'stock value and balance have opposite signs',
    // at zero stock, this demands a value of zero
    Math.abs(valueCents) > highestValue && 'the average cost is far above the highest receipt cost',
  ].filter(fault => fault !== false)
}

/**
 * The batches add up to the balance, with two exceptions. An import changes only the balance. And units found or
 * returned while stock is negative all go into a batch, even those that only cover the shortfall.
 */
function batchFaults(before: Standing, now: Standing, moves: readonly Move[]): string[] {
  let { balance } = before
  let most = Math.max(0, beyondBalance(before))
  let least = Math.min(0, beyondBalance(before))
  for (const { type, delta } of moves) {
    if (type === 'import') {
      most += Math.max(0, -delta)
      least -= Math.max(0, delta)
    } else if (['adjustment', 'stocktake', 'sale_return'].includes(type))
      most += Math.max(0, Math.min(delta, -balance))
    balance += delta
  }
  const beyond = beyondBalance(now)
  return beyond > most || beyond < least ? [`batches hold ${beyond} units more than the balance`] : []
}

const beyondBalance = ({ balance, batches }: Standing): number =>
  batches.reduce((sum, quantity) => sum + quantity, 0) - Math.max(0, balance)
