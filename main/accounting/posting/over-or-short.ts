import { eq, sql } from 'drizzle-orm'
import { countedCash, shifts } from '#main/cashdesk/tables.ts'
import { mustExist, prepared, type Reader, type Slot } from '#main/runtime/index.ts'

const selectOverOrShort = prepared((db, shiftId: Slot<string>) => {
  const explained = db
    .select({ cents: sql`ifnull(sum(${countedCash.amountCents}), 0)` })
    .from(countedCash)
    .where(eq(countedCash.shiftId, shiftId))
  return db
    .select({ cents: sql<number>`${shifts.differenceCents} - ${explained}` })
    .from(shifts)
    .where(eq(shifts.id, shiftId))
})

/** What a drawer was over, or short if negative, beyond the cash that the books have already. */
export const overOrShort = (db: Reader, shiftId: string): number =>
  mustExist(selectOverOrShort.get(db, shiftId)).cents
