/*
 * Lists revenue, expenses and profit for each cost centre over a period. The profit is taken from
 * the answer, not worked out here, and the sheet has no footer.
 */
import type { CostCenterReport } from '#contract/accounting-statements.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import { centerText, type Translate } from '../names.ts'
import { periodText } from '../period.ts'
import { amounts, columnsOf, type Statement } from './statement.ts'

/**
 * A row with a null id stands for no cost centre and gets a label in place of a code and name.
 */
export const centerReport = ({ rows }: CostCenterReport, asked: Filter, t: Translate): Statement => ({
  title: t(accounting.repCenters),
  subtitle: periodText(asked, t),
  fileName: 'cost-centres',
  sheets: [
    {
      columns: columnsOf(t, [accounting.costCenter], [common.revenue, accounting.expenses, common.profit]),
      rows: rows.map(row => ({
        cells: [
          row.id === null ? t(accounting.centerNone) : centerText(row),
          ...amounts(row.revenueCents, row.expenseCents, row.profitCents),
        ],
      })),
    },
  ],
})
