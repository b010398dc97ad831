/*
 * Draws one order as a card, from its heading and age through its lines, notes and money matters
 * to the buttons that move it on. It keeps no state: the caller supplies the time, the lock, the
 * next step and the callbacks, and a button whose callback or offer is absent is left out. The one
 * `isLocked` reaches all buttons and boxes, so the whole card is off while an action runs.
 */
import { Clock } from 'lucide-react'
import { useId } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { RestaurantOrderDetail, RestaurantOrderStatus } from '#contract/restaurant.ts'
import { Badge, type Tone } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { useT } from '#renderer/ui/language.ts'
import { CancelledBox } from './cancelled-box.tsx'
import type { MoneyActions } from './money-actions.ts'
import { OrderLines, OrderNotes } from './order-contents.tsx'
import { orderLabels, PAYMENT_LABEL, STATUS_LABEL } from './order-labels.ts'
import { headingOf } from './order-place.ts'
import {
  type Advance,
  elapsedMinutes,
  mayBePaidElsewhere,
  shownLines,
  shownNotes,
  type Variant,
} from './order-view.ts'
import { PaymentQuestion } from './payment-question.tsx'
import { UnsettledBox } from './unsettled-box.tsx'
import type { Resume } from './use-resume.ts'

interface OrderCardProps {
  readonly order: RestaurantOrderDetail
  readonly variant: Variant
  /**
   * The age is counted up to this time, from `backSince` where it is set and otherwise from
   * `openedAt`.
   */
  readonly nowMs: number
  readonly isLocked: boolean
  /**
   * Its button is also off while `isRefused` is set, even on an unlocked card.
   */
  readonly resume: Resume | undefined
  /** Absent where the user may not say anything about the money. */
  readonly money: MoneyActions | undefined
  /**
   * Its absence also changes the layout: the button for payment elsewhere then takes a place in
   * the main row.
   */
  readonly advance: Advance | undefined
  /**
   * Receives the same object that gave the button its label, so the steps that run are those the
   * user read.
   */
  readonly onAdvance: (advance: Advance) => void
  /** Absent unless the cook is to take note that the order was cancelled. */
  readonly onDismiss: (() => void) | undefined
}

/**
 * The record covers every status, so a new one does not compile until it has a look. `tone`
 * colours the badge and `edge` the thick top border. The class names are written out in full
 * because Tailwind finds them by scanning the source text.
 */
const STATUS_LOOKS: Readonly<Record<RestaurantOrderStatus, { tone: Tone; edge: string }>> = {
  pending: { tone: 'neutral', edge: 'border-t-edge' },
  preparing: { tone: 'warn', edge: 'border-t-warn' },
  ready: { tone: 'good', edge: 'border-t-good' },
  completed: { tone: 'neutral', edge: 'border-t-line' },
  cancelled: { tone: 'bad', edge: 'border-t-bad' },
}

export function OrderCard({ order, variant, nowMs, isLocked, resume, advance, ...actions }: OrderCardProps) {
  const { money, onAdvance, onDismiss } = actions
  // Only an undefined `paidBy` leaves out the payment question. For an unsettled change, the
  // answer that no cash was taken needs three things: the right to speak about money,
  // `mayLackCash`, and a `paidAgainCents` that is neither missing nor 0.
  const { payment, unsettled, paidBy } = order
  const t = useT()
  const headingId = useId()
  // Beyond the larger text, this hides the boxes about unsettled changes, cancellation and payment
  // from the cook, even when `money` is given.
  const isKitchen = variant === 'kitchen'
  const { tone, edge } = STATUS_LOOKS[order.status]
  // Shared by the advance and dismiss buttons, so both are equally large. The trailing exclamation
  // marks make these classes win over those of `Button` itself.
  const mainButton = classes('min-w-28 grow px-3!', isKitchen && 'h-14! text-title!')
  // Built once, then placed in one of two spots. Beside an advance button it stands outside the
  // main row, pushed to the far end; without one it joins that row and grows to fill it. If
  // `money` is absent or the order does not qualify, the value is one that React renders as
  // nothing.
  const paidElsewhere = money && mayBePaidElsewhere(order) && (
    <Button
      size="large"
      className={classes('shrink! px-2! text-body! whitespace-normal!', advance ? 'ms-auto' : 'grow')}
      disabled={isLocked}
      onClick={money.paidElsewhere}
    >
      {t(orderLabels.paidElsewhere)}
    </Button>
  )
  return (
    <article
      aria-labelledby={headingId}
      className={classes(
        'flex flex-col rounded-medium border border-t-6 bg-raised wrap-anywhere',
        isKitchen ? 'gap-2 p-3 text-title' : 'gap-3 p-4 text-large',
        edge,
      )}
    >
      <header className="grid grid-cols-[1fr_auto] items-center gap-x-3 gap-y-1">
        <h2 id={headingId} className="col-span-full text-title font-semibold">
          <bdi>{t(headingOf(order))}</bdi>
        </h2>
        <p className="flex items-center gap-1.5 text-quiet tabular-nums">
          <Clock className="size-[0.9em]" aria-hidden />
          <span dir="ltr">{elapsedMinutes(order.backSince ?? order.openedAt, nowMs)}′</span>
        </p>
        <Badge tone={tone} className="h-8 text-large!">
          {t(STATUS_LABEL[order.status])}
        </Badge>
      </header>
      <OrderLines lines={shownLines(order)} />
      <OrderNotes notes={shownNotes(order.orderNotes, variant)} />
      {unsettled && !isKitchen && (
        <UnsettledBox
          change={unsettled}
          isLocked={isLocked}
          onSettle={money && (() => money.settle(unsettled.id))}
          onNoCashTaken={
            money && unsettled.mayLackCash && unsettled.paidAgainCents
              ? () => money.noCashTaken(unsettled.id)
              : undefined
          }
        />
      )}
      {order.isCancelledByCustomer && !isKitchen && (
        <CancelledBox isLocked={isLocked} onNoPayment={money?.noPayment} />
      )}
      {paidBy !== undefined && !isKitchen && (
        <PaymentQuestion paidBy={paidBy} isLocked={isLocked} onAnswer={money?.countPayment} />
      )}
      <footer className="flex min-h-14 flex-wrap items-center gap-3 border-t pt-3">
        <p className="min-w-16 text-large font-semibold tabular-nums">{formatMoney(order.total)}</p>
        {payment !== 'due' && (
          <Badge tone="good" className="text-body!">
            {t(PAYMENT_LABEL[payment])}
          </Badge>
        )}
        {/* where there are three buttons, the rare one stands apart */}
        {advance && paidElsewhere}
        {/* a long label takes two lines within its button: a taller card would push those below it */}
        <div className={classes('flex min-w-0 grow gap-2 *:basis-0', isKitchen ? 'basis-28' : 'basis-56')}>
          {resume && (
            <Button
              size="large"
              className="shrink! grow px-2! text-body! whitespace-normal!"
              disabled={isLocked || resume.isRefused}
              onClick={resume.run}
            >
              {t(resume.label)}
            </Button>
          )}
          {!advance && paidElsewhere}
          {advance && (
            <Button
              look="primary"
              size="large"
              className={mainButton}
              disabled={isLocked}
              onClick={() => onAdvance(advance)}
            >
              {t(advance.label)}
            </Button>
          )}
          {onDismiss && (
            <Button size="large" className={mainButton} disabled={isLocked} onClick={onDismiss}>
              {t(orderLabels.dismiss)}
            </Button>
          )}
        </div>
      </footer>
    </article>
  )
}
