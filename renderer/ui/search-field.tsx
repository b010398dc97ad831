import { Search } from 'lucide-react'
import { classes } from './classes.ts'
import { Input } from './input.tsx'

interface SearchFieldProps {
  readonly label: string
  readonly placeholder?: string
  readonly value: string
  readonly onValueChange: (text: string) => void
  readonly className?: string
}

export function SearchField({
  label,
  placeholder = label,
  value,
  onValueChange,
  className,
}: SearchFieldProps) {
  return (
    <div className={classes('relative min-w-48 grow-12 basis-48', className)}>
      <Search className="pointer-events-none absolute inset-s-3 top-2.5 size-4 text-quiet" aria-hidden />
      <Input
        type="search"
        aria-label={label}
        placeholder={placeholder}
        className="ps-9"
        value={value}
        onChange={event => onValueChange(event.target.value)}
      />
    </div>
  )
}
