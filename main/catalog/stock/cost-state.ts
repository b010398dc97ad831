/*
 * Stores one cost state per product, by updating its row or inserting it where there is none.
 */
import { eq } from 'drizzle-orm'
import { insertRow, prepared, type Slot, type Tx } from '#main/runtime/index.ts'
import type { CostState } from './moving-average.ts'
import { productCostStates } from './tables.ts'

const updateState = prepared(
  (
    tx: Tx,
    productId: Slot<string>,
    quantity: Slot<number>,
    valueCents: Slot<number>,
    returnedUnits: Slot<number>,
  ) =>
    tx
      .update(productCostStates)
      .set({ quantity, valueCents, returnedUnits })
      .where(eq(productCostStates.productId, productId)),
)

/**
 * Leaving out `returnedUnits` resets the stored count to 0.
 */
export function writeCostState(
  tx: Tx,
  productId: string,
  { quantity, valueCents, returnedUnits = 0 }: CostState,
): void {
  // SQLite also counts rows whose values stay the same, so 0 means that the row is missing.
  if (updateState.run(tx, productId, quantity, valueCents, returnedUnits).changes === 0)
    insertRow(tx, productCostStates, { productId, quantity, valueCents, returnedUnits })
}
