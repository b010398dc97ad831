/*
 * A search box with an icon, whose text belongs to the parent: each change goes out through
 * `onValueChange` and comes back as `value`. Enter selects the text and calls nothing.
 */
import { Search } from 'lucide-react'
import type { ReactNode } from 'react'
import { classes } from './classes.ts'
import { Input } from './input.tsx'

interface SearchFieldProps {
  readonly label: string
  readonly placeholder?: string
  readonly icon?: ReactNode
  readonly value: string
  readonly onValueChange: (text: string) => void
  readonly className?: string
}

/**
 * The label is the accessible name and, unless a placeholder is given, the hint in the empty
 * field. A `className` replaces the default sizing instead of adding to it.
 */
export function SearchField({
  label,
  placeholder = label,
  icon = <Search />,
  value,
  onValueChange,
  className = 'min-w-48 grow-12 basis-48',
}: SearchFieldProps) {
  return (
    <div className={classes('relative', className)}>
      <span className="pointer-events-none absolute inset-s-3 top-1/2 -translate-y-1/2 text-quiet [&_svg]:size-4">
        {icon}
      </span>
      <Input
        type="search"
        aria-label={label}
        placeholder={placeholder}
        className="ps-9 [&::-webkit-search-cancel-button]:grayscale"
        value={value}
        onChange={event => onValueChange(event.target.value)}
        onKeyDown={event => {
          // select on a scanner's trailing Enter, so that the next scan replaces the text
          if (event.key === 'Enter') event.currentTarget.select()
        }}
      />
    </div>
  )
}
