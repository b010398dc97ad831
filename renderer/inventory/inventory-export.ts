/*
 * Turns stock items and movements into tables for a workbook, and reads the paged lists that fill
 * them. Each sheet is described once as a list of columns, from which headings, cells and the
 * optional footer are all derived, so they can't fall out of step. Labels are resolved here by
 * direction, without React, which lets tests call these functions directly.
 */
import { fromCents, toCents } from '#common/decimal.ts'
import { type Direction, type Label, shellLabel } from '#common/label.ts'
import type {
  InventoryListQuery,
  SafeInventoryMovementSummary,
  SafeStockItemSummary,
} from '#contract/inventory.ts'
import { type Cell, type ExportColumn, type ExportTable, MAX_ROWS } from '#contract/table-export.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDate, formatDateTime } from '#renderer/ui/format-date.ts'
import { inventory, MOVE_AR, statusLabels } from './inventory-labels.ts'

const PAGE_SIZE = 100

type ReadPage<Row> = (paging: { page: number; pageSize: number }) => Promise<{ items: Row[]; total: number }>

/** Reads a list to its end, or as far as a sheet holds. */
export async function readAllPages<Row>(readPage: ReadPage<Row>, keyOf: (row: Row) => string) {
  // by key: a sale meanwhile pushes rows that were read already onto the next page
  const rows = new Map<string, Row>()
  // The total is taken afresh from each answer, so a list that grows meanwhile is still read to
  // its end. With 250 rows the third page ends it, as 300 >= 250; an empty list ends after its
  // first page.
  for (let page = 1; ; page++) {
    const { items, total } = await readPage({ page, pageSize: PAGE_SIZE })
    // Setting a key again keeps its first place in the map, so a repeated row gets its newer
    // values without changing the order.
    for (const row of items) rows.set(keyOf(row), row)
    const isAtEnd = page * PAGE_SIZE >= total
    // Overlapping pages can carry the map past the limit, so the rows are sliced. Exactly
    // `MAX_ROWS` rows with the end reached doesn't count as cut short.
    if (isAtEnd || rows.size >= MAX_ROWS)
      return {
        rows: [...rows.values()].slice(0, MAX_ROWS),
        total,
        isCutShort: !isAtEnd || rows.size > MAX_ROWS,
      }
  }
}

type Column<Row> = readonly [
  label: Label,
  kind: ExportColumn['kind'],
  cell: (row: Row) => Cell,
  footer?: Cell,
]

const sectionOf = <Row>(columns: readonly Column<Row>[], rows: readonly Row[], direction: Direction) => ({
  columns: columns.map(([label, kind]) => ({ label: shellLabel(label, direction), kind })),
  rows: rows.map(row => columns.map(([, , cell]) => cell(row))),
})

/**
 * A missing date becomes an empty cell.
 */
const dayOf = (iso: string | null | undefined): Cell => (iso ? formatDate(iso) : null)

export function stockExport(
  items: readonly SafeStockItemSummary[],
  status: InventoryListQuery['status'],
  direction: Direction,
): ExportTable {
  const t = (label: Label) => shellLabel(label, direction)
  const sumOf = (figure: (item: SafeStockItemSummary) => number) =>
    items.reduce((sum, item) => sum + figure(item), 0)
  // One unknown valuation leaves the whole total blank, as a partial sum would pass for the full
  // value. The `?? 0` below only satisfies the type checker.
  const isValued = items.every(item => item.valuation !== null)
  const totalValue = isValued ? fromCents(sumOf(item => toCents(item.valuation ?? 0))) : null
  // The order here is the order in the sheet. Zero quantities in the expiring, expired and damaged
  // columns become blanks through `|| null`, whereas a zero on hand stays.
  const columns: Column<SafeStockItemSummary>[] = [
    [common.sku, 'text', item => item.sku],
    [common.product, 'text', item => item.name, t(common.total)],
    [inventory.onHand, 'number', item => item.quantityOnHand, sumOf(item => item.quantityOnHand)],
    [inventory.min, 'number', item => item.minStock],
    [inventory.unitCost, 'money', item => item.purchasePrice],
    [inventory.valuation, 'money', item => item.valuation, totalValue],
    [inventory.nearestExpiry, 'date', item => dayOf(item.nearestExpiry)],
    [inventory.expiringSoon, 'number', item => item.expiringSoonQuantity || null],
    [inventory.expired, 'number', item => item.expiredQuantity || null],
    [inventory.damaged, 'number', item => item.damagedQuantity || null],
    [common.status, 'text', item => t(statusLabels[item.status])],
  ]
  // The footer uses `??`, so a total of 0 is still written. The subtitle is the bare status code
  // in both languages.
  return {
    title: t(inventory.title),
    subtitle: status === 'all' ? undefined : status,
    fileName: 'inventory',
    sections: [
      { ...sectionOf(columns, items, direction), footer: columns.map(([, , , footer]) => footer ?? null) },
    ],
  }
}

export function movementsExport(
  movements: readonly SafeInventoryMovementSummary[],
  direction: Direction,
): ExportTable {
  // `MOVE_AR` lacks some types, and those keep their code, as all do in a left-to-right export.
  const columns: Column<SafeInventoryMovementSummary>[] = [
    [inventory.when, 'date', row => formatDateTime(row.createdAt)],
    [common.type, 'text', ({ type }) => (direction === 'rtl' && MOVE_AR[type]) || type],
    [common.product, 'text', row => row.productName],
    [inventory.variance, 'number', row => row.quantityDelta],
    [inventory.expiryDate, 'date', row => dayOf(row.expiresAt)],
    [inventory.actor, 'text', row => row.actor?.displayName ?? null],
    [common.notes, 'text', row => row.notes],
  ]
  return {
    title: shellLabel(inventory.stockMovements, direction),
    fileName: 'stock-movements',
    sections: [sectionOf(columns, movements, direction)],
  }
}
