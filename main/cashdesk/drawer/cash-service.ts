/*
 * Opens the drawer, records movements in it and closes it on a counted amount. Each change runs in
 * one database transaction that checks for an open session, writes the row, records the change for
 * the audit and enqueues a sync event, so a failure at any step undoes them all. The service holds
 * no state besides the database: which session is open is read anew each time. The sessions it
 * returns come from session-summaries, where the balance is added up from the transactions.
 */
import { and, eq } from 'drizzle-orm'
import type { AuditAction } from '#common/audit-actions.ts'
import { toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type {
  CashReportSummary,
  CashSessionListQuery,
  CashSessionListResult,
  CashStatusSummary,
  CloseCashSessionInput,
  OpenCashSessionInput,
  RecordCashTransactionInput,
  SafeCashSessionSummary,
} from '#contract/cash.ts'
import { refusal } from '#contract/domain-error.ts'
import { cashMessages } from '#contract/messages/cash-messages.ts'
import { recordChange } from '#main/access/index.ts'
import {
  type Db,
  enqueueSyncEvent,
  findRow,
  insertRow,
  isoNow,
  keepAnswer,
  mustExist,
  newId,
  type Reader,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { cashRegisters, cashSessions, cashTransactions } from '../tables.ts'
import { buildCashSessionPayload, buildCashTransactionPayload } from './cash-payloads.ts'
import { cashReport } from './cash-report.ts'
import { findSession, listSessions } from './session-summaries.ts'
import { checkTransactionAmounts } from './transaction-amounts.ts'

/** The shop's one drawer. A session counts only its own transactions: the cash of sales belongs to the shifts. */
export class CashService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  status(): CashStatusSummary {
    // Relies on the register row that seedDefaults inserts; it has to run before the first status
    // request.
    const { id, name, isActive } = mustExist(findRow(this.#db, cashRegisters, ONLY_ROW))
    const sessionId = openSessionId(this.#db)
    return { register: { id, name, isActive }, openSession: sessionId ? this.getSession(sessionId) : null }
  }

  openSession(
    { openingBalance, ...fields }: OpenCashSessionInput,
    actor: AuthenticatedUser,
  ): SafeCashSessionSummary {
    return this.#db.transaction(tx => {
      // Checked inside the transaction that inserts, so the check and the new row belong together.
      // This keeps the rule of one open session, on which openSessionId relies.
      if (openSessionId(tx)) throw refusal(cashMessages.drawerOpen)
      const id = newId()
      const opening = { openingBalanceCents: toCents(openingBalance) }
      insertRow(tx, cashSessions, {
        ...fields,
        ...opening,
        id,
        registerId: ONLY_ROW,
        openedByUserId: actor.id,
      })
      recordOnSession(tx, actor, 'cash.session.open', id, opening)
      enqueueSessionEvent(tx, id, 'opened')
      // The handler of 'cash:open' has no answerAgain, unlike those for transactions and closing,
      // so the answer itself is kept here.
      return keepAnswer(tx, findSession(tx, id))
    })
  }

  /** The balance may fall below zero. */
  recordTransaction(input: RecordCashTransactionInput, actor: AuthenticatedUser): SafeCashSessionSummary {
    // The figures as entered are taken out, so that `fields` can be spread into the row beside the
    // checked amounts in cents.
    const { amount, taxAmount, vatRecoveryBps, ...fields } = input
    const { sessionId, kind } = fields
    return this.#db.transaction(tx => {
      // Comes before the check of the amounts: a zero amount for an unknown session is refused
      // because of the session.
      requireOpenSession(tx, sessionId)
      const amounts = checkTransactionAmounts(input)
      const id = newId()
      insertRow(tx, cashTransactions, {
        ...fields,
        ...amounts,
        id,
        actorUserId: actor.id,
      })
      recordOnSession(tx, actor, 'cash.transaction', sessionId, { kind, amountCents: amounts.amountCents })
      // Read back after the insert, because the payload needs values that were not passed in, such
      // as createdAt.
      const payload = buildCashTransactionPayload(mustExist(findRow(tx, cashTransactions, id)))
      enqueueSyncEvent(tx, { entityType: 'cash_transaction', entityId: id, operation: 'created', payload })
      keepAnswer(tx, undefined) // the session grows with each movement, so a repeated request reads it again
      return findSession(tx, sessionId)
    })
  }

  closeSession(input: CloseCashSessionInput, actor: AuthenticatedUser): SafeCashSessionSummary {
    const { sessionId: id, actualBalance, ...fields } = input
    return this.#db.transaction(tx => {
      requireOpenSession(tx, id)
      const session = findSession(tx, id)
      const expectedBalanceCents = toCents(session.currentBalance)
      const actualBalanceCents = toCents(actualBalance)
      // Below zero means that cash is short. With 131.85 expected and 129.35 counted this is 12935
      // - 13185 = -250.
      const differenceCents = actualBalanceCents - expectedBalanceCents
      const count = { expectedBalanceCents, actualBalanceCents, differenceCents }
      // The expected balance is frozen here with the count. Notes from the opening survive if the
      // closing brings none; `notes` stands after the spread so that an absent note can't replace
      // them.
      updateRow(tx, cashSessions, id, {
        ...fields,
        ...count,
        status: 'closed',
        closedByUserId: actor.id,
        closedAt: isoNow(),
        notes: fields.notes ?? session.notes,
      })
      recordOnSession(tx, actor, 'cash.session.close', id, count)
      // Has to follow the update, since the payload is built from the row as it now stands.
      enqueueSessionEvent(tx, id, 'closed')
      keepAnswer(tx, undefined)
      return findSession(tx, id)
    })
  }

  getSession(id: string): SafeCashSessionSummary {
    return findSession(this.#db, id)
  }

  listSessions(query: CashSessionListQuery): CashSessionListResult {
    return listSessions(this.#db, query)
  }

  report(): CashReportSummary {
    return cashReport(this.#db)
  }
}

const openSessionId = (db: Reader): string | undefined =>
  db
    .select({ id: cashSessions.id })
    .from(cashSessions)
    .where(and(eq(cashSessions.registerId, ONLY_ROW), eq(cashSessions.status, 'open')))
    .get()?.id

/**
 * Refuses a closed session and an unknown id alike. With no session open, openSessionId gives
 * undefined, which equals no id.
 */
function requireOpenSession(tx: Tx, id: string): void {
  if (openSessionId(tx) !== id) throw refusal(cashMessages.drawerNotOpen)
}

const recordOnSession = (
  tx: Tx,
  actor: AuthenticatedUser,
  action: AuditAction,
  id: string,
  newValue: object,
) => recordChange(tx, { actor, action, entity: 'CashSession', entityId: id, newValue })

function enqueueSessionEvent(tx: Tx, id: string, operation: 'opened' | 'closed'): void {
  const payload = buildCashSessionPayload(mustExist(findRow(tx, cashSessions, id)))
  enqueueSyncEvent(tx, { entityType: 'cash_session', entityId: id, operation, payload })
}
