/*
 * Shows one unsettled change from top to bottom: the reasons with their advice, the items and
 * other amounts behind them, then the total with the buttons. The wording of the reasons comes
 * from `toSettle`, and all amounts stay in cents until `Amount` formats them. The box keeps no
 * state and calls nothing itself; a press goes to the callbacks of its parent.
 */
import { fromCents } from '#common/decimal.ts'
import { formatDifference } from '#common/format-money.ts'
import type { UnsettledChange } from '#contract/restaurant.ts'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { orderLabels } from './order-labels.ts'
import { signedQuantity, toSettle } from './order-view.ts'

/**
 * A missing callback removes its button, and with both missing the button row is empty and hides
 * itself.
 */
interface UnsettledBoxProps {
  /**
   * Items are keyed by product name and add-on together, so that pair has to be unique within a
   * change.
   */
  readonly change: UnsettledChange
  /**
   * Disables the buttons but leaves them in sight, unlike a missing callback.
   */
  readonly isLocked: boolean
  /** Absent where the user may not settle it. */
  readonly onSettle: (() => void) | undefined
  /** Absent unless the order may have been paid online alone. */
  readonly onNoCashTaken: (() => void) | undefined
}

/** What has happened since the invoice, what it costs, and what to do about it. */
export function UnsettledBox({ change, isLocked, onSettle, onNoCashTaken }: UnsettledBoxProps) {
  const t = useT()
  // With one reason its amount is not shown beside it, as the total below stands alone; from two
  // reasons on, each that has an amount shows its share.
  const reasons = toSettle(change)
  return (
    <div className="flex flex-col gap-2 rounded-small border border-bad bg-bad-soft px-3 py-2">
      {reasons.map(({ whatHappened, whatToDo, amountCents }) => (
        <div key={whatHappened.en}>
          <p className="flex gap-2 font-semibold text-bad">
            <span className="grow">{t(whatHappened)}</span>
            {amountCents !== undefined && reasons.length > 1 && <Amount cents={amountCents} />}
          </p>
          <p className="text-[0.875em]/snug">{t(whatToDo)}</p>
        </div>
      ))}
      <ul className="empty:hidden">
        {change.items.map(({ productName, manualAddition, quantity, amountCents }) => (
          <li key={`${productName} ${manualAddition}`} className="flex gap-2">
            <span dir="ltr" className="shrink-0 tabular-nums">
              {signedQuantity(quantity)}
            </span>
            <div className="min-w-0 grow">
              <p>
                <bdi>{productName}</bdi>
              </p>
              {manualAddition && (
                <p className="text-[0.875em]/snug">
                  + <bdi>{manualAddition}</bdi>
                </p>
              )}
            </div>
            <Amount cents={amountCents} />
          </li>
        ))}
        {change.otherCents !== undefined && (
          <li className="flex gap-2">
            <span className="grow">{t(orderLabels.feesAndDiscounts)}</span>
            <Amount cents={change.otherCents} />
          </li>
        )}
      </ul>
      <div className="flex flex-wrap items-center gap-3 border-t border-bad pt-2">
        <p className="flex grow gap-2 font-semibold">
          {t(orderLabels.difference)}
          <Amount cents={change.amountCents} />
        </p>
        <div className="flex gap-2 *:px-3! empty:hidden">
          {onNoCashTaken && (
            <Button size="large" disabled={isLocked} onClick={onNoCashTaken}>
              {t(orderLabels.noCashTaken)}
            </Button>
          )}
          {onSettle && (
            <Button size="large" disabled={isLocked} onClick={onSettle}>
              {t(orderLabels.settled)}
            </Button>
          )}
        </div>
      </div>
    </div>
  )
}

/**
 * Fixed to left-to-right so that sign and digits keep their order inside Arabic text.
 */
const Amount = ({ cents }: { readonly cents: number }) => (
  <span dir="ltr" className="shrink-0 tabular-nums">
    {formatDifference(fromCents(cents))}
  </span>
)
