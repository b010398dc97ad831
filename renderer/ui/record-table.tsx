import type { Ref } from 'react'
import { DataTable, DataTableColGroup, DataTableHead, DataTableTotals, TableArea } from './data-table.tsx'
import { type Column, RecordRow } from './record-row.tsx'
import { type RowFinder, VirtualizedTable } from './virtualized-table.tsx'

export type { Column }

interface RecordTableProps<Row> {
  readonly columns: readonly Column<Row>[]
  readonly rows: readonly Row[]
  /** The sums of all rows, shown below them. */
  readonly totals?: Row
  readonly minWidth?: number
  readonly className?: string
  /**
   * A fixed row height in pixels, which virtualizes a long list. Memoize `columns` then, or every row re-
   * renders with the page.
   */
  readonly rowHeight?: number
  /** For a table with a `rowHeight`. */
  readonly finder?: Ref<RowFinder>
}

/** One row for each record, under a sticky header. */
export function RecordTable<Row extends { readonly id: string }>(props: RecordTableProps<Row>) {
  const { columns, rows, totals, minWidth, className, rowHeight, finder } = props
  const titles = (
    <tr>
      {columns.map(({ title, isTitleHidden, heading, kind }) => (
        <DataTableHead key={title} kind={kind}>
          {heading ?? (isTitleHidden ? <span className="sr-only">{title}</span> : title)}
        </DataTableHead>
      ))}
    </tr>
  )
  const footer = totals && (
    <DataTableTotals>
      <RecordRow row={totals} columns={columns} height={rowHeight} position={rowHeight && rows.length + 2} />
    </DataTableTotals>
  )
  if (rowHeight === undefined)
    return (
      <TableArea className={className}>
        <DataTable minWidth={minWidth}>
          <thead>{titles}</thead>
          <tbody>
            {rows.map(row => (
              <RecordRow key={row.id} row={row} columns={columns} />
            ))}
          </tbody>
          {footer}
        </DataTable>
      </TableArea>
    )
  return (
    <VirtualizedTable
      finder={finder}
      rowHeight={rowHeight}
      items={rows}
      minWidth={minWidth}
      className={className}
      columnCount={columns.length}
      colgroup={<DataTableColGroup widths={columns.map(({ width }) => width)} />}
      header={titles}
      footer={footer}
      getKey={({ id }) => id}
      renderRow={(row, index) => (
        // `aria-rowindex` starts at 1, with the header row
        <RecordRow row={row} columns={columns} height={rowHeight} position={index + 2} />
      )}
    />
  )
}
