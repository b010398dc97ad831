/*
 * Draws a row of buttons for picking one category or "All". It keeps no selection of its own:
 * value decides which button is pressed, and a click hands the id to onValueChange, so the caller
 * must pass the new value back.
 */
import { common } from '#renderer/ui/common-labels.ts'
import { type Label, useT } from '#renderer/ui/language.ts'

const CATEGORIES = { en: 'Categories', ar: 'الأقسام' }

interface CategoryButtonsProps {
  /** The accessible name of the row. */
  readonly label?: Label
  readonly categories: readonly { readonly id: string; readonly name: string }[]
  /** Null for "All". */
  readonly value: string | null
  readonly onValueChange: (categoryId: string | null) => void
}

/** "All" and the categories in one row, which scrolls sideways: its height never moves the menu below. */
export function CategoryButtons({
  label = CATEGORIES,
  categories,
  value,
  onValueChange,
}: CategoryButtonsProps) {
  // "All" is put first with a null id, so the comparison with value presses it when value is null.
  // An id that isn't in the list presses no button.
  const t = useT()
  return (
    <fieldset aria-label={t(label)} className="flex h-14 min-w-0 shrink-0 gap-2 overflow-x-auto">
      {[{ id: null, name: t(common.all) }, ...categories].map(({ id, name }) => (
        <button
          key={id ?? ''}
          type="button"
          aria-pressed={id === value}
          className="h-11 min-w-16 shrink-0 select-none rounded-full border bg-raised px-4 text-large font-medium whitespace-nowrap transition-colors hover:bg-sunken focus-visible:-outline-offset-2 aria-pressed:border-accent aria-pressed:bg-accent aria-pressed:text-on-accent aria-pressed:outline-on-accent"
          onClick={event => {
            // Brings a button that is partly out of sight into view, and moves nothing if it
            // already fits.
            event.currentTarget.scrollIntoView({ block: 'nearest', inline: 'nearest' })
            onValueChange(id)
          }}
        >
          <bdi>{name}</bdi>
        </button>
      ))}
    </fieldset>
  )
}
