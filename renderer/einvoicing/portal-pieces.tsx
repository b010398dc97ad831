/*
 * Two small building blocks for the portal's tabs, a titled card and a list of labelled values,
 * which hold no state and draw just what they are given.
 */
import type { ReactNode } from 'react'
import { classes } from '#renderer/ui/classes.ts'
import { Card } from '#renderer/ui/page.tsx'

interface BoxProps {
  readonly title: string
  readonly children: ReactNode
}

/** A titled card of a tab. */
export const Box = ({ title, children }: BoxProps) => (
  <Card className="flex flex-col gap-3 p-5">
    <h2 className="text-large font-semibold">{title}</h2>
    {children}
  </Card>
)

interface InfoRowsProps {
  /**
   * The label is also the React key, so it must not occur twice in one list. Values are isolated
   * from the text around them, which keeps a Latin serial number in order beside an Arabic label.
   */
  readonly rows: readonly (readonly [label: string, value: string | number])[]
  readonly className?: string
}

/** One line for each label and its value. */
export const InfoRows = ({ rows, className }: InfoRowsProps) => (
  <dl className={classes('grid gap-x-8', className)}>
    {rows.map(([label, value]) => (
      <div key={label} className="flex min-w-0 items-baseline justify-between gap-4 border-b py-2">
        <dt className="shrink-0 text-quiet">{label}</dt>
        <dd className="min-w-0 text-end font-medium wrap-anywhere">
          <bdi>{value}</bdi>
        </dd>
      </div>
    ))}
  </dl>
)
