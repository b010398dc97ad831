import type { Tx } from '#main/runtime/index.ts'
import { writeMovement } from './record-movement.ts'

interface InitialStock {
  readonly productId: string
  readonly before: number
  readonly after: number
  readonly unitCostCents: number
  readonly actorUserId: string | null
  /** False where an import sets the stock of a product that exists already. */
  readonly opening?: boolean
}

/** Records a new or imported product's stock. Writes no outbox event: the product's event carries the quantity. */
export function recordInitialStockTx(tx: Tx, stock: InitialStock): void {
  const { productId, before, after, unitCostCents, actorUserId, opening = true } = stock
  const quantityDelta = after - before
  if (quantityDelta === 0) return
  writeMovement(tx, {
    productId,
    type: 'adjustment',
    quantityDelta,
    unitCostCents: quantityDelta > 0 ? unitCostCents : null,
    actorUserId,
    // the ledger books the two against different accounts
    referenceType: opening ? 'ProductInitialStock' : 'ProductStockImport',
    referenceId: productId,
  })
}
