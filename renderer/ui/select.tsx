import { type ComponentProps, useEffect, useRef } from 'react'
import { classes } from './classes.ts'
import { FIELD_LOOK } from './input.tsx'
import './select.css'

export interface Option<Value extends string> {
  readonly value: Value
  readonly text: string
  /** Listed in a dropdown, but not to be chosen. */
  readonly disabled?: boolean
}

interface SelectProps<Value extends string> extends Omit<ComponentProps<'select'>, 'value' | 'onChange'> {
  readonly options: readonly Option<Value>[]
  readonly value: Value | ''
  readonly onValueChange: (value: Value) => void
  /** Shown while nothing is chosen. */
  readonly placeholder?: string
}

// without `:open` support the list is a native popup, which handles its own keys
const OPEN = CSS.supports('selector(:open)') ? ':open' : ':not(*)'

export function Select<Value extends string>({
  options,
  value,
  onValueChange,
  placeholder,
  className,
  ...others
}: SelectProps<Value>) {
  const field = useRef<HTMLSelectElement>(null)
  useEffect(() => {
    // Escape closes only the open list, not the dialog around it
    const keepEscape = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && field.current?.matches(OPEN)) event.stopImmediatePropagation()
    }
    window.addEventListener('keydown', keepEscape, { capture: true })
    return () => window.removeEventListener('keydown', keepEscape, { capture: true })
  }, [])
  return (
    <select
      ref={field}
      className={classes(FIELD_LOOK, 'h-9 ps-3 pe-2', className)}
      value={value}
      onChange={event => {
        const chosen = options.find(option => option.value === event.target.value)
        if (chosen) onValueChange(chosen.value)
      }}
      {...others}
    >
      {/* in the open list too, where it has the focus: a habitual Enter would choose the first option */}
      {placeholder !== undefined && value === '' && <option value="">{placeholder}</option>}
      {options.map(option => (
        <option key={option.value} value={option.value} disabled={option.disabled}>
          {option.text}
        </option>
      ))}
    </select>
  )
}
