import { memo, type ReactNode } from 'react'
import { CutText } from './cut-text.tsx'
import { type ColumnKind, DataTableCell, RowButton } from './data-table.tsx'

export interface Column<Row> {
  readonly title: string
  /** For screen readers only. */
  readonly isTitleHidden?: boolean
  /** In place of the title, such as a box that ticks all rows. */
  readonly heading?: ReactNode
  readonly kind?: ColumnKind
  readonly className?: string
  /** Pixels, or a CSS length such as "22%"; for tables with a `rowHeight`. */
  readonly width?: number | string
  /** Called on a click anywhere in the row; this column holds the `RowButton`. */
  readonly onOpen?: (row: Row) => void
  readonly cell: (row: Row) => ReactNode
}

interface RecordRowProps<Row> {
  readonly row: Row
  readonly columns: readonly Column<Row>[]
  /** In pixels; with a fixed height, each text takes one line. */
  readonly height?: number
  /** The `aria-rowindex`, for virtualized tables. */
  readonly position?: number
}

function PlainRow<Row>({ row, columns, height, position }: RecordRowProps<Row>) {
  const isEqual = height !== undefined
  return (
    <tr aria-rowindex={position} className="relative bg-raised hover:bg-surface" style={{ height }}>
      {columns.map(({ title, kind, className, onOpen, cell }) => {
        const content = cell(row)
        const shown = isEqual && typeof content === 'string' ? <CutText>{content}</CutText> : content
        return (
          <DataTableCell key={title} kind={kind} className={className}>
            {onOpen ? <RowButton onClick={() => onOpen(row)}>{shown}</RowButton> : shown}
          </DataTableCell>
        )
      })}
    </tr>
  )
}

/** Re-renders only when its record or the columns change. */
export const RecordRow = memo(PlainRow) as typeof PlainRow // memo drops the generic parameter
