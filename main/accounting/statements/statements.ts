/*
 * Gathers the reports into one object and ties them to the database and the posting passes. A call
 * first waits for pending postings and then runs the report's own query, so callers needn't bring
 * the books up to date themselves.
 */
import type { Db } from '#main/runtime/index.ts'
import type { PostingPasses } from '../posting/posting-passes.ts'
import { accountLedger } from './account-ledger.ts'
import { aging } from './aging.ts'
import { balanceSheet } from './balance-sheet.ts'
import { budgetVsActual } from './budget-report.ts'
import { cashFlow } from './cash-flow.ts'
import { costCenterReport } from './cost-center-report.ts'
import { incomeStatement } from './income-statement.ts'
import { integrity } from './integrity.ts'
import { trialBalance } from './trial-balance.ts'
import { vatReturn } from './vat-return.ts'

export type Statements = ReturnType<typeof createStatements>

/** What is read from the books. Whatever has happened in the shop until now is posted first. */
export function createStatements(db: Db, passes: PostingPasses) {
  // Wraps a report so that callers no longer pass the database, while its other arguments and its
  // result keep their types.
  const posted =
    <Args extends unknown[], Result>(read: (db: Db, ...args: Args) => Promise<Result>) =>
    async (...args: Args): Promise<Result> => {
      // If posting fails the report isn't read, and the caller gets the error.
      await passes.postPending()
      return read(db, ...args)
    }
  return {
    trialBalance: posted(trialBalance),
    accountLedger: posted(accountLedger),
    // Not wrapped, because it does its own posting and may have to repeat it between readings.
    integrity: () => integrity(db, passes),
    incomeStatement: posted(incomeStatement),
    balanceSheet: posted(balanceSheet),
    vatReturn: posted(vatReturn),
    aging: posted(aging),
    cashFlow: posted(cashFlow),
    costCenterReport: posted(costCenterReport),
    budgetVsActual: posted(budgetVsActual),
  }
}
