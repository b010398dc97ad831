/*
 * Draws the summary card of the current ticket: whom it is for, the discount on the whole sale,
 * the parts of the total, and the total itself above the buttons. The amounts come in as `totals`,
 * already worked out and in cents. The labels and the entered discount are read from the register
 * store, each with its own selector. A new discount goes straight to the store, so the amounts
 * change only when the parent passes new totals.
 */
import { type ReactNode, useId } from 'react'
import type { CartTotals } from '#common/cart-totals.ts'
import { fromBasisPoints, fromCents } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import { sumOf } from '#common/sum-of.ts'
import { STANDARD_VAT_BPS } from '#common/vat.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { registerStore } from '../cart/register-store.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { LargeAmount } from '../payment/large-amount.tsx'
import { DiscountField } from './cart-fields.tsx'
import { register, vatIncluded } from './register-labels.ts'

interface SummaryPanelProps {
  readonly totals: CartTotals
  /**
   * When false, only the field is left out: a discount that the cart already has still counts in
   * the amounts shown.
   */
  readonly mayDiscount: boolean
  readonly buyer: ReactNode
  /** The buttons under the total. */
  readonly children: ReactNode
}

/** Beside the cart. Its foot, with the total and the buttons, always shows. */
export function SummaryPanel({ totals, mayDiscount, buyer, children }: SummaryPanelProps) {
  const t = useT()
  const discountId = useId()
  const isResumed = useRegisterStore(cart => cart.activeSaleId !== null)
  const orderLabel = useRegisterStore(cart => cart.orderLabel)
  const customerName = useRegisterStore(cart => cart.customerName)
  const saleDiscount = useRegisterStore(cart => cart.saleDiscount)
  // The label has room for one rate, and the first taxed line gives it: with lines at 0 and 1500
  // basis points, it is 1500. A cart that is empty or wholly untaxed falls back to the standard
  // rate.
  const rateBps = totals.lines.find(line => line.taxRateBps > 0)?.taxRateBps ?? STANDARD_VAT_BPS
  // `as const` keeps each pair a tuple, so that the list below gets a label and a number, not a
  // union of the two.
  const parts = [
    [common.subtotal, totals.subtotalCents],
    [common.discount, totals.discountCents],
    [vatIncluded(fromBasisPoints(rateBps)), totals.taxCents],
  ] as const
  // The discount field takes as its price what the lines' own discounts leave of the subtotal: of
  // 10000 cents with 1500 off the lines, 8500.
  return (
    <Card className="flex min-h-0 shrink-0 flex-col md:w-74 xl:w-88">
      <div className="flex min-h-0 grow flex-col gap-2.5 overflow-y-auto px-4 py-3">
        <div className="flex items-center justify-between gap-2">
          <h2 className="text-large font-semibold">{t(register.ticketSummary)}</h2>
          {isResumed && <Badge tone="accent">{t(register.resumedTicket)}</Badge>}
        </div>
        {orderLabel && (
          <p className="text-large font-semibold wrap-anywhere">
            <bdi>{orderLabel}</bdi>
          </p>
        )}
        {customerName && (
          <p className="wrap-anywhere">
            <span className="text-quiet">{t(register.customerPrefix)}</span>{' '}
            <bdi className="font-medium">{customerName}</bdi>
          </p>
        )}
        <div className="flex grow flex-col gap-2.5">{buyer}</div>
        {mayDiscount && (
          <div className="grid grid-cols-[1fr_6.5rem] items-center gap-3">
            <label htmlFor={discountId}>{t(register.saleDiscount)}</label>
            <DiscountField
              id={discountId}
              className="h-8! rtl:text-left"
              value={saleDiscount}
              price={fromCents(totals.subtotalCents - sumOf(totals.lines, line => line.discountCents))}
              onValueChange={registerStore.getState().setSaleDiscount}
            />
          </div>
        )}
        <dl>
          {parts.map(([label, cents]) => (
            <div key={label.en} className="flex justify-between gap-3">
              <dt className="text-quiet">{t(label)}</dt>
              <dd className="font-medium tabular-nums">{formatMoney(fromCents(cents))}</dd>
            </div>
          ))}
        </dl>
      </div>
      <div className="flex shrink-0 flex-col gap-2 border-t px-4 pt-2.5 pb-4">
        <LargeAmount label={t(common.total)} amount={fromCents(totals.totalCents)} />
        {children}
      </div>
    </Card>
  )
}
