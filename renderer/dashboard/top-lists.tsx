/*
 * Draws the dashboard's two rankings, products and cashiers, as titled cards. The exported
 * components translate their texts, give the rows a common `id` and describe their columns; both
 * pass all this to one private list, which shows either a table or a sentence for an empty day.
 * Nothing here sorts or shortens the rows, so they are handed on in the order in which they
 * arrive.
 */
import { formatMoney } from '#common/format-money.ts'
import type { DashboardSummary } from '#contract/dashboard.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { dashboard } from './dashboard-labels.ts'

type Product = DashboardSummary['topProducts'][number]
type Cashier = DashboardSummary['topCashiers'][number]

/**
 * Copies each product with `productId` as its `id`, which `TopList` demands of a row. The `id`
 * comes after the spread, so it would win over a field of the same name.
 */
export function TopProducts({ products }: { readonly products: readonly Product[] }) {
  const t = useT()
  return (
    <TopList
      title={t(dashboard.topProductsToday)}
      whenEmpty={t(dashboard.noSalesToday)}
      rows={products.map(product => ({ ...product, id: product.productId }))}
      columns={[
        {
          title: t(common.product),
          className: 'w-full wrap-anywhere',
          // Name and SKU each stand in their own `bdi`, so that an Arabic name and a Latin SKU
          // side by side can't reorder one another.
          cell: ({ productName, productSku }) => (
            <>
              <bdi>{productName}</bdi>{' '}
              <bdi className="inline-block max-w-full font-mono text-tiny text-quiet">{productSku}</bdi>
            </>
          ),
        },
        { title: t(common.qty), kind: 'quantity', cell: ({ quantitySold }) => quantitySold },
        {
          title: t(dashboard.revenue),
          kind: 'money',
          className: 'text-good',
          cell: ({ netRevenue }) => formatMoney(netRevenue),
        },
      ]}
    />
  )
}

export function TopCashiers({ cashiers }: { readonly cashiers: readonly Cashier[] }) {
  const t = useT()
  return (
    <TopList
      title={t(dashboard.topCashiersToday)}
      whenEmpty={t(dashboard.noCashierActivityToday)}
      rows={cashiers.map(cashier => ({ ...cashier, id: cashier.cashierId }))}
      columns={[
        {
          title: t(dashboard.cashier),
          className: 'w-full wrap-anywhere',
          cell: ({ cashierName }) => <bdi>{cashierName}</bdi>,
        },
        { title: t(dashboard.orders), kind: 'numeric', cell: ({ saleCount }) => saleCount },
        {
          title: t(dashboard.netSales),
          kind: 'money',
          className: 'text-good',
          // `netSales` reaches the column as a plain number and becomes text only here.
          cell: ({ netSales }) => formatMoney(netSales),
        },
      ]}
    />
  )
}

interface TopListProps<Row> {
  readonly title: string
  readonly whenEmpty: string
  readonly rows: readonly Row[]
  readonly columns: readonly Column<Row>[]
}

/**
 * `Row` is inferred from the caller's rows, so its `cell` functions are checked against those
 * fields, and rows without a string `id` don't compile.
 */
function TopList<Row extends { readonly id: string }>({
  title,
  whenEmpty,
  rows,
  columns,
}: TopListProps<Row>) {
  return (
    <Card className="flex flex-col">
      <h2 className="px-4 pt-3 font-semibold">{title}</h2>
      {rows.length ? (
        <RecordTable
          className="rounded-b-medium [&_tr:last-child>td]:border-b-0"
          columns={columns}
          rows={rows}
        />
      ) : (
        <p className="flex grow items-center justify-center px-4 py-10 text-quiet">{whenEmpty}</p>
      )}
    </Card>
  )
}
