/*
 * Condenses the books' balance sheet into a few named groups with an "other" in each section. It
 * is refused when the books are off or begin after the end that was asked for; otherwise
 * statements delivers the rows and totals, and the named groups are picked by their system
 * accounts. Each "other" is the total less the named groups, so a section adds up whichever
 * further accounts it has.
 */
import { fromCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import { refusal } from '#contract/domain-error.ts'
import { reportMessages } from '#contract/messages/report-messages.ts'
import type { BalanceSheetReport } from '#contract/money-reports.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import { type AccountingServices, readAccountingSettings, systemAccounts } from '#main/accounting/index.ts'
import type { Db } from '#main/runtime/index.ts'
import { parseRange } from '../period.ts'

/** What the shop has and owes at the end of the period. */
export async function balanceSheet(
  db: Db,
  { statements }: AccountingServices,
  query: ReportDateRangeQuery,
): Promise<BalanceSheetReport> {
  const { enabled, cutoverAt } = readAccountingSettings(db)
  if (!enabled) throw refusal(reportMessages.booksMissing)
  // Brought to the stored form, because the next check compares it with cutoverAt as text. An end
  // at cutoverAt itself passes, and from plays no part.
  const { to } = parseRange(query)
  // without the opening entry, the shop would seem to have nothing
  if (cutoverAt !== null && to < cutoverAt) throw refusal(reportMessages.booksBeganLater)
  const sheet = await statements.balanceSheet(to)
  const accounts = systemAccounts(db)
  const { assets, liabilities, equity, totalAssetsCents, totalLiabilitiesCents, totalEquityCents } = sheet
  // Looks only at the section it is given; a key without a row there adds 0.
  const sum = (rows: typeof assets, ...keys: string[]): number => {
    const ids = keys.map(key => accounts.get(key))
    return sumOf(
      rows.filter(({ accountId }) => ids.includes(accountId)),
      ({ amountCents }) => amountCents,
    )
  }
  const inventoryCents = sum(assets, 'inventory')
  const receivablesCents = sum(assets, 'receivables')
  const cashCents = sum(assets, 'cash', 'bank', 'card_clearing')
  const payablesCents = sum(liabilities, 'payables')
  // Relies on totalEquityCents including the current earnings. With 1000 in total, 300 of them
  // current and 200 retained, 500 are left as other.
  const retainedCents = sheet.currentEarningsCents + sum(equity, 'retained_earnings')
  return {
    ...query,
    asOf: query.to,
    assets: {
      inventory: fromCents(inventoryCents),
      receivables: fromCents(receivablesCents),
      cash: fromCents(cashCents),
      other: fromCents(totalAssetsCents - inventoryCents - receivablesCents - cashCents),
      total: fromCents(totalAssetsCents),
    },
    liabilities: {
      payables: fromCents(payablesCents),
      other: fromCents(totalLiabilitiesCents - payablesCents),
      total: fromCents(totalLiabilitiesCents),
    },
    equity: {
      retainedEarnings: fromCents(retainedCents),
      other: fromCents(totalEquityCents - retainedCents),
      total: fromCents(totalEquityCents),
    },
    totalLiabilitiesAndEquity: fromCents(totalLiabilitiesCents + totalEquityCents),
    isBalanced: sheet.balanced,
  }
}
