import { AmountTooLargeError } from '#common/decimal.ts'
import { roundRatio } from '#common/round-ratio.ts'

/** A product's quantity and stock value. Both are negative when it is oversold. */
export interface CostState {
  readonly quantity: number
  readonly valueCents: number
  /** Units returned while stock was negative: they added no value, and are taken out first, at no value. */
  readonly returnedUnits?: number
}

export interface ValuedState extends Required<CostState> {
  readonly movementValueCents: number
}

/** One change of stock at moving-average cost. Without a unit cost of its own it takes the average. */
export function applyMovement(state: CostState, delta: number, unitCostCents: number | null): ValuedState {
  if (delta < 0) return takeOut(state, -delta, unitCostCents)
  if (delta > 0 && unitCostCents !== null) return receive(state, delta, times(unitCostCents, delta))
  return takeBack(state, delta)
}

/** A purchase adds exactly its cost, except for the units that cover negative stock. */
export const applyPurchase = (state: CostState, delta: number, costCents: number): ValuedState =>
  state.quantity < 0
    ? settleShortfall(state, delta, costCents)
    : valued(state, delta, state.valueCents + costCents)

/**
 * Goods that go back to their supplier at the cost at which they came. Where some were sold at the average since, that can
 * leave nothing for the rest, or more than twice what the dearest unit ever cost: then they leave at the average, too.
 */
export function sendBack(
  state: CostState,
  out: number,
  costCents: number,
  dearestCents: number,
): ValuedState {
  const atAverage = takeOut(state, out, null)
  const { quantity } = atAverage
  const restCents = state.valueCents - costCents
  const highestCents = Math.max(atAverage.valueCents, 2 * times(dearestCents, quantity))
  return quantity > 0 && restCents > 0 && restCents <= highestCents
    ? valued(state, -out, restCents)
    : atAverage
}

/** A receipt other than a purchase: the cost difference on the oversold units goes into the remaining stock. */
function receive(state: CostState, delta: number, costCents: number): ValuedState {
  const settled = applyPurchase(state, delta, costCents)
  if (state.quantity >= 0 || settled.quantity <= 0) return settled
  const total = costCents + valueOfMissing(state, -state.quantity)
  // keep the average within half to twice the receipt's cost
  return 2 * total > settled.valueCents && total < 2 * settled.valueCents
    ? valued(state, delta, total)
    : settled
}

/** A receipt into negative stock: what stays negative keeps its average, a surplus is valued at the receipt's cost. */
function settleShortfall(state: CostState, delta: number, costCents: number): ValuedState {
  const reached = state.quantity + delta
  return valued(
    state,
    delta,
    reached < 0 ? valueOfMissing(state, -reached) : roundRatio(costCents, reached, delta),
  )
}

/** A receipt without a unit cost, such as a return. */
function takeBack(state: CostState, delta: number): ValuedState {
  const { quantity, valueCents, returnedUnits = 0 } = state
  const reached = quantity + delta
  if (quantity > 0) return valued(state, delta, roundRatio(valueCents, reached, quantity))
  // a surplus after negative stock takes the average cost of the oversold units
  if (quantity < 0 && reached >= 0) return valued(state, delta, -valueOfMissing(state, reached))
  return valued(state, delta, valueCents, returnedUnits + delta)
}

function takeOut(state: CostState, out: number, unitCostCents: number | null): ValuedState {
  const { quantity, valueCents, returnedUnits = 0 } = state
  // the last units take the rounding remainder, so that zero stock has zero value
  if (quantity === out) return valued(state, -out, 0)
  if (quantity > 0) return valued(state, -out, valueCents - roundRatio(valueCents, out, quantity))
  if (unitCostCents !== null) return valued(state, -out, valueCents - times(unitCostCents, out))
  const withoutValue = Math.min(out, returnedUnits)
  const taken = valueOfMissing(state, out - withoutValue)
  return valued(state, -out, valueCents + taken, returnedUnits - withoutValue)
}

/** The unit cost of a movement whose value doesn't show it, because returned units leave with it at no value. */
export const costBesideReturned = (state: CostState, delta: number): number | undefined =>
  delta < 0 && state.returnedUnits ? -valueOfMissing(state, 1) || undefined : undefined

/** The (negative) value of `units` oversold units, at the average cost at which they were sold. */
const valueOfMissing = ({ quantity, valueCents, returnedUnits = 0 }: CostState, units: number): number =>
  quantity < 0 && valueCents < 0 ? roundRatio(valueCents, units, returnedUnits - quantity) : 0

function valued(state: CostState, delta: number, valueCents: number, returnedUnits = 0): ValuedState {
  if (!Number.isSafeInteger(valueCents)) throw new AmountTooLargeError('Monetary amount exceeds safe range')
  const quantity = state.quantity + delta
  return {
    quantity,
    valueCents: valueCents || 0, // no -0
    returnedUnits: quantity < 0 ? returnedUnits : 0,
    movementValueCents: valueCents - state.valueCents || 0,
  }
}

const times = (cents: number, quantity: number): number => roundRatio(cents, quantity, 1)
