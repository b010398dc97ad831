import { and, eq, gt } from 'drizzle-orm'
import { roundRatio } from '#common/round-ratio.ts'
import { purchaseLineItems, purchases } from '#main/procurement/tables.ts'
import { findRow, prepared, SettingsRepository, type Slot, type Tx, updateRow } from '#main/runtime/index.ts'
import { products } from '../tables.ts'
import { firstCursor } from './cost-baseline.ts'
import { writeCostState } from './cost-state.ts'
import {
  applyMovement,
  applyPurchase,
  type CostState,
  costBesideReturned,
  sendBack,
  type ValuedState,
} from './moving-average.ts'
import { costWhenBought, costWhenSold, dearestUnitCost, lastKnownCost, wasReceived } from './original-cost.ts'
import { inventoryMovements, productCostStates } from './tables.ts'

/** The setting that holds the `seq` of the last valued movement. */
const CURSOR = 'inventory.costCursor'

const selectNext = prepared((db, cursor: Slot<number>) => {
  const { seq, id, productId, type, quantityDelta, unitCostCents, purchaseLineId, referenceId } =
    inventoryMovements
  const { quantity, valueCents, returnedUnits } = productCostStates
  return (
    db
      .select({
        seq,
        id,
        productId,
        type,
        delta: quantityDelta,
        unitCostCents,
        purchaseLineId,
        referenceId,
        state: { quantity, valueCents, returnedUnits },
        purchasePriceCents: products.purchasePriceCents,
        hasPurchasePrice: products.hasPurchasePrice,
      })
      .from(inventoryMovements)
      // CROSS JOIN keeps the order of the tables: with statistics, SQLite would go through all products first
      .crossJoin(products)
      .leftJoin(productCostStates, eq(productCostStates.productId, productId))
      .where(and(gt(seq, cursor), eq(products.id, productId)))
      .orderBy(seq)
  )
})
type Unvalued = NonNullable<ReturnType<typeof selectNext.get>>

/** Values every movement after the cursor, in the transaction that wrote the newest of them. */
export function syncInventoryCostsTx(tx: Tx, newMovementId?: string): void {
  const settings = new SettingsRepository(tx)
  const stored = settings.get(CURSOR)
  const start = stored === undefined ? firstCursor(tx, settings, newMovementId) : Number(stored)
  let cursor = start
  for (let next = selectNext.get(tx, cursor); next; next = selectNext.get(tx, cursor)) {
    valueMovement(tx, next)
    cursor = next.seq
    if (next.id === newMovementId) break // the newest
  }
  if (stored === undefined || cursor !== start) settings.set(tx, CURSOR, String(cursor))
}

function valueMovement(tx: Tx, movement: Unvalued): void {
  const state = movement.state ?? { quantity: 0, valueCents: 0 }
  const { movementValueCents, ...reached } = stateAfter(tx, state, movement)
  writeCostState(tx, movement.productId, reached)
  updateRow(tx, inventoryMovements, movement.id, {
    valueCents: movementValueCents,
    unitCostCents: costBesideReturned(state, movement.delta),
  })
}

function stateAfter(tx: Tx, state: CostState, movement: Unvalued): ValuedState {
  const { type, productId, delta, unitCostCents, purchasePriceCents } = movement
  const costOfReturn = type === 'purchase_return' ? costWhenBought(tx, movement) : null
  if (costOfReturn !== null) {
    const dearestCents = Math.max(dearestUnitCost(tx, productId), purchasePriceCents)
    return sendBack(state, -delta, costOfReturn, dearestCents)
  }
  const cost =
    purchaseCost(tx, movement) ?? enteredCost(tx, state, movement) ?? costOnEmptyShelf(tx, state, movement)
  if (cost !== null) return applyPurchase(state, delta, cost)
  const isUnknown = state.quantity <= 0 && state.valueCents === 0
  return applyMovement(state, delta, unitCostCents ?? (isUnknown ? purchasePriceCents : null))
}

/** Until goods were received, those that are found on an empty shelf are worth the purchase price that was entered. */
function enteredCost(tx: Tx, { quantity }: CostState, movement: Unvalued): number | null {
  const { type, delta, unitCostCents, purchasePriceCents, hasPurchasePrice } = movement
  const isFound = quantity <= 0 && quantity + delta > 0 && unitCostCents === null && type !== 'sale_return'
  // a price of 0 says nothing of the cost
  const isPriced = hasPurchasePrice && purchasePriceCents > 0
  return isFound && isPriced && !wasReceived(tx, movement) ? roundRatio(purchasePriceCents, delta, 1) : null
}

/**
 * Where there is no average, goods that come back or are found are worth what they were. So are goods that are sold beyond
 * the stock, unless the product says what they cost.
 */
function costOnEmptyShelf(tx: Tx, { quantity }: CostState, movement: Unvalued): number | null {
  const { delta, unitCostCents, hasPurchasePrice } = movement
  if (quantity !== 0 || unitCostCents !== null || (delta < 0 && hasPurchasePrice)) return null
  return costWhenSold(tx, movement) ?? lastKnownCost(tx, movement)
}

/** The total cost of a purchase line; without the line, its price less its share of the purchase's discount. */
function purchaseCost(tx: Tx, movement: Unvalued): number | null {
  const { type, delta, unitCostCents, purchaseLineId, referenceId } = movement
  if (type !== 'purchase_receive') return null
  const line = purchaseLineId === null ? undefined : findRow(tx, purchaseLineItems, purchaseLineId)
  if (line && line.inventoryCostCents !== null) return line.inventoryCostCents
  if (unitCostCents === null) return null
  const purchase = referenceId === null ? undefined : findRow(tx, purchases, referenceId)
  if (!purchase || purchase.subtotalCents <= 0) return null
  const { subtotalCents: subtotal, discountCents: discount } = purchase
  return roundRatio(roundRatio(unitCostCents, delta, 1), subtotal - discount, subtotal)
}
