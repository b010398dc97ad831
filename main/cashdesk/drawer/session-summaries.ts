/*
 * Reads sessions with their register and users and turns each row into the summary that callers
 * get. One joined query serves both the single lookup and the list; for each session the
 * transactions are then loaded and the balance is added up from them. Sums are made in cents and
 * converted to riyals only when the summary is built. Given a transaction as the reader, the
 * functions see what it has just written.
 */
import { desc, eq, getTableColumns } from 'drizzle-orm'
import { alias } from 'drizzle-orm/sqlite-core'
import { fromCents } from '#common/decimal.ts'
import type {
  CashSessionListQuery,
  CashSessionListResult,
  CashTransactionSummary,
  SafeCashSessionSummary,
} from '#contract/cash.ts'
import { notFound } from '#contract/domain-error.ts'
import { cashMessages } from '#contract/messages/cash-messages.ts'
import { users } from '#main/access/tables.ts'
import {
  countRows,
  prepared,
  type Reader,
  rowsOfPage,
  type Slot,
  type WholeAnswer,
} from '#main/runtime/index.ts'
import { closingAmount } from '../closing-amount.ts'
import { cashRegisters, cashSessions, cashTransactions } from '../tables.ts'
import { transactionSignedAmountCents } from './transaction-amounts.ts'

/**
 * One query joins the users twice, for opening and closing, so the second join needs a name of its
 * own.
 */
const closers = alias(users, 'closer')

/**
 * The closer comes by a left join: an open session has none, and an inner join would drop it from
 * the result. Its closedBy is then null.
 */
const sessionsWithUsers = (db: Reader) =>
  db
    .select({
      ...getTableColumns(cashSessions),
      register: { id: cashRegisters.id, name: cashRegisters.name, isActive: cashRegisters.isActive },
      openedBy: { id: users.id, displayName: users.displayName },
      closedBy: { id: closers.id, displayName: closers.displayName },
    })
    .from(cashSessions)
    .innerJoin(cashRegisters, eq(cashRegisters.id, cashSessions.registerId))
    .innerJoin(users, eq(users.id, cashSessions.openedByUserId))
    .leftJoin(closers, eq(closers.id, cashSessions.closedByUserId))

const selectSession = prepared((db, id: Slot<string>) => sessionsWithUsers(db).where(eq(cashSessions.id, id)))
/**
 * `seq` settles the order of transactions that were created at the same instant.
 */
const selectTransactions = prepared((db, sessionId: Slot<string>) =>
  db
    .select({ ...getTableColumns(cashTransactions), actorName: users.displayName })
    .from(cashTransactions)
    .innerJoin(users, eq(users.id, cashTransactions.actorUserId))
    .where(eq(cashTransactions.sessionId, sessionId))
    .orderBy(cashTransactions.createdAt, cashTransactions.seq),
)
type SessionRow = ReturnType<typeof selectSession.all>[number]
type TransactionRow = ReturnType<typeof selectTransactions.all>[number]

export function findSession(db: Reader, id: string): SafeCashSessionSummary {
  const session = selectSession.get(db, id)
  if (!session) throw notFound(cashMessages.drawerSessionNotFound)
  return summaryOf(db, session)
}

/** Newest first. */
export function listSessions(db: Reader, query: CashSessionListQuery): CashSessionListResult {
  const { status, page, pageSize } = query
  // Without a condition the query returns sessions of either status. The same filter goes to
  // countRows, so the total fits the listed items.
  const filter = status === 'all' ? undefined : eq(cashSessions.status, status)
  const { limit, offset } = rowsOfPage(query)
  const rows = sessionsWithUsers(db)
    .where(filter)
    .orderBy(desc(cashSessions.openedAt), desc(cashSessions.seq))
    .limit(limit)
    .offset(offset)
    .all()
  // Each listed session costs one more query for its transactions, so the page size also limits
  // the number of queries.
  const items = rows.map(session => summaryOf(db, session))
  return { items, total: countRows(db, cashSessions, filter), page, pageSize }
}

function summaryOf(db: Reader, session: SessionRow): SafeCashSessionSummary {
  const transactions = selectTransactions.all(db, session.id)
  // Starts from the opening balance: 10000 with a deposit of 5000 and a withdrawal of 20000 ends
  // at -5000, which is -50 riyals.
  const balanceCents = transactions.reduce(
    (balance, { kind, amountCents }) => balance + transactionSignedAmountCents(kind, amountCents),
    session.openingBalanceCents,
  )
  // expectedBalance is the figure stored at closing and null until then, whereas currentBalance is
  // added up on each read.
  return {
    id: session.id,
    status: session.status,
    register: session.register,
    openedBy: session.openedBy,
    closedBy: session.closedBy,
    openingBalance: fromCents(session.openingBalanceCents),
    expectedBalance: closingAmount(session.expectedBalanceCents),
    actualBalance: closingAmount(session.actualBalanceCents),
    difference: closingAmount(session.differenceCents),
    currentBalance: fromCents(balanceCents),
    notes: session.notes,
    openedAt: session.openedAt,
    closedAt: session.closedAt,
    transactions: transactions.map(mapCashTransaction),
  }
}

/**
 * An adjustment stored as -825 gives an amount of 8.25 and a signedAmount of -8.25; for the other
 * kinds the sign comes from the kind.
 */
const mapCashTransaction = (transaction: TransactionRow): WholeAnswer<CashTransactionSummary> => ({
  id: transaction.id,
  kind: transaction.kind,
  amount: fromCents(Math.abs(transaction.amountCents)),
  signedAmount: fromCents(transactionSignedAmountCents(transaction.kind, transaction.amountCents)),
  reference: transaction.reference,
  notes: transaction.notes,
  actorName: transaction.actorName,
  createdAt: transaction.createdAt,
})
