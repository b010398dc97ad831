import type { ComponentProps, ReactNode } from 'react'
import { FigureCard } from '#renderer/ui/figure-card.tsx'

/** The key figures of a report, side by side. */
export const SummaryGrid = ({ children }: { readonly children: ReactNode }) => (
  <div className="@container shrink-0">
    <div className="grid gap-2.5 p-2.5 @sm:grid-cols-2 @xl:grid-cols-3">{children}</div>
  </div>
)

export const Summary = (figure: ComponentProps<typeof FigureCard>) => <FigureCard isCompact {...figure} />
