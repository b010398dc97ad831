/*
 * Shows that something is loading, as a line of its own or laid over content that is already
 * there. `Reloading` leaves its children mounted and changes only the classes around them, so
 * their state survives a reload, and it sets a `BusyLine` on top.
 */
import { LoaderCircle } from 'lucide-react'
import type { ReactNode } from 'react'
import { classes } from './classes.ts'
import { OwnDirection } from './own-direction.tsx'

interface BusyLineProps {
  readonly children: ReactNode
  readonly className?: string
}

/** A spinner with a message, as a polite live region. */
export const BusyLine = ({ children, className }: BusyLineProps) => (
  <p
    role="status"
    className={classes('flex h-full items-center justify-center gap-2.5 text-quiet', className)}
  >
    <LoaderCircle className="size-5 animate-spin" aria-hidden />
    <OwnDirection>{children}</OwnDirection>
  </p>
)

interface ReloadingProps {
  /**
   * Blocks the pointer on the content at once, but the dimming starts 150 ms later, so a quick
   * reload doesn't flicker.
   */
  readonly isBusy: boolean
  /**
   * Appears only while `isBusy` is true.
   */
  readonly label: string
  readonly className?: string
  readonly children: ReactNode
}

/** Keeps the old content in place, dimmed, during a reload, so that the layout doesn't jump. */
export const Reloading = ({ isBusy, label, className, children }: ReloadingProps) => (
  <div aria-busy={isBusy} className={classes('relative flex min-h-0 flex-col', className)}>
    <div
      className={classes(
        'flex min-h-0 grow flex-col transition-opacity',
        isBusy && 'pointer-events-none opacity-40 delay-150',
      )}
    >
      {children}
    </div>
    {isBusy && (
      <div className="late absolute inset-0 flex items-start justify-center pt-16">
        <div className="rounded-medium bg-raised px-4 py-2 shadow-high">
          <BusyLine>{label}</BusyLine>
        </div>
      </div>
    )}
  </div>
)
