import type { ReactNode } from 'react'

interface FigureCardProps {
  readonly label: string
  readonly value: string
  readonly hint?: string
  readonly icon?: ReactNode
}

/** A key figure with its label. */
export const FigureCard = ({ label, value, hint, icon }: FigureCardProps) => (
  <section className="rounded-medium border bg-raised p-4">
    <h3 className="flex items-center gap-2 text-small text-quiet [&_svg]:size-4">
      {icon}
      {label}
    </h3>
    <p className="mt-1 text-figure font-semibold tabular-nums">
      <bdi>{value}</bdi>
    </p>
    {hint && <p className="text-small text-quiet">{hint}</p>}
  </section>
)
