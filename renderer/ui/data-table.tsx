import type { ComponentProps } from 'react'
import { classes } from './classes.ts'
import { ScrollArea } from './scroll-area.tsx'
import './data-table.css'

/** A column's content type, which sets the alignment of its header and cells. */
export type ColumnKind =
  'text' | 'money' | 'quantity' | 'numeric' | 'date' | 'code' | 'status' | 'actions' | 'center'

export const ALIGNMENT: Readonly<Record<ColumnKind, string>> = {
  text: 'text-start',
  // right-aligned in Arabic too: digits run left to right, so this lines up the decimal points
  money: 'text-right',
  quantity: 'text-right',
  numeric: 'text-right',
  date: 'text-start',
  code: 'text-start',
  status: 'text-start',
  actions: 'text-end w-px pinned-column',
  center: 'text-center',
}

const BODY: Readonly<Record<ColumnKind, string>> = {
  text: '',
  money: 'font-medium tabular-nums whitespace-nowrap',
  quantity: 'font-medium tabular-nums whitespace-nowrap',
  numeric: 'tabular-nums whitespace-nowrap',
  date: 'text-quiet tabular-nums whitespace-nowrap',
  code: 'font-mono text-small wrap-anywhere',
  status: 'whitespace-nowrap',
  actions: 'whitespace-nowrap bg-inherit',
  center: '',
}

/** The scroll container of a table; as high as its `ListCard`, or at most the window. */
export const TableArea = ({ className, ...others }: ComponentProps<typeof ScrollArea>) => (
  <ScrollArea className={classes('max-h-window overflow-auto rounded-t-medium', className)} {...others} />
)

/** Rendered left to right: in Arabic text their signs and parts would be reordered. */
const FIGURES: ReadonlySet<ColumnKind> = new Set(['money', 'quantity', 'numeric', 'date', 'code'])

/** A column can get so narrow that it breaks a code anywhere. One that fits into the narrowest stays whole. */
const isShort = (code: unknown): boolean =>
  (typeof code === 'string' || typeof code === 'number') && String(code).length <= 8

interface DataTableProps extends ComponentProps<'table'> {
  /** In pixels; a narrower container scrolls horizontally. */
  readonly minWidth?: number
  readonly layout?: 'auto' | 'fixed'
}

export const DataTable = ({ minWidth, layout = 'auto', style, className, ...others }: DataTableProps) => (
  <table
    className={classes('w-full border-separate border-spacing-0', className)}
    style={{ tableLayout: layout, minWidth, ...style }}
    {...others}
  />
)

/** The sum of all rows, which stays in sight; with a double line under it, as in a ledger. */
export const DataTableTotals = ({ children }: ComponentProps<'tfoot'>) => (
  // a shadow for the line above: it covers the border of the last row
  <tfoot className="sticky bottom-0 bg-raised *:*:border-b-3! *:*:border-double *:*:border-edge! *:*:font-semibold! *:*:shadow-[0_-1px_var(--line)]">
    {children}
  </tfoot>
)

interface CellProps {
  readonly kind?: ColumnKind
}

export const DataTableHead = ({ kind = 'text', className, ...others }: ComponentProps<'th'> & CellProps) => (
  <th
    scope="col"
    className={classes(
      'sticky top-0 z-10 border-b bg-raised px-4 py-2.5 text-small font-medium text-quiet whitespace-nowrap',
      ALIGNMENT[kind],
      className,
    )}
    {...others}
  />
)

export const DataTableCell = ({
  kind = 'text',
  className,
  children,
  ...others
}: ComponentProps<'td'> & CellProps) => (
  <td
    className={classes(
      'border-b px-4 py-2',
      ALIGNMENT[kind],
      BODY[kind],
      kind === 'code' && isShort(children) && 'whitespace-nowrap',
      className,
    )}
    {...others}
  >
    {FIGURES.has(kind) ? <bdi>{children}</bdi> : children}
  </td>
)

/** Stretches its click area over the whole row, which must be `relative`. */
export const RowButton = ({ className, ...others }: ComponentProps<'button'>) => (
  <button
    type="button"
    className={classes(
      'text-start outline-none after:absolute after:inset-0 focus-visible:after:outline-2 focus-visible:after:-outline-offset-2 focus-visible:after:outline-accent',
      className,
    )}
    {...others}
  />
)

interface ColumnGroupProps {
  /** Pixels, a CSS length such as "22%", or undefined for automatic. */
  readonly widths: readonly (number | string | undefined)[]
}

export const DataTableColGroup = ({ widths }: ColumnGroupProps) => (
  <colgroup>
    {widths.map((width, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: columns are identified by position
      <col key={index} style={{ width }} />
    ))}
  </colgroup>
)
