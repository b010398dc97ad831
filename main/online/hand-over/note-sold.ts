import { and, eq } from 'drizzle-orm'
import type { Db } from '#main/runtime/index.ts'
import { onlineOrderHandOvers } from '../tables.ts'

const { orderId, status } = onlineOrderHandOvers

/** Call it once the order is linked to its sale: until then, each pass looks at it again. */
export const noteSold = (db: Db, onlineOrderId: string): void =>
  db.transaction(tx => {
    tx.update(onlineOrderHandOvers)
      .set({ status: 'sold' })
      .where(and(eq(orderId, onlineOrderId), eq(status, 'waiting')))
      .run()
  })
