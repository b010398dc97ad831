/*
 * Shows a value as money, or a warning text where it is null; a value of 0 is still shown as
 * money.
 */
import { formatMoney } from '#common/format-money.ts'
import { Arabic } from '#renderer/ui/own-direction.tsx'
import { COST_NEEDS_REVIEW } from './inventory-labels.ts'

export const Valuation = ({ value }: { readonly value: number | null }) =>
  value === null ? (
    <span className="text-small font-normal text-warn">
      <Arabic>{COST_NEEDS_REVIEW}</Arabic>
    </span>
  ) : (
    formatMoney(value)
  )
