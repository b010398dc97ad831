import { eq } from 'drizzle-orm'
import { insertRow, type Tx } from '#main/runtime/index.ts'
import { onlineOrderChanges } from '../tables.ts'
import { findChange } from './find-change.ts'

type Change = typeof onlineOrderChanges.$inferInsert
type Noted = Pick<Change, 'orderId' | 'kitchenOrderId' | 'unsettledJson'> &
  Partial<Pick<Change, 'toMakeJson' | 'backSince'>>

/** The new row has another id, so that nobody settles what they haven't seen. What isn't given stays as it was noted. */
export function replaceChange(tx: Tx, noted: Noted): void {
  const { orderId } = noted
  const { toMakeJson = '[]', backSince } = findChange(tx, orderId) ?? {}
  tx.delete(onlineOrderChanges).where(eq(onlineOrderChanges.orderId, orderId)).run()
  insertRow(tx, onlineOrderChanges, { toMakeJson, backSince, ...noted })
}
