import { type ComponentProps, useState } from 'react'
import { classes } from './classes.ts'
import { toNumericText } from './decimal-text.ts'
import { numberEditing } from './number-editing.ts'

export const FIELD_LOOK =
  'w-full min-w-0 rounded-small border border-edge bg-raised text-ink transition-colors hover:border-quiet focus-visible:outline-offset-0 disabled:border-line disabled:bg-sunken disabled:text-quiet aria-invalid:border-bad aria-invalid:outline-bad'

export interface InputProps extends Omit<ComponentProps<'input'>, 'type'> {
  /** Dates have a `DateInput`: the browser's own fields follow the region of the system. */
  readonly type?: 'text' | 'search' | 'number' | 'password' | 'email' | 'tel' | 'url'
}

interface CleaningProps extends InputProps {
  /** Reduces an edited number to what the field takes. */
  readonly clean?: (text: string) => string
}

/** A text field. With `type="number"` it accepts Arabic digits too, and strips non-numeric characters. */
export function Input({
  type,
  inputMode,
  className,
  clean = type === 'number' ? toNumericText : undefined,
  onChange,
  onBlur,
  ...others
}: CleaningProps) {
  const isNumeric = type === 'number'
  const [editing] = useState(() => clean && onChange && numberEditing(clean))
  return (
    <input
      type={isNumeric ? 'text' : type}
      inputMode={inputMode ?? (isNumeric ? 'decimal' : undefined)}
      dir={isNumeric ? 'ltr' : undefined} // else on an Arabic screen -5 shows as 5-
      data-numeric={isNumeric || undefined}
      className={classes(FIELD_LOOK, 'h-9 px-3', isNumeric && 'tabular-nums rtl:text-right', className)}
      onFocusCapture={event => editing?.listenTo(event.currentTarget)}
      onChange={
        onChange &&
        (event => {
          editing?.tidy(event.target)
          onChange(event)
        })
      }
      onSelect={event => editing?.caretMoved(event.currentTarget)}
      onBlur={event => {
        editing?.forget()
        onBlur?.(event)
      }}
      {...others}
    />
  )
}
