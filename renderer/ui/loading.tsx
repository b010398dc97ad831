import { LoaderCircle } from 'lucide-react'
import type { ReactNode } from 'react'
import { classes } from './classes.ts'
import { OwnDirection } from './own-direction.tsx'

interface BusyLineProps {
  readonly children: ReactNode
  readonly className?: string
}

/** Says what is being waited for, politely. */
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
  readonly isBusy: boolean
  readonly label: string
  readonly className?: string
  readonly children: ReactNode
}

/** What was there stays in its place, dimmed, until the new answer comes: nothing jumps. */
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
