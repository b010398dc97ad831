import { DateInput, type DateInputProps } from './date-input.tsx'
import { Field } from './field.tsx'

interface DayFieldProps extends Omit<DateInputProps, 'timeOfDay'> {
  readonly label: string
  readonly isRequired?: boolean
}

/** A date of a form, with its label above. */
export const DayField = ({ id, label, isRequired, ...input }: DayFieldProps) => (
  <Field id={id} label={label} isRequired={isRequired}>
    {control => <DateInput {...control} {...input} />}
  </Field>
)
