import { eq, sql } from 'drizzle-orm'
import { insertRow, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { stockBalances } from './tables.ts'

const { productId: product, quantityOnHand } = stockBalances

const selectBalance = prepared((db, productId: Slot<string>) =>
  db.select({ quantityOnHand }).from(stockBalances).where(eq(product, productId)),
)
const addToBalance = prepared((tx: Tx, productId: Slot<string>, delta: Slot<number>) =>
  tx
    .update(stockBalances)
    .set({ quantityOnHand: sql`${quantityOnHand} + ${delta}` })
    .where(eq(product, productId)),
)

/** 0 for a product that never had any stock. */
export const balanceOf = (db: Reader, productId: string): number =>
  selectBalance.get(db, productId)?.quantityOnHand ?? 0

/** Adds units, or takes them where the change is negative; returns the new balance. */
export function changeBalance(tx: Tx, productId: string, delta: number): number {
  // two statements, because RETURNING costs SQLite ten times as much as reading the row again
  if (addToBalance.run(tx, productId, delta).changes > 0) return balanceOf(tx, productId)
  insertRow(tx, stockBalances, { productId, quantityOnHand: delta })
  return delta
}
