import { eq, sql } from 'drizzle-orm'
import { mustExist, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { stockBalances } from './tables.ts'

const { productId: product, quantityOnHand } = stockBalances

const selectBalance = prepared((db, productId: Slot<string>) =>
  db.select({ quantityOnHand }).from(stockBalances).where(eq(product, productId)),
)
const addToBalance = prepared((tx: Tx, productId: Slot<string>, delta: Slot<number>) =>
  tx
    .insert(stockBalances)
    .values({ productId, quantityOnHand: delta })
    .onConflictDoUpdate({ target: product, set: { quantityOnHand: sql`${quantityOnHand} + ${delta}` } })
    .returning({ quantityOnHand }),
)

/** 0 for a product that never had any stock. */
export const balanceOf = (db: Reader, productId: string): number =>
  selectBalance.get(db, productId)?.quantityOnHand ?? 0

/** Adds units, or takes them where the change is negative; returns the new balance. */
export const changeBalance = (tx: Tx, productId: string, delta: number): number =>
  mustExist(addToBalance.get(tx, productId, delta)).quantityOnHand
