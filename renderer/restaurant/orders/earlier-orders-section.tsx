/*
 * Lists the open orders of one `placedBefore` kind as small cards, with buttons to take each one
 * on or put it away. Orders and locks are read from the board, and both kinds of action run
 * through it, so the board locks, reports refusals and loads again. Without `putAway` the cards
 * can only be read.
 */
import { useId } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { PlacedBefore } from '#contract/restaurant.ts'
import { Button } from '#renderer/ui/button.tsx'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { earlierLabels, PLACED_BEFORE_LABEL, takeOn } from './earlier-orders.ts'
import { isLocked, type Order, type OrderBoard } from './order-board.ts'
import { OrderLines, OrderNotes } from './order-contents.tsx'
import { orderLabels, PAYMENT_LABEL } from './order-labels.ts'
import { headingOf } from './order-place.ts'
import { shownLines, shownNotes, type Variant } from './order-view.ts'

interface SectionProps {
  /**
   * One section shows one kind, so a page needs a section for each.
   */
  readonly placedBefore: PlacedBefore
  readonly board: OrderBoard
  readonly variant: Variant
  /** Absent where the user may not move orders. */
  readonly putAway: ((orderIds: string[]) => Promise<unknown>) | undefined
}

/** Orders that may have been made already. They look unlike new ones from afar: small, in a dashed field. */
export function EarlierOrdersSection({ placedBefore, board, variant, putAway }: SectionProps) {
  const t = useT()
  const headingId = useId()
  // Before the first successful load the board has no list, which counts as empty here. The filter
  // keeps the board's order among the cards.
  const orders = board.orders?.filter(order => order.placedBefore === placedBefore) ?? []
  const [first] = orders
  // With nothing to show, the heading and hint go too. The hooks stand above this return, because
  // React needs the same hooks to run on each render.
  if (!first) return null
  // The board runs an action in the name of one order, so for several the first stands for them: a
  // refusal bears its heading. With orders a, b and c, the board acts on a, while a single
  // `putAway` call gets the ids of all three. The result is voided because the board takes a
  // returned value for a refusal message; a failure reaches it by throwing.
  const dismiss = (representative: Order, dismissed: readonly Order[]) =>
    board.act(representative, async () => void (await putAway?.(dismissed.map(({ id }) => id))))
  return (
    <section
      aria-labelledby={headingId}
      className="mt-8 flex flex-col gap-3 rounded-medium border-2 border-edge border-dashed bg-sunken p-3"
    >
      <header className="flex flex-wrap items-center gap-x-4 gap-y-2">
        <div className="grow">
          <h2 id={headingId} className="text-title font-semibold">
            {t(PLACED_BEFORE_LABEL[placedBefore])}
          </h2>
          <p className="text-large text-quiet">{t(earlierLabels.hint)}</p>
        </div>
        {putAway && orders.length > 1 && (
          <Button
            size="large"
            disabled={orders.some(({ id }) => isLocked(board, id))}
            onClick={() => void dismiss(first, orders)}
          >
            {t(earlierLabels.dismissAll)} <strong>{orders.length}</strong>
          </Button>
        )}
      </header>
      <div className="grid grid-cols-[repeat(auto-fill,minmax(15rem,1fr))] items-start gap-2">
        {orders.map(order => (
          <EarlierOrder
            key={order.id}
            order={order}
            variant={variant}
            isLocked={isLocked(board, order.id)}
            onAdvance={putAway && (steps => void board.advance(order, steps))}
            onDismiss={putAway && (() => void dismiss(order, [order]))}
          />
        ))}
      </div>
    </section>
  )
}

interface EarlierOrderProps extends Pick<SectionProps, 'variant'> {
  readonly order: Order
  /**
   * Turns off both buttons of the card, whichever of them began the action.
   */
  readonly isLocked: boolean
  /**
   * The type of the steps is taken from the board's own `advance`, so the two cannot drift apart.
   */
  readonly onAdvance: ((steps: Parameters<OrderBoard['advance']>[1]) => void) | undefined
  /**
   * Absent together with `onAdvance`, since both depend on `putAway`.
   */
  readonly onDismiss: (() => void) | undefined
}

function EarlierOrder({ order, variant, isLocked, onAdvance, onDismiss }: EarlierOrderProps) {
  const t = useT()
  const headingId = useId()
  // Undefined when the next step would complete the order. A pending one can go to preparing, but
  // a ready one has no such button and can only be dismissed.
  const advance = takeOn(order)
  return (
    <article
      aria-labelledby={headingId}
      className="flex flex-col gap-2 rounded-small border bg-surface p-3 text-body text-quiet wrap-anywhere"
    >
      <h3 id={headingId} className="text-large font-semibold">
        <bdi>{t(headingOf(order))}</bdi>
      </h3>
      <p className="flex flex-wrap justify-between gap-x-3 tabular-nums">
        <bdi>{formatDateTime(order.openedAt)}</bdi>
        <span>
          {formatMoney(order.total)}
          {order.payment !== 'due' && ` · ${t(PAYMENT_LABEL[order.payment])}`}
        </span>
      </p>
      <OrderLines lines={shownLines(order)} />
      <OrderNotes notes={shownNotes(order.orderNotes, variant)} />
      <div className="flex gap-2 *:grow *:px-2!">
        {advance && onAdvance && (
          <Button size="large" disabled={isLocked} onClick={() => onAdvance(advance.steps)}>
            {t(advance.label)}
          </Button>
        )}
        {onDismiss && (
          <Button size="large" disabled={isLocked} onClick={onDismiss}>
            {t(orderLabels.dismiss)}
          </Button>
        )}
      </div>
    </article>
  )
}
