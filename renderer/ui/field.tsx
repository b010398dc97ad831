import { type ReactNode, useId } from 'react'
import { OwnDirection } from './own-direction.tsx'

interface FieldProps {
  /** The control's id; a generated one when absent. */
  readonly id?: string
  readonly label: ReactNode
  readonly isRequired?: boolean
  /** Shown under the field; an error replaces it. */
  readonly hint?: ReactNode
  readonly error?: string
  readonly className?: string
  /** Renders the control, which must spread these attributes to be linked to its label and note. */
  readonly children: (control: ControlAttributes) => ReactNode
}

interface ControlAttributes {
  readonly id: string
  readonly 'aria-describedby': string | undefined
  readonly 'aria-invalid': boolean | undefined
  readonly 'aria-required': boolean | undefined
}

/** One control of a form with its label above and its hint or error below. */
export function Field({ id: givenId, label, isRequired, hint, error, className, children }: FieldProps) {
  const generatedId = useId()
  const id = givenId ?? generatedId
  const hasNote = (error ?? hint) !== undefined
  return (
    <div className={className}>
      <label htmlFor={id} className="mb-1.5 block font-medium">
        {label}
        {isRequired && (
          <span className="text-bad" aria-hidden>
            {' *'}
          </span>
        )}
      </label>
      {children({
        id,
        'aria-describedby': hasNote ? `${id}-note` : undefined,
        'aria-invalid': error === undefined ? undefined : true,
        'aria-required': isRequired || undefined,
      })}
      {hasNote && (
        <p
          id={`${id}-note`}
          className={`mt-1.5 text-small ${error === undefined ? 'text-quiet' : 'text-bad'}`}
        >
          {error === undefined ? hint : <OwnDirection>{error}</OwnDirection>}
        </p>
      )}
    </div>
  )
}
