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

/** A few facts as large tiles, which fill the flex column that they stand in. */
export const FactTiles = ({ children }: Pick<FactProps, 'children'>) => (
  <dl className="grid grow grid-cols-2 gap-3 tabular-nums *:content-center *:rounded-medium *:border *:px-5 *:py-3 [&_dd]:text-title [&_dd]:font-semibold">
    {children}
  </dl>
)
