/*
 * Shows the summary figures of purchases in two forms: a strip of compact cards and a scrolling
 * report made of two panels. Both take a PurchaseReportSummary as a prop and fetch nothing
 * themselves; the cards accept a report that hasn't arrived, the panels need a loaded one. Counts
 * go through String and amounts through formatMoney first, so a card or panel receives finished
 * text. Labels stay language pairs until useT turns them into text at rendering.
 */
import { formatMoney } from '#common/format-money.ts'
import type { PurchaseReportSummary } from '#contract/purchases.ts'
import { returnsLabels } from '#renderer/returns/returns-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { FigureCard } from '#renderer/ui/figure-card.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { ScrollArea } from '#renderer/ui/scroll-area.tsx'
import { purchases } from '../purchase-labels.ts'

/** About all documents, whatever the search. Dashes until the report arrives, so that the page doesn't jump. */
export function PurchaseFigures({ report }: { readonly report: PurchaseReportSummary | undefined }) {
  const t = useT()
  // The test is on the report and not on the figure, so a loaded count of 0 reads "0" and not a
  // dash.
  const card = (label: Label, figure: keyof PurchaseReportSummary, format: (value: number) => string) => (
    <FigureCard isCompact label={t(label)} value={report ? format(report[figure]) : '—'} />
  )
  return (
    <div className="flex flex-wrap gap-2 *:grow">
      {card(purchases.title, 'purchaseCount', String)}
      {card(common.returns, 'returnCount', String)}
      {card(purchases.purchaseTotal, 'totalPurchases', formatMoney)}
      {card(purchases.returnsTotal, 'totalReturns', formatMoney)}
      {card(common.paid, 'totalPaid', formatMoney)}
      {card(common.outstanding, 'totalOutstanding', formatMoney)}
    </div>
  )
}

/**
 * Net purchases isn't a field of the report but is worked out here, before formatting: purchases
 * of 1000 and returns of 150 give 850.
 */
export const PurchaseReport = ({ report }: { readonly report: PurchaseReportSummary }) => (
  <ScrollArea className="grid content-start gap-x-6 overflow-y-auto sm:grid-cols-2">
    <ReportPanel
      title={purchases.reportPurchaseActivity}
      lines={[
        [purchases.completedPurchases, String(report.purchaseCount)],
        [returnsLabels.purchaseReturns, String(report.returnCount)],
        [purchases.grossPurchases, formatMoney(report.totalPurchases)],
        [purchases.returnValue, formatMoney(report.totalReturns)],
      ]}
    />
    <ReportPanel
      title={purchases.reportSupplierBalances}
      lines={[
        [purchases.totalPaid, formatMoney(report.totalPaid)],
        [purchases.outstandingDebt, formatMoney(report.totalOutstanding)],
        [purchases.netPurchases, formatMoney(report.totalPurchases - report.totalReturns)],
      ]}
    />
  </ScrollArea>
)

interface ReportPanelProps {
  readonly title: Label
  /**
   * The panel uses the label's English text as the React key, so two lines of one panel must not
   * share it.
   */
  readonly lines: readonly (readonly [label: Label, value: string])[]
}

function ReportPanel({ title, lines }: ReportPanelProps) {
  const t = useT()
  return (
    <section className="px-4 pt-3 pb-1">
      <h2 className="text-large font-semibold">{t(title)}</h2>
      <dl className="divide-y">
        {lines.map(([label, value]) => (
          <div key={label.en} className="flex justify-between gap-4 py-2.5">
            <dt className="text-quiet">{t(label)}</dt>
            <dd className="font-semibold tabular-nums">
              <bdi>{value}</bdi>
            </dd>
          </div>
        ))}
      </dl>
    </section>
  )
}
