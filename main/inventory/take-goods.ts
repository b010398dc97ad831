import type { AuthDomainError } from '#contract/domain-error.ts'
import {
  balanceOf,
  changeStock,
  consumeBatchesTx,
  type Goods,
  type NewMovement,
  type RecordedMovement,
} from '#main/catalog/index.ts'
import type { Tx } from '#main/runtime/index.ts'

interface Taking {
  readonly mayTake: (goods: Goods) => boolean
  /** The refusal when the stock is too low. */
  readonly whenShort: () => AuthDomainError
}

/** Takes stock that passes `mayTake`; unlike a sale, it refuses to go below zero. */
export function takeGoods(tx: Tx, movement: NewMovement, { mayTake, whenShort }: Taking): RecordedMovement {
  const { productId, quantityDelta } = movement
  if (balanceOf(tx, productId) + quantityDelta < 0) throw whenShort()
  return changeStock(tx, movement, () => consumeBatchesTx(tx, productId, -quantityDelta, mayTake))
}

export const isGood = ({ condition }: Goods): boolean => condition === 'good'
