/*
 * Gathers what is needed to reconcile an account: its book balance, its cleared balance, the lines
 * still open up to a date, and the latest statements. Pending postings are made first, then three
 * queries are read together. The cleared balance is not summed from lines but taken from the
 * latest statement.
 */
import { and, asc, eq, lte, notExists, type SQL, sql } from 'drizzle-orm'
import type { ReconciliationView } from '#contract/accounting-results.ts'
import type { ReconViewQuery } from '#contract/bank-reconciliation.ts'
import type { MayBePacked } from '#contract/channel.ts'
import { type Db, packed } from '#main/runtime/index.ts'
import { endOf } from '../calendar.ts'
import type { PostingPasses } from '../posting/posting-passes.ts'
import { journalEntries, journalLines, reconciliationMarks } from '../tables.ts'
import { acceptedStatements, clearedCents, reconciledAccountId } from './statements.ts'

const MAX_STATEMENTS = 20

/** What the bank's next statement can show, beside the balances. The book balance takes no notice of its date. */
export async function reconciliationView(
  db: Db,
  passes: PostingPasses,
  { account, statementDate }: ReconViewQuery,
): Promise<MayBePacked<ReconciliationView>> {
  // Has to come before the reads, or a sale made just now would be missing from both the open
  // lines and the book balance.
  await passes.postPending()
  const accountId = reconciledAccountId(db, account)
  const isOnAccount = eq(journalLines.accountId, accountId)
  // Money coming into the account is positive, money leaving it negative.
  const amountCents: SQL<number> = sql`${journalLines.debitCents} - ${journalLines.creditCents}`
  // Refers to the journal line of the query around it, so it can't run by itself. A line is open
  // as long as no such mark exists.
  const mark = db
    .select({ id: reconciliationMarks.id })
    .from(reconciliationMarks)
    .where(eq(reconciliationMarks.journalLineId, journalLines.id))
  const [balances, open, history] = await db.readApart(
    db
      .select({ cents: sql<number>`ifnull(sum(${amountCents}), 0)` })
      .from(journalLines)
      .where(isOnAccount),
    packed(
      db
        .select({
          lineId: journalLines.id,
          entryNumber: journalEntries.number,
          date: journalLines.entryDate,
          description: journalEntries.description,
          sourceType: journalEntries.sourceType,
          amountCents,
        })
        .from(journalLines)
        .innerJoin(journalEntries, eq(journalEntries.id, journalLines.entryId))
        .where(and(isOnAccount, lte(journalLines.entryDate, endOf(statementDate)), notExists(mark)))
        .orderBy(asc(journalLines.entryDate), asc(journalEntries.number), asc(journalLines.seq)),
    ),
    acceptedStatements(db, accountId).limit(MAX_STATEMENTS),
  )
  // The history starts with the latest statement, so cutting it off at MAX_STATEMENTS doesn't
  // change the cleared balance.
  return {
    bookBalanceCents: balances[0]?.cents ?? 0,
    clearedBalanceCents: clearedCents(history[0]),
    open,
    history,
  }
}
