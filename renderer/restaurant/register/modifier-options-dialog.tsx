/*
 * Lets the cashier pick the options of one item and hands them over on confirmation. The selection
 * is the only state: the option list, the surcharge and the message that blocks confirmation are
 * all worked out from it on each render. Taps go through afterTap, which returns the next
 * selection, and nothing reaches onConfirm until the form is submitted.
 */
import { useState } from 'react'
import { fromCents, toCents } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { MAX_OPTIONS_ON_LINE } from '#contract/sales.ts'
import type { ChosenOption } from '#renderer/sales/cart/cart-line.ts'
import { useMissedScans } from '#renderer/sales/cart/use-missed-scans.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { fill, useDirection, useT } from '#renderer/ui/language.ts'
import { optionChooser } from './cafe-register-labels.ts'
import { OptionGroupButtons } from './option-group-buttons.tsx'
import {
  afterTap,
  chosenOptions,
  missingGroups,
  type OptionGroups,
  openingSelection,
} from './option-selection.ts'

interface ModifierOptionsDialogProps {
  readonly product: SafeProductSummary
  readonly groups: OptionGroups
  /**
   * Receives the options in the order of the selection, each with quantity 1.
   */
  readonly onConfirm: (options: ChosenOption[]) => void
  readonly onClose: () => void
}

/** Chooses an item's options before it enters the cart. */
export function ModifierOptionsDialog({ product, groups, onConfirm, onClose }: ModifierOptionsDialogProps) {
  const t = useT()
  const direction = useDirection()
  // The initializer runs only on mount, so a later change of groups does not reset the selection;
  // another item needs a newly mounted dialog.
  const [selection, setSelection] = useState(() => openingSelection(groups))
  const options = chosenOptions(groups, selection, direction)
  // Summed in whole cents to avoid floating-point drift: options at 1.50 and 2.25 give 150 + 225 =
  // 375, shown as +3.75.
  const extraCents = options.reduce((sum, { unitPrice }) => sum + toCents(unitPrice), 0)

  // Gives the one message to show, or undefined when the choice may be confirmed. Unfilled
  // required groups come first and are named together; the limit is checked only once none is
  // missing.
  function obstacle(): string | undefined {
    const missing = missingGroups(groups, selection).map(group => resolveProductDisplayName(group, direction))
    if (missing.length > 0) return t(optionChooser.required) + missing.join('، ')
    // Counts options across all groups, so the groups can each be within their own maximum and
    // still exceed the line's limit. Exactly the limit is allowed.
    if (options.length > MAX_OPTIONS_ON_LINE)
      return fill(t(optionChooser.tooMany), { count: MAX_OPTIONS_ON_LINE })
  }
  const problem = obstacle()

  useMissedScans({ enabled: true })
  return (
    <Dialog
      open
      onOpenChange={onClose}
      size="large"
      title={`${resolveProductDisplayName(product, direction)} — ${t(optionChooser.options)}`}
      onSubmit={() => onConfirm(options)}
      footer={
        <>
          <output dir="ltr" className="select-none self-center text-title font-semibold tabular-nums">
            +{formatMoney(fromCents(extraCents))}
          </output>
          {/* beside the buttons, where it is always in sight and moves no option */}
          <p role="status" className="line-clamp-2 min-w-0 grow self-center px-2 font-medium text-warn">
            {problem}
          </p>
          <Button size="large" onClick={onClose}>
            {t(common.cancel)}
          </Button>
          <Button type="submit" size="large" look="primary" autoFocus disabled={problem !== undefined}>
            {t(optionChooser.addToCart)}
          </Button>
        </>
      }
    >
      <div className="flex select-none flex-col gap-5">
        {groups.map(group => (
          <OptionGroupButtons
            key={group.id}
            group={group}
            selection={selection}
            onTap={optionId => setSelection(selection => afterTap(selection, group, optionId))}
          />
        ))}
      </div>
    </Dialog>
  )
}
