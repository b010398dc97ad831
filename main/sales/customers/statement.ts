import { and, eq, sql } from 'drizzle-orm'
import type { CustomerStatementSummary } from '#contract/customers.ts'
import type { Reader } from '#main/runtime/index.ts'
import { customerPayments, sales } from '../tables.ts'
import { accountStatement, type StatementPosition, type StatementRow } from './account-statement.ts'
import { isDocumentOf, onAccountCents } from './customer-documents.ts'
import { existingCustomer, mapSafeCustomer } from './customer-record.ts'

/**
 * The customer's credit sales and payments, oldest first. The closing balance is the stored one: a refund to the
 * account or a debit note moves it without a row here.
 */
export async function customerStatement(db: Reader, customerId: string): Promise<CustomerStatementSummary> {
  const { party, ...statement } = await accountStatement(db, {
    readParty: () => existingCustomer(db, customerId),
    documentsAfter: (last, limit) => documentsAfter(db, customerId, last, limit),
    rowOf: (document: Document) => (isCreditSale(document) ? saleRow(document) : undefined),
    payments: customerPayments,
    isPaymentOfParty: eq(customerPayments.customerId, customerId),
  })
  return { customer: mapSafeCustomer(party), ...statement }
}

// cash sales are read too: a query that skipped them could scan any number of rows to fill one slice
function documentsAfter(db: Reader, customerId: string, last: StatementPosition, limit: number) {
  const { seq, id, kind, saleType, invoiceNumber, completedAt } = sales
  return db
    .select({ seq, id, kind, saleType, invoiceNumber, date: sql<string>`${completedAt}`, onAccountCents })
    .from(sales)
    .where(and(isDocumentOf(customerId), sql`(${completedAt}, ${seq}) > (${last.date}, ${last.seq})`))
    .orderBy(completedAt, seq)
    .limit(limit)
    .all()
}

type Document = ReturnType<typeof documentsAfter>[number]

const isCreditSale = ({ kind, saleType }: Document): boolean => kind === 'sale' && saleType === 'credit'

const saleRow = ({ id, date, invoiceNumber, onAccountCents }: Document): StatementRow<'sale'> => ({
  id,
  kind: 'sale',
  date,
  reference: invoiceNumber,
  description: `Credit sale ${invoiceNumber ?? id}`,
  debitCents: onAccountCents,
  creditCents: 0,
})
