/*
 * Turns the overview of a branch into a sales report, so that both pages show the same sales
 * figures. The range is only handed back and selects nothing. The slowest products and the stock
 * value are worked out here, over the whole shop rather than the branch.
 */
import { sumOf } from '#common/sum-of.ts'
import type { PosSyncReport } from '../shop-views.ts'
import { buildDemoOverview } from './demo-overview.ts'
import type { DemoShop } from './demo-shop.ts'

interface DemoReport extends PosSyncReport {
  readonly isDemo: true
}

/** Today's figures, whatever the range. */
export function demoReport(shop: DemoShop, branchId: string, range: string): DemoReport {
  // The sort for the slow products copies the shared list and keeps ties in product order: labneh
  // and dates both sold 8, and labneh comes first.
  const overview = buildDemoOverview(shop, branchId)
  return {
    range,
    salesCents: overview.todaySalesCents,
    netCents: overview.todayNetCents,
    profitCents: overview.todayProfitCents,
    transactions: overview.todayTransactions,
    avgInvoiceCents: overview.avgInvoiceCents,
    topProducts: overview.topProducts,
    slowProducts: shop.products
      .toSorted((a, b) => a.sales7dQty - b.sales7dQty)
      .slice(0, 5)
      .map(({ id, name, sales7dQty, quantityOnHand }) => ({
        id,
        name,
        qty: sales7dQty,
        onHand: quantityOnHand,
      })),
    cashSalesCents: overview.cashSalesCents,
    cardSalesCents: overview.cardSalesCents,
    creditSalesCents: overview.creditSalesCents,
    receivablesCents: overview.receivablesCents,
    inventoryValueCents: sumOf(shop.products, product => product.stockValueCents),
    isDemo: true,
  }
}
