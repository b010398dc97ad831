/*
 * Closes the cart column with the last sale, notes on the current ticket, the total and the
 * buttons to pay or clear. Cart facts such as the label and discount are read from the store,
 * while the total, permissions and handlers come from the parent. Paying and clearing are only
 * reported upwards; nothing here changes the cart.
 */
import { LoaderCircle } from 'lucide-react'
import { formatMoney } from '#common/format-money.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { useRegisterStore } from '#renderer/sales/cart/use-register-store.ts'
import { LargeAmount } from '#renderer/sales/payment/large-amount.tsx'
import { type LastSaleActions, LastSaleBox } from '#renderer/sales/payment/last-sale-box.tsx'
import { TicketEnd } from '#renderer/sales/payment/ticket-end.tsx'
import { TicketNotice } from '#renderer/sales/payment/ticket-notice.tsx'
import { register } from '#renderer/sales/register/register-labels.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { cafeRegister } from './cafe-register-labels.ts'

interface OrderFootProps {
  /**
   * Shown as given: the discount line above it is informative and is not subtracted here.
   */
  readonly total: number
  readonly orderTag: string
  /**
   * Undefined leaves the box out. A sale without an invoice number shows a dash in its place.
   */
  readonly lastSale: SafeSaleSummary | undefined
  readonly lastSaleActions: LastSaleActions
  /**
   * One of two conditions for the pay button; the other is that the cart has lines.
   */
  readonly mayPay: boolean
  /** A tapped item is slow to come. */
  readonly isWaiting: boolean
  readonly onPay: () => void
  /** The cart is cleared by the next press. */
  readonly isClearing: boolean
  /**
   * Called on every press, the first as well as the confirming one. The parent has to tell them
   * apart and set isClearing, which here only changes the button's look and label.
   */
  readonly onClear: () => void
}

/** The foot of the cart, which always shows. */
export function OrderFoot(props: OrderFootProps) {
  const t = useT()
  // While isWaiting is set, the pay button gains a spinner but is not disabled by it; a parent
  // that wants to hold back payment must do so through mayPay or onPay.
  const { total, orderTag, lastSale, lastSaleActions, mayPay, isWaiting, onPay, isClearing, onClear } = props
  // Selects a boolean, not the lines, so a changed quantity or a further line does not by itself
  // render the foot again; only the switch between empty and filled does.
  const hasLines = useRegisterStore(cart => cart.lines.length > 0)
  // A resumed sale keeps the clear button enabled even with an empty cart.
  const isResumed = useRegisterStore(cart => cart.activeSaleId !== null)
  const orderLabel = useRegisterStore(cart => cart.orderLabel)
  const saleDiscount = useRegisterStore(cart => cart.saleDiscount)
  return (
    <div className="flex shrink-0 flex-col gap-1.5 border-t px-3 pt-2 pb-3">
      {lastSale && (
        <LastSaleBox
          saleId={lastSale.id}
          change={lastSale.change}
          // in a short window the next order needs the room
          className={classes(
            'px-2! *:last:w-full [&_button]:h-11 [&_button]:grow [&_button]:px-1.5',
            hasLines && '[@media(max-height:45rem)]:hidden',
          )}
          {...lastSaleActions}
        >
          {t(cafeRegister.invoiceCreated)}{' '}
          <bdi className="font-semibold whitespace-nowrap">{lastSale.invoiceNumber ?? '—'}</bdi>
        </LastSaleBox>
      )}
      {(isResumed || orderLabel) && (
        <p className="flex flex-wrap items-center gap-x-2 gap-y-1 text-large font-semibold wrap-anywhere">
          {isResumed && <Badge tone="warn">{t(register.resumedTicket)}</Badge>}
          <bdi>{orderLabel}</bdi>
        </p>
      )}
      {saleDiscount > 0 && (
        <p className="flex justify-between gap-3 text-quiet">
          {t(common.discount)}
          <span className="tabular-nums">{formatMoney(saleDiscount)}</span>
        </p>
      )}
      <LargeAmount label={t(common.total)} amount={total}>
        {hasLines && (
          <Badge tone="accent" className="min-w-0 max-w-fit flex-1">
            <bdi dir="ltr" className="truncate">
              {orderTag}
            </bdi>
          </Badge>
        )}
      </LargeAmount>
      <TicketNotice />
      <TicketEnd hasKitchen />
      <div className="flex gap-2 *:h-12">
        <Button look="primary" size="large" className="grow" disabled={!hasLines || !mayPay} onClick={onPay}>
          {isWaiting && <LoaderCircle className="animate-spin" />}
          {t(cafeRegister.pay)}
        </Button>
        {/* also without lines: the next customer's items would otherwise complete the resumed sale */}
        <Button
          size="large"
          look={isClearing ? 'danger' : 'outline'}
          disabled={!hasLines && !isResumed}
          onClick={onClear}
        >
          {t(isClearing ? cafeRegister.confirmClear : cafeRegister.clear)}
        </Button>
      </div>
    </div>
  )
}
