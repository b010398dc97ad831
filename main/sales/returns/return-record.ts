/*
 * Reads a single return by its `seq`, from sales or from purchases, and brings both to one shape.
 * The two statements select the same field names, so the code after them needs no distinction
 * except for the kind.
 */
import { eq } from 'drizzle-orm'
import { alias } from 'drizzle-orm/sqlite-core'
import { fromCents } from '#common/decimal.ts'
import type { ReturnRecordSummary } from '#contract/returns.ts'
import { users } from '#main/access/tables.ts'
import { purchases, suppliers } from '#main/procurement/tables.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { customers, sales } from '../tables.ts'

/**
 * Customer and original are left joins: a return without either must still appear in the list. The
 * cashier is an inner join, so a return is found only together with its user.
 */
const selectSaleReturn = prepared((db, seq: Slot<number>) => {
  // The original sale lies in the same table as the return, so the second use of the table needs
  // its own name.
  const original = alias(sales, 'original')
  return db
    .select({
      id: sales.id,
      invoiceNumber: sales.invoiceNumber,
      originalInvoiceNumber: original.invoiceNumber,
      partyName: customers.name,
      totalCents: sales.totalCents,
      reason: sales.returnReason,
      actorName: users.displayName,
      completedAt: sales.completedAt,
    })
    .from(sales)
    .innerJoin(users, eq(users.id, sales.cashierUserId))
    .leftJoin(customers, eq(customers.id, sales.customerId))
    .leftJoin(original, eq(original.id, sales.originalSaleId))
    .where(eq(sales.seq, seq))
})

/**
 * A purchase always shows its supplier, hence the inner join. The reason is taken from the
 * purchase's notes.
 */
const selectPurchaseReturn = prepared((db, seq: Slot<number>) => {
  const original = alias(purchases, 'original')
  return db
    .select({
      id: purchases.id,
      invoiceNumber: purchases.invoiceNumber,
      originalInvoiceNumber: original.invoiceNumber,
      partyName: suppliers.name,
      totalCents: purchases.totalCents,
      reason: purchases.notes,
      actorName: users.displayName,
      completedAt: purchases.completedAt,
    })
    .from(purchases)
    .innerJoin(users, eq(users.id, purchases.actorUserId))
    .innerJoin(suppliers, eq(suppliers.id, purchases.supplierId))
    .leftJoin(original, eq(original.id, purchases.originalPurchaseId))
    .where(eq(purchases.seq, seq))
})

/** One row of the history of returns. */
export function readReturnRecord(
  db: Reader,
  kind: ReturnRecordSummary['kind'],
  seq: number,
): ReturnRecordSummary | undefined {
  // Both tables count their own `seq`, so the number means nothing without the kind.
  const row = (kind === 'sale' ? selectSaleReturn : selectPurchaseReturn).get(db, seq)
  if (!row) return undefined
  // Takes out the two fields that change, and the rest passes as selected. A sale without a
  // customer gets a fixed party name, and 1999 cents become 19.99.
  const { totalCents, partyName, ...fields } = row
  return { ...fields, kind, partyName: partyName ?? 'Walk-in customer', total: fromCents(totalCents) }
}
