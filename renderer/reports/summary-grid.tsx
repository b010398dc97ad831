import type { ReactNode } from 'react'
import { FigureCard } from '#renderer/ui/figure-card.tsx'

/** The key figures of a report, side by side. */
export const SummaryGrid = ({ children }: { readonly children: ReactNode }) => (
  <div className="@container shrink-0">
    <div className="grid gap-3 p-4 @sm:grid-cols-2 @xl:grid-cols-3">{children}</div>
  </div>
)

interface SummaryProps {
  readonly label: ReactNode
  readonly value: ReactNode
}

export const Summary = (figure: SummaryProps) => <FigureCard isCompact {...figure} />
