import { setImmediate } from 'node:timers/promises'
import { and, eq, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { CustomerStatementEntry, CustomerStatementSummary } from '#contract/customers.ts'
import type { Reader } from '#main/runtime/index.ts'
import { customerPayments, sales } from '../tables.ts'
import { isDocumentOf, onAccountCents } from './customer-documents.ts'
import { existingCustomer, mapSafeCustomer } from './customer-record.ts'

const SLICE_ROWS = 1000

interface Row extends Omit<CustomerStatementEntry, 'debit' | 'credit' | 'balance'> {
  readonly debitCents: number
  readonly creditCents: number
}
interface Position {
  readonly date: string
  readonly seq: number
}
const START: Position = { date: '', seq: 0 }

/**
 * The customer's credit sales and payments, oldest first. The closing balance is the stored one: a refund to the
 * account or a debit note moves it without a row here.
 */
export async function customerStatement(db: Reader, customerId: string): Promise<CustomerStatementSummary> {
  const saleRows: Row[] = []
  const paymentRows: Row[] = []
  let lastDocument = START
  let lastPayment = START
  // the last slice reads the balance and the ends of both lists at once, so a sale made meanwhile is in both
  for (;;) {
    const customer = existingCustomer(db, customerId)
    const documents = documentsAfter(db, customerId, lastDocument)
    const payments = paymentsAfter(db, customerId, lastPayment)
    saleRows.push(...documents.filter(isCreditSale).map(saleRow))
    paymentRows.push(...payments.map(paymentRow))
    if (documents.length < SLICE_ROWS && payments.length < SLICE_ROWS)
      return {
        customer: mapSafeCustomer(customer),
        ...withRunningBalance([...saleRows, ...paymentRows]),
        closingBalance: fromCents(customer.balanceCents),
      }
    lastDocument = documents.at(-1) ?? lastDocument
    lastPayment = payments.at(-1) ?? lastPayment
    await setImmediate()
  }
}

// cash sales are read too: a query that skipped them could scan any number of rows to fill one slice
function documentsAfter(db: Reader, customerId: string, last: Position) {
  const { seq, id, kind, saleType, invoiceNumber, completedAt } = sales
  return db
    .select({ seq, id, kind, saleType, invoiceNumber, date: sql<string>`${completedAt}`, onAccountCents })
    .from(sales)
    .where(and(isDocumentOf(customerId), sql`(${completedAt}, ${seq}) > (${last.date}, ${last.seq})`))
    .orderBy(completedAt, seq)
    .limit(SLICE_ROWS)
    .all()
}

function paymentsAfter(db: Reader, customerId: string, last: Position) {
  const { seq, id, method, amountCents, reference, createdAt } = customerPayments
  const isLater = sql`(${createdAt}, ${seq}) > (${last.date}, ${last.seq})`
  return db
    .select({ seq, id, method, amountCents, reference, date: createdAt })
    .from(customerPayments)
    .where(and(eq(customerPayments.customerId, customerId), isLater))
    .orderBy(createdAt, seq)
    .limit(SLICE_ROWS)
    .all()
}

type Document = ReturnType<typeof documentsAfter>[number]
type Payment = ReturnType<typeof paymentsAfter>[number]

const isCreditSale = ({ kind, saleType }: Document): boolean => kind === 'sale' && saleType === 'credit'

const saleRow = ({ id, date, invoiceNumber, onAccountCents }: Document): Row => ({
  id,
  kind: 'sale',
  date,
  reference: invoiceNumber,
  description: `Credit sale ${invoiceNumber ?? id}`,
  debitCents: onAccountCents,
  creditCents: 0,
})

const paymentRow = ({ id, date, reference, method, amountCents }: Payment): Row => ({
  id,
  kind: 'payment',
  date,
  reference,
  description: `Payment (${method})`,
  debitCents: 0,
  creditCents: amountCents,
})

/** Sorts by date; rows of the same moment keep their order. */
function withRunningBalance(rows: Row[]) {
  let debits = 0
  let credits = 0
  const entries = rows
    .sort((a, b) => Number(a.date > b.date) - Number(a.date < b.date))
    .map(({ id, kind, date, reference, description, debitCents, creditCents }) => {
      debits += debitCents
      credits += creditCents
      const [debit, credit, balance] = [
        fromCents(debitCents),
        fromCents(creditCents),
        fromCents(debits - credits),
      ]
      return { id, kind, date, reference, description, debit, credit, balance }
    })
  return { entries, totalDebits: fromCents(debits), totalCredits: fromCents(credits) }
}
