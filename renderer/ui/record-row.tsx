import { memo, type ReactNode } from 'react'
import { CutText } from './cut-text.tsx'
import { type ColumnKind, DataTableCell, RowButton } from './data-table.tsx'

export interface Column<Row> {
  readonly title: string
  /** For screen readers only. */
  readonly isTitleHidden?: boolean
  readonly kind?: ColumnKind
  readonly className?: string
  /** Pixels, or a length such as "22%", for a table of equal rows. */
  readonly width?: number | string
  /** Pressing the row anywhere opens it; the button that does so stands in this column. */
  readonly onOpen?: (row: Row) => void
  readonly cell: (row: Row) => ReactNode
}

interface RecordRowProps<Row> {
  readonly row: Row
  readonly columns: readonly Column<Row>[]
  /** In pixels; then each text takes one line. */
  readonly height?: number
  /** Its place among all rows of the table, for screen readers, where not all of them are drawn. */
  readonly position?: number
}

function DrawnRow<Row>({ row, columns, height, position }: RecordRowProps<Row>) {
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

/** Drawn again only when its record or the columns change. */
export const RecordRow = memo(DrawnRow) as typeof DrawnRow // memo would forget what kind of record it is
