import { roundRatio } from '#common/round-ratio.ts'

/** What there is of a product, and what it is worth. Both are below zero after sales beyond the stock. */
export interface CostState {
  readonly quantity: number
  readonly valueCents: number
}

export interface ValuedState extends CostState {
  readonly movementValueCents: number
}

/** One change of stock at moving-average cost. Without a unit cost of its own it takes the average. */
export function applyMovement(state: CostState, delta: number, unitCostCents: number | null): ValuedState {
  if (delta === 0) return valued(state, 0, state.valueCents)
  if (delta < 0) return takeOut(state, -delta, unitCostCents)
  if (unitCostCents !== null) return receive(state, delta, times(unitCostCents, delta))
  const { quantity, valueCents } = state
  const reached = quantity + delta
  if (quantity > 0) return valued(state, delta, valueCents + roundRatio(valueCents, delta, quantity))
  // what stands on the shelf in the end is worth what the missing units were sold at
  if (quantity < 0 && reached >= 0) return valued(state, delta, -roundRatio(valueCents, reached, -quantity))
  return valued(state, delta, valueCents)
}

/** Stock that arrives at a known cost in all. */
function receive(state: CostState, delta: number, costCents: number): ValuedState {
  const reached = state.quantity + delta
  const valueCents = state.valueCents + costCents
  // a cost far from that of the missing units would leave goods worth less than nothing
  const isSound = reached === 0 ? valueCents === 0 : valueCents === 0 || valueCents > 0 === reached > 0
  return isSound ? valued(state, delta, valueCents) : settleShortfall(state, delta, costCents)
}

/** A purchase adds exactly what it cost, except for units that were sold before they came. */
export const applyPurchase = (state: CostState, delta: number, costCents: number): ValuedState =>
  state.quantity < 0
    ? settleShortfall(state, delta, costCents)
    : valued(state, delta, state.valueCents + costCents)

/** Units still missing keep their average; those left on the shelf are worth what they were received at. */
function settleShortfall(state: CostState, delta: number, costCents: number): ValuedState {
  const { quantity, valueCents } = state
  const reached = quantity + delta
  return valued(
    state,
    delta,
    reached < 0 ? roundRatio(valueCents, -reached, -quantity) : roundRatio(costCents, reached, delta),
  )
}

function takeOut(state: CostState, out: number, unitCostCents: number | null): ValuedState {
  return valued(state, -out, state.valueCents - valueTaken(state, out, unitCostCents))
}

function valueTaken({ quantity, valueCents }: CostState, out: number, unitCostCents: number | null): number {
  // the last units take with them whatever rounding has left
  if (quantity > 0) return out === quantity ? valueCents : roundRatio(valueCents, out, quantity)
  if (unitCostCents !== null) return times(unitCostCents, out)
  return quantity < 0 && valueCents < 0 ? roundRatio(-valueCents, out, -quantity) : 0
}

function valued(state: CostState, delta: number, valueCents: number): ValuedState {
  if (!Number.isSafeInteger(valueCents)) throw new RangeError('Monetary amount exceeds safe range')
  return {
    quantity: state.quantity + delta,
    valueCents: valueCents || 0, // no -0
    movementValueCents: valueCents - state.valueCents || 0,
  }
}

const times = (cents: number, quantity: number): number => roundRatio(cents, quantity, 1)
