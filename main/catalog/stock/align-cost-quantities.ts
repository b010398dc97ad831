import { ne, sql } from 'drizzle-orm'
import type { Tx } from '#main/runtime/index.ts'
import { productCostStates, stockBalances } from './tables.ts'

/** Gives every valued product the quantity of its balance; the values stay. */
export function alignCostQuantities(tx: Tx): void {
  const { quantity, productId } = productCostStates
  const onHand = sql`(SELECT ${stockBalances.quantityOnHand} FROM ${stockBalances}
    WHERE ${stockBalances.productId} = ${productId})`
  tx.update(productCostStates)
    .set({ quantity: sql`${onHand}` })
    .where(ne(quantity, onHand))
    .run()
}
