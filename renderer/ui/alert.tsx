import { CircleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import { OwnDirection } from './own-direction.tsx'

interface AlertProps {
  readonly title?: string
  readonly children: ReactNode
}

/** An inline error message, announced at once by screen readers. */
export function Alert({ title, children }: AlertProps) {
  return (
    <div
      role="alert"
      className="flex items-start gap-2.5 rounded-medium bg-bad-soft px-3.5 py-2.5 text-bad wrap-anywhere"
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
