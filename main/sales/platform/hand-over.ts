import { eq } from 'drizzle-orm'
import { onlineOrderHandOvers } from '#main/online/tables.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'

export type HandOver = typeof onlineOrderHandOvers.$inferSelect

const selectHandOver = prepared((db, onlineOrderId: Slot<string>) =>
  db.select().from(onlineOrderHandOvers).where(eq(onlineOrderHandOvers.orderId, onlineOrderId)),
)

/** What staff have handed over for cash of an online order. */
export const findHandOver = (db: Reader, onlineOrderId: string): HandOver | undefined =>
  selectHandOver.get(db, onlineOrderId)

/** The order was handed over for cash, and its sale waits for the platform's claim. */
export const awaitsClaim = (db: Reader, onlineOrderId: string): boolean =>
  findHandOver(db, onlineOrderId)?.status === 'waiting'
