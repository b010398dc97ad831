import { sql } from 'drizzle-orm'
import { roundRatio } from '#common/round-ratio.ts'
import { recordChange } from '#main/access/index.ts'
import type { SettingsRepository, Tx } from '#main/runtime/index.ts'
import { writeCostState } from './cost-state.ts'
import type { CostState } from './moving-average.ts'

const LEDGER_CURSOR = 'accounting.movementCursor'

/** Where the first walk begins: where the ledger stands, else here, with all stock at its purchase price. */
export function firstCursor(tx: Tx, settings: SettingsRepository, newMovementId: string | undefined): number {
  const ledger = settings.get(LEDGER_CURSOR)
  return ledger === undefined ? writeBaseline(tx, newMovementId) : Number(ledger)
}

function writeBaseline(tx: Tx, newMovementId: string | undefined): number {
  const { last } = tx.get<{ last: number }>(
    sql`SELECT coalesce(max("seq"), 0) AS "last" FROM "InventoryMovement"`,
  )
  const pending = tx.get<{ productId: string; delta: number } | undefined>(sql`
    SELECT "productId", "quantityDelta" AS "delta" FROM "InventoryMovement" WHERE "id" = ${newMovementId ?? null}`)
  const cursor = pending ? last - 1 : last
  const balances = tx.all<{ productId: string; onHand: number; price: number } & CostState>(sql`
    SELECT "balance"."productId", "balance"."quantityOnHand" AS "onHand", "product"."purchasePriceCents" AS "price",
      "state"."quantity", "state"."valueCents"
    FROM "StockBalance" AS "balance"
    JOIN "Product" AS "product" ON "product"."id" = "balance"."productId"
    LEFT JOIN "ProductCostState" AS "state" ON "state"."productId" = "balance"."productId"`)
  for (const { productId, onHand, price, ...state } of balances) {
    // the new movement is walked in a moment, and changes the quantity then
    const quantity = onHand - (pending?.productId === productId ? pending.delta : 0)
    const valueCents = state.quantity === quantity ? state.valueCents : roundRatio(quantity, price, 1)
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
