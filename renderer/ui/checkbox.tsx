/*
 * Renders a native checkbox with its label and an optional second line. It keeps no state: a click
 * reports the new value, and the tick changes once the caller passes it back as `checked`.
 */
import type { ReactNode } from 'react'
import { classes } from './classes.ts'
import './checkbox.css'

interface CheckboxProps {
  readonly checked: boolean
  readonly onCheckedChange: (checked: boolean) => void
  readonly disabled?: boolean
  /** Secondary text under the label. */
  readonly description?: ReactNode
  readonly className?: string
  readonly children: ReactNode
}

/** A checkbox with a clickable label. */
export function Checkbox({
  checked,
  onCheckedChange,
  disabled,
  description,
  className,
  children,
}: CheckboxProps) {
  // The `label` element wraps the input, so a click on the text or the description toggles it
  // without an `id`.
  return (
    <label className={classes('flex items-start gap-2.5', className)}>
      <input
        type="checkbox"
        className="tick-box mt-0.75 size-4 shrink-0"
        checked={checked}
        disabled={disabled}
        onChange={event => onCheckedChange(event.target.checked)}
      />
      <span className="min-w-0">
        {children}
        {description && <span className="block text-small text-quiet">{description}</span>}
      </span>
    </label>
  )
}
