/*
 * Renders a finished balance sheet report: three headline figures, then one box each for assets,
 * liabilities and equity. The amounts, the totals and the verdict on whether the sheet balances
 * are taken from the report; nothing is added up here. Side frames a box and closes it with its
 * total, and Line prints a single row, for the entries as well as for that total.
 */
import type { ReactNode } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { BalanceSheetReport } from '#contract/money-reports.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { ScrollArea } from '#renderer/ui/scroll-area.tsx'
import { reports, terms } from './report-labels.ts'
import { Summary, SummaryGrid } from './summary-grid.tsx'
import { WithArabic } from './with-arabic.tsx'

/** What the shop has, what it owes, and what is left for its owner. */
export function BalanceSheet({ report }: { readonly report: BalanceSheetReport }) {
  const t = useT()
  // isBalanced changes just the colour and the mark of the note under equity; the sentence beside
  // them is the same in both cases.
  const { assets, liabilities, equity, isBalanced } = report
  // Translated up front because these words are joined into longer titles, which need plain
  // strings. Payables also names both the liabilities box and its first line.
  const [total, items, payables] = [t(common.total), t(reports.items), t(reports.payables)]
  return (
    <ScrollArea className="min-h-0 overflow-y-auto">
      <p className="px-3 pt-2.5 text-small text-quiet">
        {t(reports.balanceSheetHint)}
        {' · '}
        <bdi className="tabular-nums">{formatDateTime(report.asOf)}</bdi>
      </p>
      <SummaryGrid>
        <Summary label={`${items} — ${total}`} value={formatMoney(assets.total)} />
        <Summary label={`${payables} — ${total}`} value={formatMoney(liabilities.total)} />
        <Summary label={t(reports.retainedEarnings)} value={formatMoney(equity.retainedEarnings)} />
      </SummaryGrid>
      <div className="@container">
        <div className="grid gap-2.5 px-2.5 pb-2.5 @xl:grid-cols-3">
          <Side title={`${total} — ${items.toLowerCase()}`} total={assets.total}>
            <Line label={t(reports.valuation)} amount={assets.inventory} />
            <Line label={t(reports.receivables)} amount={assets.receivables} />
            <Line label={t(reports.cashOnHand)} amount={assets.cash} />
            <Line label={<WithArabic label={terms.otherAssets} />} amount={assets.other} />
          </Side>
          <Side title={payables} total={liabilities.total}>
            <Line label={payables} amount={liabilities.payables} />
            <Line label={<WithArabic label={terms.otherLiabilities} />} amount={liabilities.other} />
          </Side>
          <Side
            title={t(reports.retainedEarnings)}
            total={equity.total}
            note={
              <p className={`mt-1 text-small ${isBalanced ? 'text-good' : 'text-warn'}`}>
                {isBalanced ? '✓ ' : '⚠ '}
                {t(reports.balanceSheetHint)}
              </p>
            }
          >
            <Line label={t(reports.retainedEarnings)} amount={equity.retainedEarnings} />
            <Line label={<WithArabic label={terms.otherEquity} />} amount={equity.other} />
          </Side>
        </div>
      </div>
    </ScrollArea>
  )
}

interface SideProps {
  readonly title: string
  /**
   * Comes from the report and is not checked against the lines. A new kind of amount in the report
   * needs its own Line, or the box shows a total that its rows do not explain.
   */
  readonly total: number
  /**
   * Placed below the list, outside the dl, since it is not a pair of term and value.
   */
  readonly note?: ReactNode
  /** The lines above the total. */
  readonly children: ReactNode
}

/**
 * The dl defines the two columns, and its rows adopt them through subgrid. Children should
 * therefore be Line elements, or the amounts no longer line up.
 */
function Side({ title, total, note, children }: SideProps) {
  const t = useT()
  return (
    <section className="rounded-medium border px-3 py-2.5">
      <h2 className="mb-1 font-semibold">{title}</h2>
      <dl className="grid grid-cols-[1fr_auto] gap-x-4">
        {children}
        <Line label={t(common.total)} amount={total} className="mt-1 border-t font-semibold" />
      </dl>
      {note}
    </section>
  )
}

/**
 * One row of a box. The label may be an element, because some terms are rendered through
 * WithArabic.
 */
interface LineProps {
  readonly label: ReactNode
  /**
   * Undefined is printed as zero money, so an amount the report leaves out looks the same as a
   * real 0.
   */
  readonly amount: number | undefined
  /**
   * Replaces the default class instead of adding to it: the total row passes its own and so loses
   * the quiet colour.
   */
  readonly className?: string
}

/**
 * Spans both columns of the surrounding dl and reuses their tracks, which keeps amounts of
 * different lengths in one column. The bdi keeps a sign or currency mark with its number in
 * right-to-left text.
 */
const Line = ({ label, amount = 0, className = 'text-quiet' }: LineProps) => (
  <div className={`col-span-full grid grid-cols-subgrid items-baseline py-1.5 ${className}`}>
    <dt>{label}</dt>
    <dd className="text-right tabular-nums text-ink">
      <bdi>{formatMoney(amount)}</bdi>
    </dd>
  </div>
)
