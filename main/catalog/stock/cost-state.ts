import { sql } from 'drizzle-orm'
import { newId, type Tx } from '#main/runtime/index.ts'
import type { CostState } from './moving-average.ts'

export const writeCostState = (
  tx: Tx,
  productId: string,
  { quantity, valueCents, returnedUnits = 0 }: CostState,
) =>
  tx.run(sql`
    INSERT INTO "ProductCostState" ("id", "productId", "quantity", "valueCents", "returnedUnits")
    VALUES (${newId()}, ${productId}, ${quantity}, ${valueCents}, ${returnedUnits})
    ON CONFLICT ("productId") DO UPDATE SET
      "quantity" = excluded."quantity",
      "valueCents" = excluded."valueCents",
      "returnedUnits" = excluded."returnedUnits"`)
