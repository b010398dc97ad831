/*
 * Turns the debit and credit sums of accounts into trial balance rows and their totals.
 * `trialBalance` reads the sums of a period and hands them to `trialBalanceOf`, which works on
 * plain sums and needs no database.
 */
import { sumOf } from '#common/sum-of.ts'
import type { TrialBalance } from '#contract/accounting-statements.ts'
import type { Db } from '#main/runtime/index.ts'
import type { Period } from '../calendar.ts'
import { type AccountSums, accountSums, netCredit, netDebit } from './account-sums.ts'

/** The movements of the period, without opening balances. */
export async function trialBalance(db: Db, period: Period): Promise<TrialBalance> {
  const [accounts] = await db.readApart(accountSums(db, period))
  return trialBalanceOf(accounts)
}

export function trialBalanceOf(accounts: readonly AccountSums[]): TrialBalance {
  // An account whose debits equal its credits keeps its row, with both balances 0.
  const rows = accounts
    .filter(({ debitCents, creditCents }) => debitCents !== 0 || creditCents !== 0)
    .map(sums => {
      const { account, type, debitCents, creditCents } = sums
      // A negative net is cut to 0, so a net credit of 500 leaves the debit column at 0 and stands
      // in the credit column alone.
      const balanceDebitCents = Math.max(netDebit(sums), 0)
      const balanceCreditCents = Math.max(netCredit(sums), 0)
      return { ...account, type, debitCents, creditCents, balanceDebitCents, balanceCreditCents }
    })
  const totalDebitCents = sumOf(rows, row => row.balanceDebitCents)
  const totalCreditCents = sumOf(rows, row => row.balanceCreditCents)
  return { rows, totalDebitCents, totalCreditCents, balanced: totalDebitCents === totalCreditCents }
}
