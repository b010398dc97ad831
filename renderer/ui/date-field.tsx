/*
 * Puts a label and a `DateInput` side by side in one row and hands the remaining props, `error`
 * included, straight on to the input.
 */
import { useId } from 'react'
import { DateInput } from './date-input.tsx'
import type { DateEntryProps } from './use-date-entry.ts'

interface DateFieldProps extends Omit<DateEntryProps, 'kind'> {
  readonly label: string
  readonly error?: string
}

/** A date filter of a toolbar, with its label in front. */
export function DateField({ label, ...date }: DateFieldProps) {
  // Links the two, so that a click on the label focuses the input.
  const id = useId()
  return (
    <div className="flex items-center gap-2">
      <label htmlFor={id} className="text-small whitespace-nowrap text-quiet">
        {label}
      </label>
      <div className={date.timeOfDay ? 'w-48' : 'w-38'}>
        <DateInput id={id} kind="filter" hasFloatingNote {...date} />
      </div>
    </div>
  )
}
