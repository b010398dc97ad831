import type { ChangeEvent, ReactNode } from 'react'
import { classes } from './classes.ts'

interface FileChooserProps {
  /** Its accessible name. */
  readonly label: string
  /** Types or endings, as `image/png,.csv`. */
  readonly accept: string
  readonly disabled?: boolean
  readonly className?: string
  readonly onChoose: (file: File) => void
  readonly children: ReactNode
}

/** An area that opens the system's file chooser when it is pressed, and takes a file that is dropped on it. */
export function FileChooser({ label, accept, disabled, className, onChoose, children }: FileChooserProps) {
  const choose = ({ currentTarget: chooser }: ChangeEvent<HTMLInputElement>) => {
    const file = chooser.files?.[0]
    chooser.value = '' // so that the same file can be chosen again
    if (file && !disabled) onChoose(file)
  }
  return (
    <div
      aria-disabled={disabled || undefined}
      className={classes(
        'relative has-focus-visible:outline-2 has-focus-visible:outline-offset-2 has-focus-visible:outline-accent',
        className,
      )}
    >
      {children}
      {/* invisible on top of it all, it takes the clicks, the keys and the dropped files */}
      <input
        type="file"
        aria-label={label}
        title="" // the browser's own would say that no file is chosen
        accept={accept}
        aria-disabled={disabled || undefined}
        className="absolute inset-0 cursor-[inherit] opacity-0"
        onClick={event => disabled && event.preventDefault()}
        onChange={choose}
      />
    </div>
  )
}
