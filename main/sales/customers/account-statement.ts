// The statement of an account, a customer's or a supplier's.
import { setImmediate } from 'node:timers/promises'
import { and, type SQL, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { supplierPayments } from '#main/procurement/tables.ts'
import type { Reader } from '#main/runtime/index.ts'
import type { customerPayments } from '../tables.ts'

const SLICE_ROWS = 1000

export interface StatementRow<Kind> {
  readonly id: string
  readonly kind: Kind
  readonly date: string
  readonly reference: string | null
  readonly description: string
  readonly debitCents: number
  readonly creditCents: number
}

export interface StatementPosition {
  readonly date: string
  readonly seq: number
}
const START: StatementPosition = { date: '', seq: 0 }

interface Account<Party, Document, Kind> {
  /** Refuses a party that doesn't exist. */
  readParty(): Party
  /** The party's next documents, ordered by date and `seq`. */
  documentsAfter(last: StatementPosition, limit: number): readonly Document[]
  /** Nothing for a document that the statement leaves out. */
  rowOf(document: Document): StatementRow<Kind> | undefined
  readonly payments: typeof customerPayments | typeof supplierPayments
  readonly isPaymentOfParty: SQL
}

/** Documents and payments, oldest first, read in slices. The closing balance is the stored one. */
export async function accountStatement<
  Party extends { readonly balanceCents: number },
  Document extends StatementPosition,
  Kind,
>(db: Reader, account: Account<Party, Document, Kind>) {
  const documentRows: StatementRow<Kind>[] = []
  const paymentRows: StatementRow<'payment'>[] = []
  let lastDocument = START
  let lastPayment = START
  // the last slice reads the balance and the ends of both lists at once, so a document made meanwhile is in both
  for (;;) {
    const party = account.readParty()
    const documents = account.documentsAfter(lastDocument, SLICE_ROWS)
    const payments = paymentsAfter(db, account, lastPayment)
    documentRows.push(...documents.flatMap(document => account.rowOf(document) ?? []))
    paymentRows.push(...payments.map(paymentRow))
    if (documents.length < SLICE_ROWS && payments.length < SLICE_ROWS)
      return {
        party,
        ...withRunningBalance<Kind | 'payment'>([...documentRows, ...paymentRows]),
        closingBalance: fromCents(party.balanceCents),
      }
    lastDocument = documents.at(-1) ?? lastDocument
    lastPayment = payments.at(-1) ?? lastPayment
    await setImmediate()
  }
}

function paymentsAfter(
  db: Reader,
  { payments, isPaymentOfParty }: Pick<Account<unknown, unknown, unknown>, 'payments' | 'isPaymentOfParty'>,
  last: StatementPosition,
) {
  const { seq, id, method, amountCents, reference, createdAt } = payments
  return db
    .select({ seq, id, method, amountCents, reference, date: createdAt })
    .from(payments)
    .where(and(isPaymentOfParty, sql`(${createdAt}, ${seq}) > (${last.date}, ${last.seq})`))
    .orderBy(createdAt, seq)
    .limit(SLICE_ROWS)
    .all()
}

type Payment = ReturnType<typeof paymentsAfter>[number]

const paymentRow = ({ id, date, reference, method, amountCents }: Payment): StatementRow<'payment'> => ({
  id,
  kind: 'payment',
  date,
  reference,
  description: `Payment (${method})`,
  debitCents: 0,
  creditCents: amountCents,
})

/** Sorts by date; rows of the same moment keep their order. */
function withRunningBalance<Kind>(rows: StatementRow<Kind>[]) {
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
