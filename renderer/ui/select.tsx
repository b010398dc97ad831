import type { ComponentProps } from 'react'
import { classes } from './classes.ts'
import { FIELD_LOOK } from './input.tsx'
import './select.css'

export interface Option<Value extends string> {
  readonly value: Value
  readonly text: string
}

interface SelectProps<Value extends string> extends Omit<ComponentProps<'select'>, 'value' | 'onChange'> {
  readonly options: readonly Option<Value>[]
  readonly value: Value | ''
  readonly onValueChange: (value: Value) => void
  /** Shown while nothing is chosen. */
  readonly placeholder?: string
}

/** One of a few known values. */
export function Select<Value extends string>({
  options,
  value,
  onValueChange,
  placeholder,
  className,
  ...others
}: SelectProps<Value>) {
  return (
    <select
      className={classes(FIELD_LOOK, 'h-9 ps-3 pe-2', className)}
      value={value}
      onChange={event => {
        const chosen = options.find(option => option.value === event.target.value)
        if (chosen) onValueChange(chosen.value)
      }}
      {...others}
    >
      {placeholder !== undefined && (
        <option value="" disabled hidden>
          {placeholder}
        </option>
      )}
      {options.map(option => (
        <option key={option.value} value={option.value}>
          {option.text}
        </option>
      ))}
    </select>
  )
}
