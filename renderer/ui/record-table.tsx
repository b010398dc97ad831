import type { ReactNode } from 'react'
import {
  type ColumnKind,
  DataTable,
  DataTableCell,
  DataTableHead,
  RowButton,
  TableArea,
} from './data-table.tsx'

export interface Column<Row> {
  readonly title: string
  /** For screen readers only. */
  readonly isTitleHidden?: boolean
  readonly kind?: ColumnKind
  readonly className?: string
  /** Pressing the row anywhere opens it; the button that does so stands in this column. */
  readonly onOpen?: (row: Row) => void
  readonly cell: (row: Row) => ReactNode
}

interface RecordTableProps<Row> {
  readonly columns: readonly Column<Row>[]
  readonly rows: readonly Row[]
  readonly minWidth?: number
  readonly className?: string
}

/** One line for each record, under titles that stay in sight. */
export const RecordTable = <Row extends { readonly id: string }>({
  columns,
  rows,
  minWidth,
  className,
}: RecordTableProps<Row>) => (
  <TableArea className={className}>
    <DataTable minWidth={minWidth}>
      <thead>
        <tr>
          {columns.map(({ title, isTitleHidden, kind }) => (
            <DataTableHead key={title} kind={kind}>
              {isTitleHidden ? <span className="sr-only">{title}</span> : title}
            </DataTableHead>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map(row => (
          <tr key={row.id} className="relative hover:bg-surface">
            {columns.map(({ title, kind, className, onOpen, cell }) => (
              <DataTableCell key={title} kind={kind} className={className}>
                {onOpen ? <RowButton onClick={() => onOpen(row)}>{cell(row)}</RowButton> : cell(row)}
              </DataTableCell>
            ))}
          </tr>
        ))}
      </tbody>
    </DataTable>
  </TableArea>
)
