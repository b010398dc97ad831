/*
 * Turns the answer for a trial balance into a statement with one sheet, a row for each row of the
 * answer and a footer of totals.
 */
import type { TrialBalance } from '#contract/accounting-statements.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import { accountName, type Translate } from '../names.ts'
import { periodText } from '../period.ts'
import { amounts, amountsOrBlank, columnsOf, type Statement } from './statement.ts'

/**
 * A side of 0 cents is left blank in a row but written out in the footer. The null in the footer
 * holds the place of the name, so that the totals fall under debit and credit.
 */
export const trialBalance = (trial: TrialBalance, asked: Filter, t: Translate): Statement => ({
  title: t(accounting.tabTrial),
  subtitle: periodText(asked, t),
  fileName: 'trial-balance',
  isBalanced: trial.balanced,
  sheets: [
    {
      columns: columnsOf(t, [accounting.code, common.name], [accounting.debit, accounting.credit]),
      rows: trial.rows.map(row => ({
        cells: [
          row.code,
          accountName(row, t),
          ...amountsOrBlank(row.balanceDebitCents, row.balanceCreditCents),
        ],
      })),
      footer: [t(common.total), null, ...amounts(trial.totalDebitCents, trial.totalCreditCents)],
    },
  ],
})
