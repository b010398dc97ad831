import type { ReactNode } from 'react'
import { classes } from './classes.ts'
import { ALIGNMENT, type ColumnKind } from './data-table.tsx'

interface GridProps {
  /** A grid template such as `minmax(0, 1fr) 100px`, the same for the header and every row. */
  readonly columns: string
  readonly className?: string
}

/** One row of a line editor. */
export const FormLineGrid = ({
  columns,
  className,
  children,
}: GridProps & { readonly children: ReactNode }) => (
  <div className={classes('grid items-center gap-2', className)} style={{ gridTemplateColumns: columns }}>
    {children}
  </div>
)

interface FormLineGridHeaderProps extends GridProps {
  readonly labels: readonly { readonly label: string; readonly kind?: ColumnKind }[]
}

/** The captions above the rows, aligned as a table's are. They name no field: each needs a label of its own. */
export const FormLineGridHeader = ({ columns, className, labels }: FormLineGridHeaderProps) => (
  <FormLineGrid columns={columns} className={classes('text-small font-medium text-quiet', className)}>
    {labels.map(({ label, kind = 'text' }) => (
      <span key={label} className={ALIGNMENT[kind]}>
        {label}
      </span>
    ))}
  </FormLineGrid>
)
