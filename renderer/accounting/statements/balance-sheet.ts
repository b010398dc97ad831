/*
 * Lays out the balance sheet as three sheets of the same shape: assets, liabilities and equity.
 * Totals and the verdict on whether the sheet balances are taken from the answer; nothing is added
 * up here. The current earnings are no account in the list, so they join the equity sheet as a row
 * of their own.
 */
import type { BalanceSheet, BalanceSheetRow } from '#contract/accounting-statements.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import { codeAndName, type Translate } from '../names.ts'
import { asOfText } from '../period.ts'
import { amounts, columnsOf, type Sheet, type Statement } from './statement.ts'

export function balanceSheet(balance: BalanceSheet, asked: Filter, t: Translate): Statement {
  // The rows and the total come in separately, so a caller must pass the total that belongs to
  // those accounts.
  const sheet = (heading: Label, accounts: readonly BalanceSheetRow[], totalCents: number): Sheet => ({
    heading: t(heading),
    columns: columnsOf(t, [accounting.account], [common.amount]),
    rows: accounts.map(row => ({ cells: [codeAndName(row, t), ...amounts(row.amountCents)] })),
    footer: [t(common.total), ...amounts(totalCents)],
  })
  const equity = sheet(accounting.equity, balance.equity, balance.totalEquityCents)
  // Placed after the equity accounts. Adding this row doesn't change the footer, which stays
  // totalEquityCents.
  const earnings = { cells: [t(accounting.currentEarnings), ...amounts(balance.currentEarningsCents)] }
  return {
    title: t(accounting.repBalance),
    subtitle: asOfText(asked, t),
    fileName: 'balance-sheet',
    isBalanced: balance.balanced,
    sheets: [
      sheet(accounting.assets, balance.assets, balance.totalAssetsCents),
      sheet(accounting.liabilities, balance.liabilities, balance.totalLiabilitiesCents),
      { ...equity, rows: [...equity.rows, earnings] },
    ],
  }
}
