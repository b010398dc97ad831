/*
 * Accepts a bank statement and marks the selected journal lines as cleared by it. One query sums
 * up the selection, the checks refuse whatever doesn't fit, and only then are the statement, its
 * marks and the audit record written. All of this shares one transaction, so a refusal leaves
 * nothing behind. Each accepted balance is the starting point of the next statement.
 */
import { and, count, eq, max, sql } from 'drizzle-orm'
import { fromCents, toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { ReconcileInput } from '#contract/bank-reconciliation.ts'
import { refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { recordChange, storedUserId } from '#main/access/index.ts'
import {
  type Db,
  insertRow,
  keepAnswer,
  mustExist,
  newId,
  prepared,
  preparedSql,
  type Slot,
} from '#main/runtime/index.ts'
import { endOf } from '../calendar.ts'
import { requireEnabled } from '../journal/books.ts'
import { bankReconciliations, journalLines, reconciliationMarks } from '../tables.ts'
import { acceptedStatements, clearedCents, reconciledAccountId } from './statements.ts'

/**
 * Without GROUP BY this gives one row even if nothing matches, with null for the sum and the last
 * date. The left join keeps lines that have no mark, and counting the mark's id counts only those
 * that have one.
 */
const selectSelected = prepared((db, accountId: Slot<string>, lineIds: Slot<string>) => {
  const { id, entryDate, debitCents, creditCents } = journalLines
  return db
    .select({
      found: count(),
      cleared: count(reconciliationMarks.id),
      lastDate: max(entryDate),
      cents: sql<number>`sum(${debitCents} - ${creditCents})`,
    })
    .from(journalLines)
    .leftJoin(reconciliationMarks, eq(reconciliationMarks.journalLineId, id))
    .where(
      and(
        sql`${id} IN (SELECT "value" FROM json_each(${lineIds}))`,
        // the sign keeps SQLite from walking through the whole account
        sql`+${journalLines.accountId} = ${accountId}`,
      ),
    )
})

/** One statement for all of them: there may be thousands. */
const insertMarks = preparedSql(
  (reconciliationId: Slot<string>, lineIds: Slot<string>) => sql`
    INSERT INTO ${reconciliationMarks} ("id", "journalLineId", "reconciliationId")
    SELECT new_id(), "value", ${reconciliationId} FROM json_each(${lineIds})`,
)

/** Accepts a statement if everything ever cleared on the account, with the selected lines, makes up its balance. */
export function reconcileBank(db: Db, input: ReconcileInput, actor: AuthenticatedUser): { id: string } {
  // An id sent twice is found only once by the query, so the count below would refuse it, and the
  // insert would mark its line twice.
  const lineIds = [...new Set(input.lineIds)]
  const selectedIds = JSON.stringify(lineIds)
  const statementDate = endOf(input.statementDate)
  const statementBalanceCents = toCents(input.statementBalance)
  return db.transaction(tx => {
    requireEnabled(tx)
    const accountId = reconciledAccountId(tx, input.account)
    const selected = mustExist(selectSelected.get(tx, accountId, selectedIds))
    // An id that doesn't exist at all is missing from the count as well, and gets the same
    // refusal.
    if (selected.found < lineIds.length) throw refusal(accountingMessages.lineOfOtherAccount)
    if (selected.cleared > 0) throw refusal(accountingMessages.lineReconciledAlready)
    // Both are ISO texts in UTC, so they compare as text. The statement date is the end of its
    // day, so lines of that day still pass.
    if (selected.lastDate !== null && selected.lastDate > statementDate)
      throw refusal(accountingMessages.lineAfterStatement)
    const latest = acceptedStatements(tx, accountId).limit(1).get()
    // After a statement of 800.00, a selected line of -50.00 and a balance of 750.00 give 75000 -
    // (80000 - 5000) = 0. Whole cents make the exact comparison with 0 possible.
    const difference = statementBalanceCents - (clearedCents(latest) + selected.cents)
    if (difference !== 0)
      throw refusal(accountingMessages.statementDiffers, { detail: fromCents(difference).toFixed(2) })

    const id = newId()
    const createdByUserId = storedUserId(actor)
    insertRow(tx, bankReconciliations, {
      id,
      accountId,
      statementDate,
      statementBalanceCents,
      createdByUserId,
    })
    insertMarks.run(tx, id, selectedIds)
    recordChange(tx, {
      actor,
      action: 'accounting.bank.reconcile',
      entity: 'BankReconciliation',
      entityId: id,
      newValue: { lines: input.lineIds.length },
    })
    return keepAnswer(tx, { id })
  })
}
