/*
 * Shows a profit report as headline figures above a table of products. Between them stand two
 * optional notices, one on when the books began and one on a difference from the ledger. Costs and
 * profits go through Figure, which prints a warning instead of money when the amount is not known,
 * while revenue is formatted directly. With no rows, a short text takes the place of the table.
 */
import { useMemo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { ProfitReport } from '#contract/reports.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { fill, type Label, useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { BooksBegan } from './books-began.tsx'
import { reports, terms } from './report-labels.ts'
import { Summary, SummaryGrid } from './summary-grid.tsx'
import { WithArabic } from './with-arabic.tsx'

/** What the shop earned, and with which products. */
export function IncomeStatement({ report }: { readonly report: ProfitReport }) {
  const t = useT()
  // Rebuilt when the translation function changes, so that the headings follow the language.
  const columns = useMemo(() => productColumns(t), [t])
  // The product id becomes the row's id, which assumes that a product occurs once in the report.
  const rows = useMemo(() => report.rows.map(row => ({ ...row, id: row.productId })), [report])
  // Missing expenses and income count as 0 and are shown as money. The difference gets no default,
  // as both a missing value and 0 mean no notice; a negative one does show it.
  const { operatingExpenses = 0, otherIncome = 0, reconciliationDifference } = report
  return (
    <>
      <SummaryGrid>
        <Summary label={t(common.revenue)} value={formatMoney(report.totalRevenue)} />
        <Summary label={t(common.cost)} value={<Figure amount={report.totalCost} />} />
        <Summary
          label={<WithArabic label={terms.grossProfit} />}
          value={<Figure amount={report.totalProfit} />}
        />
        <Summary
          label={<WithArabic label={terms.operatingExpenses} />}
          value={formatMoney(operatingExpenses)}
        />
        <Summary label={<WithArabic label={terms.otherIncome} />} value={formatMoney(otherIncome)} />
        <Summary
          label={<WithArabic label={terms.netIncome} />}
          value={<Figure amount={report.netIncome} />}
        />
      </SummaryGrid>
      {report.booksBeganAt && (
        <div className="px-3 pb-2.5">
          <BooksBegan at={report.booksBeganAt} />
        </div>
      )}
      {reconciliationDifference ? (
        <div className="px-2.5 pb-2.5">
          <Alert>
            <WithArabic isStacked label={ledgerDiffers(reconciliationDifference)} />
          </Alert>
        </div>
      ) : null}
      {rows.length > 0 ? (
        <RecordTable
          rowHeight={40}
          minWidth={744}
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

/**
 * Fills the amount into both languages, because WithArabic takes a whole label rather than a
 * translated string.
 */
function ledgerDiffers(amount: number): Label {
  // The invisible marks isolate the amount as left-to-right text, so its sign and digits keep
  // their order within the Arabic sentence.
  const total = `\u2066${formatMoney(amount)}\u2069`
  return { en: fill(terms.ledgerDiffers.en, { total }), ar: fill(terms.ledgerDiffers.ar, { total }) }
}

/** Without the cost of every item sold, there is no profit either. */
const Figure = ({ amount }: { readonly amount: number | null | undefined }) =>
  typeof amount === 'number' ? (
    formatMoney(amount)
  ) : (
    <span className="text-small leading-tight font-normal text-warn">
      <WithArabic isStacked label={terms.incomplete} />
    </span>
  )

/**
 * A function, since the titles need the current language. Cost and profit are wider than revenue,
 * 168 against 112, as they may have to hold the two-part warning for an incomplete figure. A cost
 * of 0 is a known amount and is printed as money; null or undefined gives the warning. The product
 * column has no width of its own and takes what the others leave.
 */
const productColumns = (
  t: (label: Label) => string,
): Column<ProfitReport['rows'][number] & { id: string }>[] => [
  { title: t(common.sku), kind: 'code', width: '14%', cell: ({ productSku }) => productSku },
  { title: t(common.product), cell: ({ productName }) => productName },
  { title: t(reports.quantityNet), kind: 'quantity', width: 94, cell: ({ quantityNet }) => quantityNet },
  { title: t(common.revenue), kind: 'money', width: 112, cell: ({ revenue }) => formatMoney(revenue) },
  { title: t(common.cost), kind: 'money', width: 168, cell: ({ cost }) => <Figure amount={cost} /> },
  { title: t(common.profit), kind: 'money', width: 168, cell: ({ profit }) => <Figure amount={profit} /> },
]
