/*
 * Supplies the supplier's side of an account statement: who the party is, how to read its
 * documents in portions, and how a document becomes a row. The shared accountStatement does the
 * reading and merges in the payments.
 */
import { and, eq, sql } from 'drizzle-orm'
import type { PurchaseKind, SupplierStatementSummary } from '#contract/supplier-accounts.ts'
import type { Reader } from '#main/runtime/index.ts'
import { accountStatement, type StatementPosition, type StatementRow } from '#main/sales/index.ts'
import { purchases, supplierPayments } from '../tables.ts'
import { supplierCard } from './supplier-cards.ts'
import { existingSupplier } from './supplier-record.ts'

/** A purchase stands with its whole total; what was paid at once follows it as a payment. */
export async function supplierStatement(db: Reader, supplierId: string): Promise<SupplierStatementSummary> {
  const { party, ...statement } = await accountStatement(db, {
    readParty: () => existingSupplier(db, supplierId),
    documentsAfter: (last, limit) => documentsAfter(db, supplierId, last, limit),
    rowOf,
    payments: supplierPayments,
    isPaymentOfParty: eq(supplierPayments.supplierId, supplierId),
  })
  return { supplier: supplierCard(db, party), ...statement }
}

function documentsAfter(db: Reader, supplierId: string, last: StatementPosition, limit: number) {
  const { seq, id, kind, invoiceNumber, totalCents, completedAt } = purchases
  // Comparing the pair lets reading resume between two documents completed at the same moment. The
  // sort below must use the same two columns, or a portion could skip or repeat rows.
  const isLater = sql`(${completedAt}, ${seq}) > (${last.date}, ${last.seq})`
  return db
    .select({ seq, id, kind, invoiceNumber, totalCents, date: sql<string>`${completedAt}` })
    .from(purchases)
    .where(and(eq(purchases.supplierId, supplierId), isLater))
    .orderBy(completedAt, seq)
    .limit(limit)
    .all()
}

type Document = ReturnType<typeof documentsAfter>[number]

/** Goods that were free have no row. */
function rowOf({
  id,
  kind,
  date,
  invoiceNumber,
  totalCents,
}: Document): StatementRow<PurchaseKind> | undefined {
  const isReturn = kind === 'return'
  // A return with a total of 0 still gets its row.
  if (!isReturn && totalCents <= 0) return undefined
  // A debit raises what is owed to the supplier: a purchase of 100 and a return of 80 leave 20.
  return {
    id,
    kind,
    date,
    reference: invoiceNumber,
    description: `${isReturn ? 'Purchase return' : 'Purchase'} ${invoiceNumber ?? id}`,
    debitCents: isReturn ? 0 : totalCents,
    creditCents: isReturn ? totalCents : 0,
  }
}
