import { eq } from 'drizzle-orm'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { onlineOrderChanges } from '../tables.ts'

const selectChange = prepared((db, orderId: Slot<string>) =>
  db.select().from(onlineOrderChanges).where(eq(onlineOrderChanges.orderId, orderId)),
)

/** What is noted about an order, by the platform's id. */
export const findChange = (db: Reader, orderId: string) => selectChange.get(db, orderId)
