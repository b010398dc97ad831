import { useId } from 'react'
import { DateInput } from './date-input.tsx'
import type { DateEntryProps } from './use-date-entry.ts'

interface DateFieldProps extends DateEntryProps {
  readonly label: string
  readonly error?: string
}

/** A date filter of a toolbar, with its label in front. */
export function DateField({ label, error, ...date }: DateFieldProps) {
  const id = useId()
  return (
    <div className="flex items-start gap-2">
      <label htmlFor={id} className="py-2 text-small whitespace-nowrap text-quiet">
        {label}
      </label>
      <div className={date.timeOfDay ? 'w-48' : 'w-38'}>
        <DateInput
          id={id}
          aria-invalid={error ? true : undefined}
          aria-describedby={error ? `${id}-error` : undefined}
          {...date}
        />
        {error && (
          <p id={`${id}-error`} role="alert" className="mt-1 text-small text-bad">
            {error}
          </p>
        )}
      </div>
    </div>
  )
}
