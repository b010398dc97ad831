import { eq, max } from 'drizzle-orm'
import { roundRatio } from '#common/round-ratio.ts'
import { recordChange } from '#main/access/index.ts'
import { findRow, type SettingsRepository, type Tx } from '#main/runtime/index.ts'
import { products } from '../tables.ts'
import { writeCostState } from './cost-state.ts'
import { inventoryMovements, productCostStates, stockBalances } from './tables.ts'

/** The setting that holds the `seq` of the last movement that the books have dealt with. */
export const LEDGER_CURSOR = 'accounting.movementCursor'

/** Where the first valuation starts: at the ledger's cursor, or else at a new baseline of the current stock. */
export function firstCursor(tx: Tx, settings: SettingsRepository, newMovementId: string | undefined): number {
  const ledger = settings.get(LEDGER_CURSOR)
  return ledger === undefined ? writeBaseline(tx, newMovementId) : Number(ledger)
}

function writeBaseline(tx: Tx, newMovementId: string | undefined): number {
  const last =
    tx
      .select({ seq: max(inventoryMovements.seq) })
      .from(inventoryMovements)
      .get()?.seq ?? 0
  const pending = newMovementId === undefined ? undefined : findRow(tx, inventoryMovements, newMovementId)
  const cursor = pending ? last - 1 : last
  const balances = tx
    .select({
      productId: stockBalances.productId,
      onHand: stockBalances.quantityOnHand,
      price: products.purchasePriceCents,
      state: productCostStates,
    })
    .from(stockBalances)
    .innerJoin(products, eq(products.id, stockBalances.productId))
    .leftJoin(productCostStates, eq(productCostStates.productId, stockBalances.productId))
    .all()
  for (const { productId, onHand, price, state } of balances) {
    // leave out the new movement: it is valued next, and adds its quantity then
    const quantity = onHand - (pending?.productId === productId ? pending.quantityDelta : 0)
    const valueCents = state?.quantity === quantity ? state.valueCents : roundRatio(quantity, price, 1)
    writeCostState(tx, productId, { quantity, valueCents })
  }
  recordChange(tx, {
    actor: null,
    action: 'inventory.cost-baseline',
    entity: 'Accounting',
    entityId: 'default',
    newValue: {
      cursor,
      products: balances.length,
      basis: 'existing-book-cost',
      historicalCostReviewRequired: true,
    },
  })
  return cursor
}
