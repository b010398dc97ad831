/*
 * Supplies `accountStatement` with what is particular to customers: how to read the party, which
 * sales documents follow a position, which row a document becomes and where the payments are.
 * Documents are fetched in slices by completion time and `seq`; those that get no row are dropped
 * by `rowOf` after the read, not by the query.
 */
import { and, eq, sql } from 'drizzle-orm'
import type { CustomerStatementSummary } from '#contract/customers.ts'
import type { SaleKind } from '#contract/sale-record.ts'
import type { Reader } from '#main/runtime/index.ts'
import { customerPayments, sales } from '../tables.ts'
import { accountStatement, type StatementPosition, type StatementRow } from './account-statement.ts'
import { debtChangeCents, isDocumentOf } from './customer-documents.ts'
import { existingCustomer, mapSafeCustomer } from './customer-record.ts'

/** All that changed the customer's debt, oldest first, and each credit sale, even one that was paid in full. */
export async function customerStatement(db: Reader, customerId: string): Promise<CustomerStatementSummary> {
  const { party, ...statement } = await accountStatement(db, {
    readParty: () => existingCustomer(db, customerId),
    documentsAfter: (last, limit) => documentsAfter(db, customerId, last, limit),
    rowOf,
    payments: customerPayments,
    isPaymentOfParty: eq(customerPayments.customerId, customerId),
  })
  return { customer: mapSafeCustomer(party), ...statement }
}

// documents without a row are read too: a query that skipped them could scan any number of rows to fill one slice
function documentsAfter(db: Reader, customerId: string, last: StatementPosition, limit: number) {
  const { seq, id, kind, saleType, invoiceNumber, completedAt } = sales
  // Comparing both values as a pair matches the sort order, so a slice can end between documents
  // completed at the same moment: after (10:00, 7) comes (10:00, 8). With the time alone, the
  // second would be lost.
  return db
    .select({ seq, id, kind, saleType, invoiceNumber, date: sql<string>`${completedAt}`, debtChangeCents })
    .from(sales)
    .where(and(isDocumentOf(customerId), sql`(${completedAt}, ${seq}) > (${last.date}, ${last.seq})`))
    .orderBy(completedAt, seq)
    .limit(limit)
    .all()
}

type Document = ReturnType<typeof documentsAfter>[number]

const DOCUMENTS = { sale: 'Credit sale', return: 'Sale return', debit: 'Debit note' } as const

function rowOf(document: Document): StatementRow<SaleKind> | undefined {
  const { id, kind, saleType, date, invoiceNumber, debtChangeCents } = document
  const isCreditSale = kind === 'sale' && saleType === 'credit'
  // A credit sale paid in full has a change of 0 and keeps its row; a cash sale with a change of 0
  // gets none.
  if (debtChangeCents === 0 && !isCreditSale) return undefined
  // One signed change fills two columns: 500 gives debit 500 and credit 0, -500 gives debit 0 and
  // credit 500.
  return {
    id,
    kind,
    date,
    reference: invoiceNumber,
    description: `${DOCUMENTS[kind]} ${invoiceNumber ?? id}`,
    debitCents: Math.max(0, debtChangeCents),
    creditCents: Math.max(0, -debtChangeCents),
  }
}
