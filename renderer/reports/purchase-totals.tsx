import { formatMoney } from '#common/format-money.ts'
import type { PurchasesReport } from '#contract/money-reports.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { reports } from './report-labels.ts'
import { Summary, SummaryGrid } from './summary-grid.tsx'

export function PurchaseTotals({ report }: { readonly report: PurchasesReport }) {
  const t = useT()
  return (
    <SummaryGrid>
      <Summary label={t(common.purchases)} value={report.purchaseCount} />
      <Summary label={t(common.returns)} value={report.returnCount} />
      <Summary label={t(reports.purchaseTotal)} value={formatMoney(report.totalPurchases)} />
      <Summary label={t(reports.returnTotal)} value={formatMoney(report.totalReturns)} />
      <Summary label={t(common.paid)} value={formatMoney(report.totalPaid)} />
    </SummaryGrid>
  )
}
