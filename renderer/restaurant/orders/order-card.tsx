import { Clock } from 'lucide-react'
import { useId } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { RestaurantOrderDetail, RestaurantOrderStatus } from '#contract/restaurant.ts'
import { Badge, type Tone } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { useT } from '#renderer/ui/language.ts'
import { OrderLines, OrderNotes } from './order-contents.tsx'
import { orderLabels, PAYMENT_LABEL, STATUS_LABEL } from './order-labels.ts'
import { type Advance, elapsedMinutes, headingOf, shownNotes, type Variant } from './order-view.ts'
import { UnsettledBox } from './unsettled-box.tsx'
import type { Resume } from './use-resume.ts'

interface OrderCardProps {
  readonly order: RestaurantOrderDetail
  readonly variant: Variant
  readonly nowMs: number
  readonly isLocked: boolean
  readonly resume: Resume | undefined
  /** Absent where the user may not settle a change. */
  readonly onSettle: ((changeId: string) => void) | undefined
  /** Absent unless the order was handed over without payment. */
  readonly onPaidElsewhere: (() => void) | undefined
  readonly advance: Advance | undefined
  readonly onAdvance: (advance: Advance) => void
}

const STATUS_LOOKS: Readonly<Record<RestaurantOrderStatus, { tone: Tone; edge: string }>> = {
  pending: { tone: 'neutral', edge: 'border-t-edge' },
  preparing: { tone: 'warn', edge: 'border-t-warn' },
  ready: { tone: 'good', edge: 'border-t-good' },
  completed: { tone: 'neutral', edge: 'border-t-line' },
  cancelled: { tone: 'bad', edge: 'border-t-bad' },
}

export function OrderCard({ order, variant, nowMs, isLocked, resume, advance, ...actions }: OrderCardProps) {
  const { onAdvance, onSettle, onPaidElsewhere } = actions
  const { payment, unsettled } = order
  const t = useT()
  const headingId = useId()
  const isKitchen = variant === 'kitchen'
  const { tone, edge } = STATUS_LOOKS[order.status]
  const buttonSize = isKitchen ? 'h-14! grow text-title!' : 'grow'
  return (
    <article
      aria-labelledby={headingId}
      className={classes(
        'flex flex-col gap-3 rounded-medium border border-t-6 bg-raised p-4 wrap-anywhere',
        isKitchen ? 'text-title' : 'text-large',
        edge,
      )}
    >
      <header className="grid grid-cols-[1fr_auto] items-start gap-x-3">
        <h2 id={headingId} className={classes('font-semibold', isKitchen ? 'text-figure' : 'text-title')}>
          <bdi>{headingOf(order)}</bdi>
        </h2>
        {/* one width for all statuses, so that a move doesn't wrap the heading anew */}
        <Badge tone={tone} className="h-8 w-32 justify-center text-large!">
          {t(STATUS_LABEL[order.status])}
        </Badge>
        <p className="flex items-center gap-1.5 text-quiet tabular-nums">
          <Clock className="size-[0.9em]" aria-hidden />
          <span dir="ltr">{elapsedMinutes(order.backSince ?? order.openedAt, nowMs)}′</span>
        </p>
      </header>
      <OrderLines lines={order.lines} />
      <OrderNotes notes={shownNotes(order.orderNotes, variant)} />
      {unsettled && !isKitchen && (
        <UnsettledBox
          change={unsettled}
          isLocked={isLocked}
          onSettle={onSettle && (() => onSettle(unsettled.id))}
        />
      )}
      <footer className="flex min-h-14 flex-wrap items-center gap-3 border-t pt-3">
        <p className="min-w-16 text-large font-semibold tabular-nums">{formatMoney(order.total)}</p>
        {payment !== 'due' && (
          <Badge tone="good" className="text-body!">
            {t(PAYMENT_LABEL[payment])}
          </Badge>
        )}
        {/* a long label takes two lines within its button: a taller card would push those below it */}
        <div className="flex min-w-0 grow basis-56 gap-2 *:basis-0">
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
          {onPaidElsewhere && (
            <Button
              size="large"
              className="shrink! grow px-2! text-body! whitespace-normal!"
              disabled={isLocked}
              onClick={onPaidElsewhere}
            >
              {t(orderLabels.paidElsewhere)}
            </Button>
          )}
          {advance && (
            <Button
              look="primary"
              size="large"
              className={classes('min-w-28 px-3!', buttonSize)}
              disabled={isLocked}
              onClick={() => onAdvance(advance)}
            >
              {t(advance.label)}
            </Button>
          )}
        </div>
      </footer>
    </article>
  )
}
