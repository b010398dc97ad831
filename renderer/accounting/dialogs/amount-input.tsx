import { typedAmount } from '#renderer/ui/amount-limit.ts'
import { Input, type InputProps } from '#renderer/ui/input.tsx'

interface AmountInputProps extends InputProps {
  readonly value: string
  readonly onValueChange: (text: string) => void
}

/** An amount in a column of amounts; one that no request would take is marked. */
export const AmountInput = ({ value, onValueChange, ...others }: AmountInputProps) => (
  <Input
    type="number"
    autoComplete="off"
    className="text-right"
    aria-invalid={typedAmount(value) === undefined || undefined}
    value={value}
    onChange={event => onValueChange(event.target.value)}
    onFocus={event => event.target.select()}
    {...others}
  />
)
