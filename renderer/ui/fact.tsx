import type { ReactNode } from 'react'

interface FactProps {
  readonly label: string
  readonly children: ReactNode
}

/** One value under its label, inside a `dl`. */
export const Fact = ({ label, children }: FactProps) => (
  <div className="min-w-0 wrap-anywhere">
    <dt className="mb-1 text-small text-quiet">{label}</dt>
    <dd>{children}</dd>
  </div>
)
