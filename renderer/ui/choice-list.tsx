/*
 * Renders a column of buttons of which the chosen one is marked as pressed. The choice is held by
 * the caller: a click reports the option's value, and the mark moves when that comes back as
 * `value`.
 */
import { classes } from './classes.ts'
import type { Option } from './select.tsx'

interface ChoiceListProps<Value extends string> {
  /** The accessible name of the group. */
  readonly label: string
  /**
   * The values serve as React keys and decide which button is pressed, so they must be distinct.
   */
  readonly options: readonly Option<Value>[]
  readonly value: Value
  /**
   * Called on a click on the chosen option too.
   */
  readonly onValueChange: (value: Value) => void
  readonly className?: string
}

/** Many choices below each other, beside what the chosen one shows. */
export function ChoiceList<Value extends string>(props: ChoiceListProps<Value>) {
  const { label, options, value, onValueChange, className } = props
  return (
    <fieldset
      aria-label={label}
      className={classes('flex shrink-0 flex-col gap-0.5 overflow-y-auto p-2', className)}
    >
      {options.map(option => (
        <button
          key={option.value}
          type="button"
          aria-pressed={option.value === value}
          onClick={() => onValueChange(option.value)}
          className="rounded-small px-2.5 py-1.5 text-start text-quiet transition-colors hover:bg-sunken hover:text-ink focus-visible:outline-offset-0 aria-pressed:bg-accent-soft aria-pressed:font-medium aria-pressed:text-accent-text"
        >
          {option.text}
        </button>
      ))}
    </fieldset>
  )
}
