import { desc, eq } from 'drizzle-orm'
import type { ReconAccount } from '#contract/bank-reconciliation.ts'
import { notFound } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import type { Reader } from '#main/runtime/index.ts'
import { systemAccounts } from '../journal/books.ts'
import { bankReconciliations } from '../tables.ts'

/** The accepted statements of an account, the latest first. */
export const acceptedStatements = (db: Reader, accountId: string) => {
  const { id, statementDate, statementBalanceCents, createdAt, seq } = bankReconciliations
  return db
    .select({ id, statementDate, statementBalanceCents, createdAt })
    .from(bankReconciliations)
    .where(eq(bankReconciliations.accountId, accountId))
    .orderBy(desc(seq))
}

/**
 * The sum of all lines that were ever cleared on the account: a statement is accepted only if that is its balance, so
 * the latest one tells it.
 */
export const clearedCents = (latest: { statementBalanceCents: number } | undefined): number =>
  latest?.statementBalanceCents ?? 0

export function reconciledAccountId(db: Reader, account: ReconAccount): string {
  const id = systemAccounts(db).get(account)
  if (id === undefined) throw notFound(accountingMessages.accountUnknown)
  return id
}
