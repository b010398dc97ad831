import type { ReactNode } from 'react'
import { classes } from './classes.ts'
import type { Option } from './select.tsx'

interface ChoiceProps<Value extends string> {
  /** The accessible name of the group. */
  readonly label: string
  readonly options: readonly (Option<Value> & { readonly icon?: ReactNode })[]
  readonly value: Value
  readonly onValueChange: (value: Value) => void
  readonly className?: string
}

/** A few buttons side by side, of which one is chosen: the tabs of a dialog, a filter, a payment method. */
export const ChoiceButtons = <Value extends string>({ className, ...choice }: ChoiceProps<Value>) => (
  <Choice
    {...choice}
    className={classes('flex h-9 shrink-0 gap-0.5 rounded-small border bg-sunken p-0.5', className)}
    buttonClassName="flex grow items-center justify-center gap-2 px-3 font-medium whitespace-nowrap aria-pressed:bg-accent aria-pressed:text-on-accent"
  />
)

/** Many choices below each other, beside what the chosen one shows. */
export const ChoiceList = <Value extends string>({ className, ...choice }: ChoiceProps<Value>) => (
  <Choice
    {...choice}
    className={classes('flex shrink-0 flex-col gap-0.5 overflow-y-auto p-2', className)}
    buttonClassName="px-2.5 py-1.5 text-start hover:bg-sunken aria-pressed:bg-accent-soft aria-pressed:font-medium aria-pressed:text-accent-text"
  />
)

function Choice<Value extends string>(props: ChoiceProps<Value> & { readonly buttonClassName: string }) {
  const { label, options, value, onValueChange, className, buttonClassName } = props
  return (
    <fieldset aria-label={label} className={className}>
      {options.map(option => (
        <button
          key={option.value}
          type="button"
          aria-pressed={option.value === value}
          onClick={() => onValueChange(option.value)}
          className={classes(
            'rounded-small text-quiet transition-colors hover:text-ink focus-visible:outline-offset-0',
            buttonClassName,
          )}
        >
          {option.icon}
          {option.text}
        </button>
      ))}
    </fieldset>
  )
}
