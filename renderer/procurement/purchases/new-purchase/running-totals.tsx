/*
 * Lays the totals out as a row of labelled figures, and turns cents into money text only at this
 * point. Subtotal, tax and total keep their places even without totals, while the discount and the
 * extra costs appear only above zero.
 */
import { fromCents } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import type { PurchaseTotals } from '#common/purchase-totals.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { newPurchase } from './new-purchase-labels.ts'

/** The figures to compare with the paper. Dashes while an entry can't be priced. */
export function RunningTotals({ totals }: { readonly totals: PurchaseTotals | undefined }) {
  const t = useT()
  // Only undefined gives a dash; 0 cents are an amount and are shown as one.
  const figure = (label: Label, cents: number | undefined, className = '') => (
    <div>
      <dt className="text-tiny whitespace-nowrap text-quiet">{t(label)}</dt>
      <dd className={`font-semibold tabular-nums ${className}`}>
        {cents === undefined ? '—' : formatMoney(fromCents(cents))}
      </dd>
    </div>
  )
  // Costs and their tax share one figure: 1000 and 150 cents show as 1150. Without totals the 0
  // hides it.
  const extraCents = totals ? totals.additionalCostCents + totals.additionalTaxCents : 0
  return (
    <dl className="flex flex-wrap items-baseline gap-x-6 gap-y-1">
      {figure(common.subtotal, totals?.subtotalCents)}
      {totals && totals.discountCents > 0 && figure(common.discount, totals.discountCents)}
      {figure(common.tax, totals?.taxCents)}
      {extraCents > 0 && figure(newPurchase.extraCosts, extraCents)}
      {figure(common.total, totals?.totalCents, 'text-large text-accent-text')}
    </dl>
  )
}
