import type { ReactNode } from 'react'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'

/** Scrolls the page to its content when that appears: in a small window it would be below the fold. */
export const InSight = ({ children }: { readonly children: ReactNode }) => (
  <div ref={bringIntoView} className="scroll-mb-6">
    {children}
  </div>
)
