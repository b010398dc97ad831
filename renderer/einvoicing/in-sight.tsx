import type { ReactNode } from 'react'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'

interface InSightProps {
  readonly when?: boolean
  readonly children: ReactNode
}

/** Scrolls the page to its content when that appears: in a small window it would be below the fold. */
export const InSight = ({ when = true, children }: InSightProps) => (
  <div ref={when ? bringIntoView : undefined} className="scroll-mb-6">
    {children}
  </div>
)
