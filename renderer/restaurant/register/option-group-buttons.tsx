/*
 * Renders one option group as a legend with its rules and a grid of toggle buttons. It holds no
 * state: the pressed and dimmed looks are read from the selection, and a tap only reports the
 * option's id to the parent.
 */
import { formatMoney } from '#common/format-money.ts'
import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { ModifierGroupSummary } from '#contract/modifiers.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { fill, useDirection, useT } from '#renderer/ui/language.ts'
import { optionChooser } from './cafe-register-labels.ts'
import { isFull, type Selection } from './option-selection.ts'

interface OptionGroupButtonsProps {
  readonly group: ModifierGroupSummary
  readonly selection: Selection
  /**
   * Called for dimmed options too, so the receiver must enforce the group's limit; afterTap does
   * so by returning the selection unchanged.
   */
  readonly onTap: (optionId: string) => void
}

export function OptionGroupButtons({ group, selection, onTap }: OptionGroupButtonsProps) {
  const t = useT()
  const direction = useDirection()
  const { selectionType, required, maxSelect } = group
  // A group of several choices has no entry in the selection before its first tap; the comparison
  // with true turns that undefined into false.
  const isChosen = (optionId: string) => selection.get(group.id)?.includes(optionId) === true
  // In a full group only the options not yet chosen are dimmed: with a maximum of 2 and two
  // chosen, the third dims while the chosen two can still be taken back. They are marked with
  // aria-disabled, not disabled, so they stay focusable and still receive clicks.
  return (
    <fieldset className="min-w-0">
      <legend className="mb-2 flex flex-wrap items-center gap-2">
        <span className="text-large font-semibold wrap-anywhere">
          <bdi>{resolveProductDisplayName(group, direction)}</bdi>
          {required && <span className="text-bad">{' *'}</span>}
        </span>
        <Badge>{t(optionChooser[selectionType])}</Badge>
        {selectionType === 'multiple' && maxSelect !== null && (
          <Badge>{fill(t(optionChooser.atMost), { count: maxSelect })}</Badge>
        )}
      </legend>
      <div className="grid grid-cols-[repeat(auto-fill,minmax(12rem,1fr))] gap-2">
        {group.options.map(option => (
          <button
            key={option.id}
            type="button"
            aria-pressed={isChosen(option.id)}
            aria-disabled={(isFull(group, selection) && !isChosen(option.id)) || undefined}
            className="flex min-h-14 touch-manipulation select-none items-center justify-between gap-3 rounded-medium border border-edge px-3.5 py-2 text-start text-large font-medium transition-colors aria-disabled:opacity-50 aria-pressed:border-accent aria-pressed:bg-accent aria-pressed:text-on-accent"
            onClick={() => onTap(option.id)}
          >
            <bdi className="wrap-anywhere">{resolveProductDisplayName(option, direction)}</bdi>
            {option.price > 0 && (
              <span dir="ltr" className="tabular-nums">
                +{formatMoney(option.price)}
              </span>
            )}
          </button>
        ))}
      </div>
    </fieldset>
  )
}
