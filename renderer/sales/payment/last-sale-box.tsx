/*
 * Shows a strip for a completed sale: the caller's text, the change if there is some, and buttons
 * to view, preview or reprint the invoice. The view button is always there, while the other two
 * depend on what the caller passes. The reprint button is keyed by the sale, so a new sale gets a
 * fresh one and no state is carried over from the sale before.
 */
import { CircleCheck } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatMoney } from '#common/format-money.ts'
import { ReprintButton } from '#renderer/documents/reprint-button.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { openInvoiceInSection } from '../cart/pending-invoice.ts'
import { payment } from './payment-labels.ts'

export interface LastSaleActions {
  /**
   * Without it the reprint button is not rendered, and onReprint and printLabel have no effect.
   */
  readonly canPrint: boolean
  /** Absent for a user who may see no previews. */
  readonly onPreview?: (saleId: string) => void
  /**
   * Handed to the reprint button; the box itself shows no errors.
   */
  readonly showError: (message: string) => void
}

interface LastSaleBoxProps extends LastSaleActions {
  readonly saleId: string
  /**
   * Zero hides the change line. enteredPayment gives 0 for card sales and for sales on account, so
   * this line belongs to cash sales that were overpaid.
   */
  readonly change: number
  readonly onReprint?: () => void
  readonly printLabel?: Label
  readonly className?: string
  /** Says which sale it was. */
  readonly children: ReactNode
}

/** The sale just completed, with its change and the ways to its invoice. */
export function LastSaleBox(props: LastSaleBoxProps) {
  const t = useT()
  const { saleId, change, canPrint, onPreview, onReprint, printLabel, showError, className, children } = props
  return (
    <div
      className={classes(
        'flex shrink-0 flex-wrap items-center gap-x-4 gap-y-1 rounded-medium bg-good-soft py-1.5 ps-3.5 pe-1.5 text-good',
        className,
      )}
    >
      <p role="status" className="flex min-w-48 flex-1 items-center gap-2.5">
        <CircleCheck className="size-4.5 shrink-0" aria-hidden />
        <span>{children}</span>
      </p>
      {/* the cashier counts out the change after the payment dialog has closed */}
      {change > 0 && (
        <p className="font-semibold">
          {t(payment.changeLabel)} <bdi className="text-large tabular-nums">{formatMoney(change)}</bdi>
        </p>
      )}
      <div className="ms-auto flex gap-1.5">
        <Button size="small" onClick={() => openInvoiceInSection(saleId)}>
          {t(payment.viewInvoice)}
        </Button>
        {onPreview && (
          <Button size="small" onClick={() => onPreview(saleId)}>
            {t(common.preview)}
          </Button>
        )}
        {canPrint && (
          <ReprintButton
            key={saleId}
            saleId={saleId}
            label={printLabel}
            onPress={onReprint}
            showError={showError}
          />
        )}
      </div>
    </div>
  )
}
