import type { ComponentProps } from 'react'
import { Field } from './field.tsx'
import { Input } from './input.tsx'

interface DayFieldProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  readonly label: string
  readonly isRequired?: boolean
  /** A day (`2026-12-31`), or empty. */
  readonly value: string
  readonly onValueChange: (day: string) => void
}

/** A date of a form, with its label above. */
export const DayField = ({ id, label, isRequired, className, onValueChange, ...input }: DayFieldProps) => (
  <Field id={id} label={label} isRequired={isRequired} className={className}>
    {control => (
      <Input
        {...control}
        {...input}
        type="date"
        max="9999-12-31" // without it, the year accepts six digits
        className="tabular-nums"
        onChange={event => onValueChange(event.target.value)}
      />
    )}
  </Field>
)
