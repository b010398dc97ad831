/*
 * Shows one cart line with its amount, options and add-on note, and the controls to change or
 * remove it. The line arrives as a prop, and changes go to the cart store, which leads to a new
 * prop. Quantity steps first pass the cart limits, whose message is reported through showError;
 * add-ons are left to the parent.
 */
import { MessageSquarePlus, Minus, Plus, X } from 'lucide-react'
import { memo, useLayoutEffect, useRef } from 'react'
import { fromCents, toCents } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import { limitPassedBy } from '#renderer/sales/cart/cart-limits.ts'
import type { RegisterCartLine } from '#renderer/sales/cart/cart-line.ts'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { cafeRegister } from './cafe-register-labels.ts'
import { LineVat } from './line-vat.tsx'

export interface OrderLineActions {
  readonly mayChangeVat: boolean
  readonly onAddOn: (line: RegisterCartLine) => void
  /**
   * Undefined takes an earlier message away.
   */
  readonly showError: (message: string | undefined) => void
}

interface OrderLineProps extends OrderLineActions {
  /**
   * For the memo to skip a line, unchanged lines must keep their object identity, and the
   * callbacks in OrderLineActions must be stable too.
   */
  readonly line: RegisterCartLine
  readonly wasAddedLast: boolean
}

const SQUARE = 'w-11 px-0!'

/** Memoized: a tap renders the one or two lines that it changes, however long the order. */
export const OrderLine = memo(function OrderLine(props: OrderLineProps) {
  const t = useT()
  const { line, wasAddedLast, mayChangeVat, onAddOn, showError } = props
  const { key, name, quantity, modifiers, manualAddition } = line
  const row = useRef<HTMLLIElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a second tap shows its line again
  useLayoutEffect(() => {
    // With "nearest" the list moves only if the row is not fully in view. Quantity is among the
    // dependencies because a second tap on the same item leaves wasAddedLast true and changes only
    // the count.
    if (wasAddedLast) row.current?.scrollIntoView({ block: 'nearest' })
  }, [wasAddedLast, quantity])

  // Only an increase is checked against the limits: from 2, the line is tested as if it already
  // held 3, and is stored only if no limit is passed. A decrease skips the check, and the minus
  // button is disabled at 1, so removal is left to the X button.
  function changeQuantity(by: 1 | -1) {
    // Reads the lines at the moment of the press instead of subscribing to them, which would
    // render every row on each cart change.
    const { lines, setQuantity } = registerStore.getState()
    const limit = by > 0 ? limitPassedBy({ ...line, quantity: quantity + by }, lines) : undefined
    // Runs on every step, so a successful change also clears the message left by a refused one.
    showError(limit && t(limit))
    if (!limit) setQuantity(key, quantity + by)
  }
  const addOnLabel = t(manualAddition ? cafeRegister.editAddOn : cafeRegister.addOn)
  // The amount is multiplied in cents: 12.50 at quantity 3 is 1250 × 3 = 3750, shown as 37.50. It
  // uses the line's unitPrice alone; the option prices listed below are shown per unit and are not
  // added here.
  return (
    <li ref={row} className="border-b px-3 pb-2.5">
      <div className="flex items-center gap-2 text-large font-semibold">
        <p className="min-w-0 grow py-1.5 wrap-anywhere">
          <bdi>{name}</bdi>
        </p>
        <span className="tabular-nums">{formatMoney(fromCents(toCents(line.unitPrice) * quantity))}</span>
        <Button
          look="ghost"
          size="large"
          aria-label={t(register.removeLine)}
          className={`${SQUARE} -me-2`}
          onClick={() => registerStore.getState().removeLine(key)}
        >
          <X />
        </Button>
      </div>
      <div className="-mt-1.5 mb-1.5 pe-11 text-quiet wrap-anywhere empty:hidden">
        {modifiers.map(option => (
          <p key={option.optionId} className="flex justify-between gap-2">
            <span>
              + <bdi>{option.name}</bdi>
              {option.quantity > 1 && ` ×${option.quantity}`}
            </span>
            <span className="shrink-0 tabular-nums">{formatMoney(option.unitPrice)}</span>
          </p>
        ))}
        {manualAddition && (
          <p className="text-accent-text">
            + <bdi>{manualAddition}</bdi>
          </p>
        )}
      </div>
      <div className="flex flex-wrap items-center gap-1.5">
        <div className="flex items-center">
          <Button
            size="large"
            aria-label={t(cafeRegister.decrease)}
            className={SQUARE}
            disabled={quantity <= 1}
            onClick={() => changeQuantity(-1)}
          >
            <Minus />
          </Button>
          <span className="min-w-10 px-1 text-center text-large font-semibold tabular-nums">{quantity}</span>
          <Button
            size="large"
            aria-label={t(cafeRegister.increase)}
            className={SQUARE}
            onClick={() => changeQuantity(1)}
          >
            <Plus />
          </Button>
        </div>
        <Button title={addOnLabel} className="h-11! min-w-11 px-2.5!" onClick={() => onAddOn(line)}>
          <MessageSquarePlus />
          <span className="@max-sm:sr-only">{addOnLabel}</span>
        </Button>
        <LineVat line={line} mayChange={mayChangeVat} />
      </div>
    </li>
  )
})
