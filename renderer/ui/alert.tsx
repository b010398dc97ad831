import { CircleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import { classes } from './classes.ts'
import { OwnDirection } from './own-direction.tsx'

const TONES = { bad: 'bg-bad-soft text-bad', warn: 'bg-warn-soft text-warn' } as const

interface AlertProps {
  readonly tone?: keyof typeof TONES
  readonly title?: string
  readonly children: ReactNode
}

/** An inline error or warning, announced at once by screen readers. */
export function Alert({ tone = 'bad', title, children }: AlertProps) {
  return (
    <div
      role="alert"
      className={classes('flex items-start gap-2.5 rounded-medium px-3.5 py-2.5 wrap-anywhere', TONES[tone])}
    >
      <CircleAlert className="mt-0.5 size-4.5 shrink-0" aria-hidden />
      {/* title and message may each be in a different language from the screen */}
      <div className="min-w-0">
        {title && (
          <p className="font-semibold">
            <OwnDirection>{title}</OwnDirection>
          </p>
        )}
        <OwnDirection>{children}</OwnDirection>
      </div>
    </div>
  )
}
