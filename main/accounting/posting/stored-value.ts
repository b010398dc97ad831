import { and, eq, sql } from 'drizzle-orm'
import { inventoryMovements } from '#main/catalog/stock/tables.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'

const selectValue = prepared((db, referenceId: Slot<string>, referenceType: Slot<string>) =>
  db
    .select({ cents: sql<number>`abs(ifnull(sum(${inventoryMovements.valueCents}), 0))` })
    .from(inventoryMovements)
    .where(
      and(
        eq(inventoryMovements.referenceId, referenceId),
        eq(inventoryMovements.referenceType, referenceType),
      ),
    ),
)

/** What a document has moved into or out of the stock, at the value that the stock records gave it. */
export const movedValueCents = (db: Reader, referenceType: 'Sale' | 'Purchase', documentId: string): number =>
  selectValue.get(db, documentId, referenceType)?.cents ?? 0
