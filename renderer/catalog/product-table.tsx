/*
 * Shows a page of products as a table, with edit and enable or disable buttons for users who have
 * those rights. The fact columns are built from the language, the reading direction and the window
 * width, and an action column is added when at least one right is there. The columns are memoized
 * and handed with the products to `RecordTable`. Clicks go straight to the caller's callbacks with
 * the row's product, and the table changes nothing itself.
 */
import { Pencil, Power, PowerOff } from 'lucide-react'
import { memo, useMemo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { ActiveBadge } from '#renderer/ui/active-badge.tsx'
import { Badge } from '#renderer/ui/badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { CutName } from '#renderer/ui/cut-text.tsx'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { type Direction, type Label, useDirection, useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { useMedia } from '#renderer/ui/use-media.ts'
import { products as labels } from './product-labels.ts'

interface ProductActions {
  readonly canUpdate: boolean
  readonly canDisable: boolean
  readonly onEdit: (product: SafeProductSummary) => void
  readonly onToggleActive: (product: SafeProductSummary) => void
}

interface ProductTableProps extends ProductActions {
  readonly products: readonly SafeProductSummary[]
}

const ROW_HEIGHT = 44
/**
 * The name is the one column without a width, so it gets what the others leave. In a smaller
 * window the fixed widths come to 768, or 862 with the actions, which leaves 188 of the 1050 for
 * the name.
 */
const TABLE_MIN_WIDTH = 1050
/** In a smaller window, the names need the room of what differs least. */
const WIDE_WINDOW = '(min-width: 1424px)'

/** One page of the catalog. Memoized, so that typing in the search doesn't re-render it. */
export const ProductTable = memo(function ProductTable({ products, ...actions }: ProductTableProps) {
  // The rest object `actions` is new on every render, so its members are taken out and listed one
  // by one as dependencies below. With the object itself there, the columns would be rebuilt each
  // time.
  const { canUpdate, canDisable, onEdit, onToggleActive } = actions
  const t = useT()
  const direction = useDirection()
  const isWide = useMedia(WIDE_WINDOW)
  const columns = useMemo(() => {
    const facts = factColumns(t, direction, isWide)
    // With neither right the whole column goes, rather than standing there empty. With one of the
    // two, the column stays and holds a single button.
    if (!canUpdate && !canDisable) return facts
    return [...facts, actionColumn(t, { canUpdate, canDisable, onEdit, onToggleActive })]
  }, [t, direction, isWide, canUpdate, canDisable, onEdit, onToggleActive])
  return <RecordTable rowHeight={ROW_HEIGHT} minWidth={TABLE_MIN_WIDTH} rows={products} columns={columns} />
})

type Text = (label: Label) => string

/**
 * Plain function, not a component: it may not call hooks, so the translator, direction and width
 * are passed in. `taxColumn` is declared further down, which works because this runs at render,
 * after the module has loaded.
 */
const factColumns = (t: Text, direction: Direction, isWide: boolean): Column<SafeProductSummary>[] => [
  { title: t(common.sku), kind: 'code', width: 100, cell: ({ sku }) => sku },
  {
    title: t(common.name),
    cell: ({ name, hasImage }) => (
      <div className="flex items-center gap-2 font-medium">
        <CutName>{name}</CutName>
        {isWide && hasImage && <Badge className="px-1.5!">{t(labels.hasImageBadge)}</Badge>}
      </div>
    ),
  },
  { title: t(labels.brand), width: 98, cell: ({ brand }) => brand?.name ?? '—' },
  {
    title: t(common.barcode),
    kind: 'code',
    width: 124,
    // The primary barcode if one is marked, else the first, else a dash. For two barcodes with
    // neither marked primary, the first is shown.
    cell: ({ barcodes }) => (barcodes.find(({ isPrimary }) => isPrimary) ?? barcodes[0])?.barcode ?? '—',
  },
  { title: t(common.unit), kind: 'center', width: 52, cell: ({ unit }) => unit.symbol },
  {
    title: t(labels.purchase),
    kind: 'money',
    width: 92,
    cell: ({ purchasePrice }) => formatMoney(purchasePrice),
  },
  {
    title: t(labels.selling),
    kind: 'money',
    width: 92,
    cell: ({ sellingPrice }) => formatMoney(sellingPrice),
  },
  ...(isWide ? [taxColumn(t)] : []),
  {
    title: t(labels.stockLimits),
    kind: 'quantity',
    width: 116,
    // same order as the column header: in Arabic the minimum is on the right
    cell: ({ minStock, maxStock }) => (
      <span dir={direction}>{maxStock === null ? minStock : `${minStock} / ${maxStock}`}</span>
    ),
  },
  {
    title: t(common.status),
    kind: 'status',
    width: 94,
    cell: ({ isActive }) => <ActiveBadge isActive={isActive} />,
  },
]

const taxColumn = (t: Text): Column<SafeProductSummary> => ({
  title: t(common.tax),
  kind: 'numeric',
  width: 74,
  // The rate is already a percentage: 15 is shown as 15.00%.
  cell: ({ taxRate }) => `${taxRate.toFixed(2)}%`,
})

const actionColumn = (
  t: Text,
  { canUpdate, canDisable, onEdit, onToggleActive }: ProductActions,
): Column<SafeProductSummary> => ({
  title: t(common.actions),
  kind: 'actions',
  width: 94,
  // The label carries the product's name, because the buttons show just an icon and would
  // otherwise sound alike in every row. The second button's label and icon name what a click will
  // do, not the present state: an active product offers to disable.
  cell: product => (
    <>
      {canUpdate && (
        <IconButton label={`${t(labels.editProductAria)} ${product.name}`} onClick={() => onEdit(product)}>
          <Pencil />
        </IconButton>
      )}
      {canDisable && (
        <IconButton
          label={`${t(product.isActive ? common.disable : common.enable)} ${product.name}`}
          onClick={() => onToggleActive(product)}
        >
          {product.isActive ? <PowerOff /> : <Power />}
        </IconButton>
      )}
    </>
  ),
})
