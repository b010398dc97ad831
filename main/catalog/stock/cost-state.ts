import { prepared, type Slot, type Tx } from '#main/runtime/index.ts'
import type { CostState } from './moving-average.ts'
import { productCostStates } from './tables.ts'

const upsertState = prepared(
  (
    tx: Tx,
    productId: Slot<string>,
    quantity: Slot<number>,
    valueCents: Slot<number>,
    returnedUnits: Slot<number>,
  ) => {
    const state = { quantity, valueCents, returnedUnits }
    return tx
      .insert(productCostStates)
      .values({ productId, ...state })
      .onConflictDoUpdate({ target: productCostStates.productId, set: state })
  },
)

export const writeCostState = (
  tx: Tx,
  productId: string,
  { quantity, valueCents, returnedUnits = 0 }: CostState,
) => upsertState.run(tx, productId, quantity, valueCents, returnedUnits)
