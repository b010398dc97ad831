import type { Standing } from './test-stock.ts'
import { HIGHEST_COST_CENTS } from './test-stock-steps.ts'

export interface Move {
  readonly type: string
  readonly delta: number
}

/** What doesn't fit together in a product's stock, after these moves have led from one standing to the next. */
export const stockFaults = (before: Standing, now: Standing, moves: readonly Move[]): string[] => [
  ...sumFaults(now),
  ...batchFaults(before, now, moves),
]

function sumFaults({ balance, moved, costed, valueCents, movedCents, returnedUnits }: Standing): string[] {
  const highestValue = 2 * HIGHEST_COST_CENTS * (Math.abs(balance) + returnedUnits)
  return [
    moved !== balance && 'the movements do not add up to the balance',
    costed !== balance && 'the cost record is about another quantity',
    movedCents !== valueCents && 'the values of the movements do not add up',
    valueCents * balance < 0 && 'goods are worth less than nothing',
    // nothing is worth nothing
    Math.abs(valueCents) > highestValue && 'goods are worth far more than was ever paid',
  ].filter(fault => fault !== false)
}

/**
 * Batches hold what the balance says, with two exceptions. An import changes the balance alone. And goods that
 * are found or come back while there are too few stand in a batch, though some of them only make up for others.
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
