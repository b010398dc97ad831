import { Fragment, type ReactNode, type Ref, useCallback, useImperativeHandle, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { classes } from './classes.ts'
import { DataTable, TableArea } from './data-table.tsx'

export interface RowFinder {
  /** Scrolls the row into view and renders it at once, so that a key can move the focus into it. */
  reveal(index: number): Element | null
}

interface VirtualizedTableProps<Item> {
  readonly finder?: Ref<RowFinder>
  readonly items: readonly Item[]
  /** In pixels, of every row. */
  readonly rowHeight: number
  readonly minWidth?: number
  readonly className?: string
  readonly columnCount: number
  readonly colgroup: ReactNode
  readonly header: ReactNode
  /** A `tfoot`, which stays in sight. */
  readonly footer?: ReactNode
  readonly getKey: (item: Item, index: number) => string
  readonly renderRow: (item: Item, index: number) => ReactNode
}

/** Rows rendered beyond the visible ones, half of them above. */
const OVERSCAN = 6
/** The rendered range moves in steps of this many rows. */
const STRIDE = 2

/** A table with fixed-height rows that fills its `ListCard` and renders only those near the viewport. */
export function VirtualizedTable<Item>(props: VirtualizedTableProps<Item>) {
  const { items, rowHeight, minWidth, className, columnCount, colgroup, header, footer } = props
  const { finder, getKey, renderRow } = props
  const shownArea = useRef<HTMLDivElement>(null)
  const [topRow, setTopRow] = useState(0)
  const [height, setHeight] = useState(0)
  const measure = useCallback((area: HTMLDivElement) => {
    shownArea.current = area
    const observer = new ResizeObserver(() => flushSync(() => setHeight(area.clientHeight)))
    observer.observe(area)
    return () => observer.disconnect()
  }, [])
  const count = Math.ceil(height / rowHeight) + OVERSCAN
  // the list may have shrunk to less than the scroll position
  const first = Math.max(0, Math.min(topRow - OVERSCAN / 2, items.length - count))
  const end = Math.min(items.length, first + count)
  const follow = (area: Element) => {
    const row = Math.floor(area.scrollTop / rowHeight)
    // render before the next paint, or a fast scroll flashes blank rows
    flushSync(() => setTopRow(row - (row % STRIDE)))
  }
  useImperativeHandle(finder, () => ({
    reveal(index) {
      const area = shownArea.current
      if (!area) return null
      const heightOf = (part: 'thead' | 'tfoot') => area.querySelector(part)?.offsetHeight ?? 0
      const covered = heightOf('thead') + heightOf('tfoot')
      const atBottom = covered + (index + 1) * rowHeight - area.clientHeight
      area.scrollTop = Math.min(index * rowHeight, Math.max(area.scrollTop, atBottom))
      setHeight(area.clientHeight) // a table that has just appeared hasn't been measured yet
      follow(area)
      return area.querySelector(`[aria-rowindex="${index + 2}"]`)
    },
  }))
  return (
    <TableArea
      ref={measure}
      className={classes('grow', className)}
      onScroll={event => follow(event.currentTarget)}
    >
      <DataTable
        layout="fixed"
        minWidth={minWidth}
        className="[&_td]:px-2.5 [&_td]:py-0 [&_th]:px-2.5"
        aria-rowcount={items.length + (footer ? 2 : 1)}
      >
        {colgroup}
        <thead>{header}</thead>
        <tbody>
          <Spacer height={first * rowHeight} columnCount={columnCount} />
          {items.slice(first, end).map((item, index) => (
            <Fragment key={getKey(item, first + index)}>{renderRow(item, first + index)}</Fragment>
          ))}
          <Spacer height={(items.length - end) * rowHeight} columnCount={columnCount} />
        </tbody>
        {footer}
      </DataTable>
    </TableArea>
  )
}

interface SpacerProps {
  readonly height: number
  readonly columnCount: number
}

/** Takes up the height of the rows that aren't rendered. */
const Spacer = ({ height, columnCount }: SpacerProps) =>
  height > 0 && (
    <tr aria-hidden>
      <td colSpan={columnCount} style={{ height }} />
    </tr>
  )
