import { classes } from './classes.ts'
import { formatDecimalInputTrimmed, parseDecimalInput, sanitizeDecimalInput } from './decimal-text.ts'
import { Input, type InputProps } from './input.tsx'

interface MoneyInputProps extends Omit<InputProps, 'value' | 'onChange'> {
  readonly value: string
  readonly onValueChange: (text: string) => void
  readonly maxFractionDigits?: number
  readonly alignEnd?: boolean
}

/** An amount as the user types it; leaving the field tidies it up. */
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
      inputMode="decimal"
      autoComplete="off"
      spellCheck={false}
      className={classes(alignEnd && 'text-end tabular-nums', className)}
      value={value}
      onChange={event => onValueChange(sanitizeDecimalInput(event.target.value, maxFractionDigits))}
      onBlur={event => {
        onValueChange(formatDecimalInputTrimmed(parseDecimalInput(event.target.value), maxFractionDigits))
        onBlur?.(event)
      }}
      onClick={({ currentTarget: field }) => {
        // typed in front of a 0 that was there, 15 would become 150
        if (field.value === '0') field.select()
      }}
      {...others}
    />
  )
}
