/*
 * Builds the balance sheet from the sums of all accounts up to a moment. Revenue and expenses have
 * no rows of their own: their difference is added to equity as current earnings, without which the
 * two sides wouldn't meet.
 */
import { sumOf } from '#common/sum-of.ts'
import type { AccountType } from '#contract/accounting-results.ts'
import type { BalanceSheet } from '#contract/accounting-statements.ts'
import type { Db } from '#main/runtime/index.ts'
import { accountSums, balanceOf } from './account-sums.ts'

/** What the shop has and owes at a moment, or after all entries. */
export async function balanceSheet(db: Db, asOf?: string): Promise<BalanceSheet> {
  const [accounts] = await db.readApart(accountSums(db, { to: asOf }))
  // Accounts at zero are left out; negative balances stay and reduce the total.
  const rowsOf = (type: AccountType) =>
    accounts
      .filter(sums => sums.type === type)
      .map(sums => ({ ...sums.account, amountCents: balanceOf(sums) }))
      .filter(({ amountCents }) => amountCents !== 0)
  const totalOf = (rows: BalanceSheet['assets']) => sumOf(rows, ({ amountCents }) => amountCents)

  const [assets, liabilities, equity] = [rowsOf('asset'), rowsOf('liability'), rowsOf('equity')]
  // a closed year has moved its profit into retained earnings
  const currentEarningsCents = totalOf(rowsOf('revenue')) - totalOf(rowsOf('expense'))
  const totalAssetsCents = totalOf(assets)
  const totalLiabilitiesCents = totalOf(liabilities)
  // With liabilities of 300, equity of 500, revenue of 400 and expenses of 200, this is 700, and
  // assets of 1,000 balance.
  const totalEquityCents = totalOf(equity) + currentEarningsCents
  return {
    assets,
    liabilities,
    equity,
    currentEarningsCents,
    totalAssetsCents,
    totalLiabilitiesCents,
    totalEquityCents,
    balanced: totalAssetsCents === totalLiabilitiesCents + totalEquityCents,
  }
}
