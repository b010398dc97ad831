/*
 * Copies a stored session and a stored transaction into event payloads field by field, so a new
 * column stays out of them until it is named here. Amounts remain in cents.
 */
import type { cashSessions, cashTransactions } from '../tables.ts'

// A session and a transaction as the central server gets them.

export const buildCashSessionPayload = (session: typeof cashSessions.$inferSelect) => ({
  id: session.id,
  status: session.status,
  openingBalanceCents: session.openingBalanceCents,
  expectedBalanceCents: session.expectedBalanceCents,
  actualBalanceCents: session.actualBalanceCents,
  differenceCents: session.differenceCents,
  notes: session.notes,
  openedAt: session.openedAt,
  closedAt: session.closedAt,
})

/**
 * The amount goes out as stored: a withdrawal is positive and only `kind` shows its direction,
 * while an adjustment has its own sign.
 */
export const buildCashTransactionPayload = (transaction: typeof cashTransactions.$inferSelect) => ({
  id: transaction.id,
  sessionId: transaction.sessionId,
  kind: transaction.kind,
  amountCents: transaction.amountCents,
  reference: transaction.reference,
  notes: transaction.notes,
  actorUserId: transaction.actorUserId,
  createdAt: transaction.createdAt,
})
