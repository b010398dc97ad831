/*
 * Keeps one budget per period, a year with a month, where month 0 is the default. Both functions
 * find the period through the same condition, so a write and the read after it concern the same
 * rows. setBudget checks the lines before it deletes anything, then inserts, logs and reads back
 * in one transaction, so a refusal leaves the old budget as it was.
 */
import { and, asc, eq } from 'drizzle-orm'
import { toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { BudgetQuery, SetBudgetInput } from '#contract/accounting-budgets.ts'
import type { BudgetLine } from '#contract/accounting-results.ts'
import { refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { recordChange } from '#main/access/index.ts'
import { type Db, findRow, insertRow, type Reader } from '#main/runtime/index.ts'
import { accounts, budgets } from '../tables.ts'

/**
 * A left-out month counts as 0: { year: 2027 } and { year: 2027, month: 0 } find the same rows,
 * and month 3 stays apart from both.
 */
const ofPeriod = ({ year, month = 0 }: BudgetQuery) => and(eq(budgets.year, year), eq(budgets.month, month))

export const readBudget = (db: Reader, period: BudgetQuery): BudgetLine[] =>
  db
    .select({ accountId: budgets.accountId, amountCents: budgets.amountCents })
    .from(budgets)
    .where(ofPeriod(period))
    .orderBy(asc(budgets.seq))
    .all()

/** Replaces the budget of the period. An account that is left out, or is given nothing, has none. */
export function setBudget(db: Db, input: SetBudgetInput, actor: AuthenticatedUser): BudgetLine[] {
  const { year, month = 0, lines } = input
  return db.transaction(tx => {
    // Lines for 4100 and 4100 make a set of 1 against 2 lines, which is refused.
    if (new Set(lines.map(line => line.accountId)).size < lines.length)
      throw refusal(accountingMessages.budgetAccountRepeated)
    const types = lines.map(({ accountId }) => findRow(tx, accounts, accountId)?.type)
    // Has to come before the type check, which would also match undefined and give the wrong
    // message.
    if (types.includes(undefined)) throw refusal(accountingMessages.budgetAccountUnknown)
    if (types.some(type => type !== 'revenue' && type !== 'expense'))
      throw refusal(accountingMessages.budgetAccountOfOtherType)

    tx.delete(budgets).where(ofPeriod(input)).run()
    for (const { accountId, amount } of lines) {
      const amountCents = toCents(amount)
      // 900 is stored as 90000 cents, while 0 leaves no row, though its account was checked like
      // the others.
      if (amountCents > 0) insertRow(tx, budgets, { year, month, accountId, amountCents })
    }
    recordChange(tx, {
      actor,
      action: 'accounting.budget.set',
      entity: 'Budget',
      entityId: String(year),
      newValue: { lines: lines.length },
    })
    return readBudget(tx, input)
  })
}
