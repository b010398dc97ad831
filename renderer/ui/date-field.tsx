import { useId } from 'react'
import { Input } from './input.tsx'

interface DateFieldProps {
  readonly label: string
  /** A day (`2026-12-31`), or a day with its time (`2026-12-31T23:59`). */
  readonly type: 'date' | 'datetime-local'
  readonly value: string
  readonly onValueChange: (value: string) => void
  readonly error?: string
}

/** A date filter of a toolbar, with its label in front. */
export function DateField({ label, type, value, onValueChange, error }: DateFieldProps) {
  const id = useId()
  return (
    <div>
      <div className="flex items-center gap-2">
        <label htmlFor={id} className="text-small whitespace-nowrap text-quiet">
          {label}
        </label>
        <Input
          id={id}
          type={type}
          // without a max, the year accepts six digits
          max={type === 'date' ? '9999-12-31' : '9999-12-31T23:59'}
          className="tabular-nums"
          aria-invalid={error ? true : undefined}
          aria-describedby={error ? `${id}-error` : undefined}
          value={value}
          onChange={event => onValueChange(event.target.value)}
        />
      </div>
      {error && (
        // as wide as the field, which it must not widen
        <p id={`${id}-error`} role="alert" className="mt-1 w-0 min-w-full text-small text-bad">
          {error}
        </p>
      )}
    </div>
  )
}
