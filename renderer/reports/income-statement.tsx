import { useMemo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { ProfitReport } from '#contract/reports.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { Arabic } from '#renderer/ui/own-direction.tsx'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { arabicTexts, reports } from './report-labels.ts'
import { Summary, SummaryGrid } from './summary-grid.tsx'

/** What the shop earned, and with which products. */
export function IncomeStatement({ report }: { readonly report: ProfitReport }) {
  const t = useT()
  const columns = useMemo(() => productColumns(t), [t])
  const rows = useMemo(() => report.rows.map(row => ({ ...row, id: row.productId })), [report])
  const { operatingExpenses = 0, otherIncome = 0, reconciliationDifference } = report
  return (
    <>
      <SummaryGrid>
        <Summary label={t(common.revenue)} value={formatMoney(report.totalRevenue)} />
        <Summary label={t(common.cost)} value={<Figure amount={report.totalCost} />} />
        <Summary
          label={<Arabic>{arabicTexts.grossProfit}</Arabic>}
          value={<Figure amount={report.totalProfit} />}
        />
        <Summary
          label={<Arabic>{arabicTexts.operatingExpenses}</Arabic>}
          value={formatMoney(operatingExpenses)}
        />
        <Summary label={<Arabic>{arabicTexts.otherIncome}</Arabic>} value={formatMoney(otherIncome)} />
        <Summary
          label={<Arabic>{arabicTexts.netIncome}</Arabic>}
          value={<Figure amount={report.netIncome} />}
        />
      </SummaryGrid>
      {reconciliationDifference ? (
        <div className="px-2.5 pb-2.5">
          <Alert>
            <Arabic>
              {arabicTexts.ledgerDiffers}
              <bdi dir="ltr">{formatMoney(reconciliationDifference)}</bdi>
              {arabicTexts.reviewPosting}
            </Arabic>
          </Alert>
        </div>
      ) : null}
      {rows.length > 0 ? (
        <RecordTable
          rowHeight={40}
          minWidth={700}
          className="rounded-t-none border-t"
          columns={columns}
          rows={rows}
        />
      ) : (
        <p className="m-auto p-6 text-quiet">{t(reports.noSales)}</p>
      )}
    </>
  )
}

/** Without the cost of every item sold, there is no profit either. */
const Figure = ({ amount }: { readonly amount: number | null | undefined }) =>
  typeof amount === 'number' ? (
    formatMoney(amount)
  ) : (
    <span className="text-small font-normal text-warn">
      <Arabic>{arabicTexts.incomplete}</Arabic>
    </span>
  )

const productColumns = (
  t: (label: Label) => string,
): Column<ProfitReport['rows'][number] & { id: string }>[] => [
  { title: t(common.sku), kind: 'code', width: '14%', cell: ({ productSku }) => productSku },
  { title: t(common.product), cell: ({ productName }) => productName },
  { title: t(reports.quantityNet), kind: 'quantity', width: 94, cell: ({ quantityNet }) => quantityNet },
  { title: t(common.revenue), kind: 'money', width: 112, cell: ({ revenue }) => formatMoney(revenue) },
  { title: t(common.cost), kind: 'money', width: 146, cell: ({ cost }) => <Figure amount={cost} /> },
  { title: t(common.profit), kind: 'money', width: 146, cell: ({ profit }) => <Figure amount={profit} /> },
]
