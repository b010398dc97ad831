import { classes } from './classes.ts'
import { formatDecimalInputTrimmed, parseDecimalInput, sanitizeDecimalInput } from './decimal-text.ts'
import { Input, type InputProps } from './input.tsx'

interface MoneyInputProps extends Omit<InputProps, 'value' | 'onChange'> {
  readonly value: string
  readonly onValueChange: (text: string) => void
  readonly maxFractionDigits?: number
  readonly alignEnd?: boolean
}

/** An amount field: filters keystrokes, and normalizes the text on blur. */
export function MoneyInput({
  value,
  onValueChange,
  maxFractionDigits = 2,
  alignEnd = true,
  onBlur,
  className,
  ...others
}: MoneyInputProps) {
  return (
    <Input
      type="text"
      clean={text => sanitizeDecimalInput(text, maxFractionDigits)}
      inputMode="decimal"
      autoComplete="off"
      spellCheck={false}
      dir="ltr" // else on an Arabic screen 12. shows as .12
      className={classes(alignEnd ? 'text-right tabular-nums' : 'rtl:text-right', className)}
      value={value}
      onChange={event => onValueChange(event.target.value)}
      onBlur={event => {
        onValueChange(formatDecimalInputTrimmed(parseDecimalInput(event.target.value), maxFractionDigits))
        onBlur?.(event)
      }}
      onClick={({ currentTarget: field }) => {
        // select a lone 0, or typing 15 in front of it would give 150
        if (field.value === '0') field.select()
      }}
      {...others}
    />
  )
}
