import { type ChangeEvent, type ComponentProps, useState } from 'react'
import { classes } from './classes.ts'
import { toNumericText } from './decimal-text.ts'
import { type EditedText, typedNumber } from './typed-number.ts'

export const FIELD_LOOK =
  'w-full min-w-0 rounded-small border border-edge bg-raised text-ink transition-colors hover:border-quiet focus-visible:outline-offset-0 disabled:border-line disabled:bg-sunken disabled:text-quiet aria-invalid:border-bad aria-invalid:outline-bad'

export type InputProps = ComponentProps<'input'>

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
  const [typed] = useState(typedNumber)
  function change(event: ChangeEvent<HTMLInputElement>) {
    if (clean) tidy(event.target, edited => typed.edit(edited, clean))
    onChange?.(event)
  }
  return (
    <input
      type={isNumeric ? 'text' : type}
      inputMode={inputMode ?? (isNumeric ? 'decimal' : undefined)}
      dir={isNumeric ? 'ltr' : undefined} // else on an Arabic screen -5 shows as 5-
      data-numeric={isNumeric || undefined}
      lang={type?.startsWith('date') ? 'en-GB' : undefined} // the day before the month, in both languages
      className={classes(FIELD_LOOK, 'h-9 px-3', isNumeric && 'tabular-nums rtl:text-right', className)}
      onChange={onChange && change}
      onSelect={({ currentTarget: { selectionStart, value } }) => {
        if (clean && selectionStart !== value.length) typed.forget()
      }}
      onBlur={event => {
        typed.forget()
        onBlur?.(event)
      }}
      {...others}
    />
  )
}

function tidy(field: HTMLInputElement, edit: (edited: EditedText) => EditedText) {
  const { text, caret } = edit({ text: field.value, caret: field.selectionStart ?? field.value.length })
  if (text === field.value) return
  field.value = text
  field.setSelectionRange(caret, caret)
}
