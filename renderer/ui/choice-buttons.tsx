import type { ReactNode } from 'react'
import { classes } from './classes.ts'
import type { Option } from './select.tsx'

interface ChoiceButtonsProps<Value extends string> {
  /** The accessible name of the group. */
  readonly label: string
  readonly options: readonly (Option<Value> & { readonly icon?: ReactNode })[]
  readonly value: Value
  readonly onValueChange: (value: Value) => void
  readonly className?: string
}

/** A few buttons side by side, of which one is chosen: the tabs of a dialog, a filter, a payment method. */
export function ChoiceButtons<Value extends string>(props: ChoiceButtonsProps<Value>) {
  const { label, options, value, onValueChange, className } = props
  return (
    <fieldset
      aria-label={label}
      className={classes('flex h-9 shrink-0 gap-0.5 rounded-small border bg-sunken p-0.5', className)}
    >
      {options.map(option => (
        <button
          key={option.value}
          type="button"
          aria-pressed={option.value === value}
          onClick={() => onValueChange(option.value)}
          className="flex grow items-center justify-center gap-2 rounded-small px-3 font-medium whitespace-nowrap text-quiet transition-colors hover:text-ink focus-visible:outline-offset-0 aria-pressed:bg-accent aria-pressed:text-on-accent"
        >
          {option.icon}
          {option.text}
        </button>
      ))}
    </fieldset>
  )
}
