/*
 * Draws a purchases report as five cards in a grid. The two counts go to their cards as they are,
 * while the three totals pass through formatMoney first. Nothing is loaded or kept here: the
 * report comes in ready, and the labels follow the language.
 */
import { formatMoney } from '#common/format-money.ts'
import type { PurchasesReport } from '#contract/money-reports.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { FigureCard } from '#renderer/ui/figure-card.tsx'
import { useT } from '#renderer/ui/language.ts'
import { reports } from './report-labels.ts'
import { SummaryGrid } from './summary-grid.tsx'

export function PurchaseTotals({ report }: { readonly report: PurchasesReport }) {
  const t = useT()
  return (
    <SummaryGrid>
      <FigureCard label={t(common.purchases)} value={report.purchaseCount} />
      <FigureCard label={t(common.returns)} value={report.returnCount} />
      <FigureCard label={t(reports.purchaseTotal)} value={formatMoney(report.totalPurchases)} />
      <FigureCard label={t(reports.returnTotal)} value={formatMoney(report.totalReturns)} />
      <FigureCard label={t(common.paid)} value={formatMoney(report.totalPaid)} />
    </SummaryGrid>
  )
}
