import type { ChangeEvent, ReactNode } from 'react'
import { classes } from './classes.ts'

interface FileChooserProps {
  /** Its accessible name. */
  readonly label: string
  /** MIME types or file extensions, such as `image/png,.csv`. */
  readonly accept: string
  /** Takes several files at once. */
  readonly multiple?: boolean
  readonly disabled?: boolean
  readonly className?: string
  readonly onChoose: (file: File, ...others: File[]) => void
  readonly children: ReactNode
}

/** A drop zone that opens the system's file dialog on click. */
export function FileChooser(props: FileChooserProps) {
  const { label, accept, multiple, disabled, className, onChoose, children } = props
  const choose = ({ currentTarget: chooser }: ChangeEvent<HTMLInputElement>) => {
    const [file, ...others] = chooser.files ?? []
    chooser.value = '' // so that the same file can be chosen again
    if (file && !disabled) onChoose(file, ...others)
  }
  return (
    <div
      aria-disabled={disabled || undefined}
      className={classes(
        'file-chooser relative has-focus-visible:outline-2 has-focus-visible:outline-offset-2 has-focus-visible:outline-accent',
        className,
      )}
    >
      {children}
      {/* an invisible overlay that receives the clicks, keys and dropped files */}
      <input
        type="file"
        aria-label={label}
        title="" // suppresses the browser's "No file chosen" tooltip
        accept={accept}
        multiple={multiple}
        aria-disabled={disabled || undefined}
        className="absolute inset-0 cursor-[inherit] opacity-0"
        onClick={event => disabled && event.preventDefault()}
        onChange={choose}
      />
    </div>
  )
}
