import type { ReactNode } from 'react'
import { classes } from './classes.ts'

interface FigureCardProps {
  readonly label: ReactNode
  readonly value: ReactNode
  readonly hint?: string
  readonly icon?: ReactNode
  /** For a figure that asks for attention. */
  readonly tone?: 'warn'
  /** For many cards in one row. */
  readonly isCompact?: boolean
}

/** A key figure with its label. */
export const FigureCard = ({ label, value, hint, icon, tone, isCompact }: FigureCardProps) => (
  <section
    className={classes(
      'rounded-medium border',
      isCompact ? 'px-3 py-1.5' : 'p-4',
      tone ? 'border-warn bg-warn-soft text-warn' : 'bg-raised',
    )}
  >
    <h3 className="flex items-center gap-2 text-small text-quiet [&_svg]:size-4">
      {icon}
      {label}
    </h3>
    <p className={classes('font-semibold tabular-nums', isCompact ? 'text-large' : 'mt-1 text-figure')}>
      <bdi>{value}</bdi>
    </p>
    {hint && <p className="text-small text-quiet">{hint}</p>}
  </section>
)
