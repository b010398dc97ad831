/*
 * Computes the figures of one branch's start page from the demo shop. The sales are narrowed to
 * the branch, then to today, and the money figures are sums over those in which a return counts
 * negative. Stock counts, top products and receivables come from the whole shop, because products
 * and customers carry no branch here. The trend, the cash variance and the restaurant figures are
 * fixed and don't follow from the sales.
 */
import { sumOf } from '#common/sum-of.ts'
import type { PosSyncOverview, PosSyncProduct, PosSyncSaleLine, PosSyncTopProduct } from '../shop-views.ts'
import { DEMO_BRANCHES } from './demo-branches.ts'
import { isExpiring, isLow, isOut } from './demo-products.ts'
import { demoRestaurant } from './demo-restaurant.ts'
import type { DemoSale } from './demo-sales.ts'
import type { DemoShop } from './demo-shop.ts'
import { demoInRange } from './demo-times.ts'
import { demoTrend7d } from './demo-trend.ts'

interface DemoOverview extends PosSyncOverview {
  readonly isDemo: true
}

export function buildDemoOverview(shop: DemoShop, branchId: string): DemoOverview {
  const { products, customers, zatca } = shop
  // An unknown branch borrows the first one's layout, but the sales are filtered by the id that
  // was asked for, so its sales figures are zero.
  const branch = DEMO_BRANCHES.find(({ id }) => id === branchId) ?? DEMO_BRANCHES[0]
  const isCafe = branch.templateLayout === 'cafe'
  const sales = shop.sales.filter(sale => sale.branchId === branchId)
  const today = sales.filter(sale => demoInRange(sale.completedAt, 'today'))
  const returned = sumOf(today.filter(isReturn), sale => sale.totalCents)
  const net = signedSum(today, sale => sale.totalCents)
  // Net already has the returns taken off, so adding them back gives the gross: 31,800 + 900 =
  // 32,700. A return still counts as a transaction and so lowers the average. Spreading false adds
  // nothing, so a retail branch has no restaurant key at all. The recent sales may be older than
  // today and rely on the newest-first order.
  return {
    branchId,
    businessMode: isCafe ? 'restaurant' : 'retail',
    todaySalesCents: net + returned,
    todayNetCents: net,
    todayProfitCents: demoProfit(today, products),
    todayTransactions: today.length,
    avgInvoiceCents: today.length ? Math.round(net / today.length) : 0,
    cashSalesCents: paidBy(today, method => method === 'cash'),
    cardSalesCents: paidBy(today, method => method === 'card'),
    creditSalesCents: paidBy(today, method => method !== 'cash' && method !== 'card'),
    returnsCents: returned,
    trend7d: demoTrend7d(),
    lowStockCount: products.filter(isLow).length,
    outOfStockCount: products.filter(isOut).length,
    expiringCount: products.filter(isExpiring).length,
    receivablesCents: sumOf(customers, customer => customer.balanceCents),
    receivablesCustomers: customers.filter(customer => customer.balanceCents > 0).length,
    zatcaPending: zatca.pending,
    zatcaRejected: zatca.rejected,
    topProducts: topProducts(products),
    recentSales: sales.slice(0, 6),
    cashVarianceCents: -12_000,
    shiftOpen: true,
    isDemo: true,
    ...(isCafe && { restaurant: demoRestaurant() }),
  }
}

/** Sales less the cost of the goods; VAT isn't taken off. */
function demoProfit(sales: readonly DemoSale[], products: readonly PosSyncProduct[]): number {
  // A product missing from the list costs 0, so its whole line would count as profit.
  const costs = new Map(products.map(product => [product.id, product.purchasePriceCents]))
  const costOf = (line: PosSyncSaleLine) => (costs.get(line.productId) ?? 0) * line.quantity
  // A returned labneh takes back its margin, not its price: -(900 - 620) = -280.
  return signedSum(sales, sale => sumOf(sale.lines, line => line.lineTotalCents - costOf(line)))
}

/**
 * Sums payments rather than sales, so that a sale paid with 5000 in cash and 3300 by card is split
 * between both figures.
 */
const paidBy = (sales: readonly DemoSale[], isWanted: (method: string) => boolean): number =>
  signedSum(sales, ({ payments }) =>
    sumOf(
      payments.filter(({ method }) => isWanted(method)),
      payment => payment.amountCents,
    ),
  )

/**
 * Ranks by the revenue of seven days stored with the product, not by the branch's sales. The sort
 * makes a copy, because the shop's product list is shared between calls and its order must stay.
 */
const topProducts = (products: readonly PosSyncProduct[]): PosSyncTopProduct[] =>
  products
    .toSorted((a, b) => b.sales7dRevenueCents - a.sales7dRevenueCents)
    .slice(0, 5)
    .map(({ id, name, sales7dQty, sales7dRevenueCents }) => ({
      id,
      name,
      qty: sales7dQty,
      revenueCents: sales7dRevenueCents,
    }))

const isReturn = (sale: DemoSale): boolean => sale.kind === 'return'

/** Returns count negative. */
const signedSum = (sales: readonly DemoSale[], amountOf: (sale: DemoSale) => number): number =>
  sumOf(sales, sale => (isReturn(sale) ? -amountOf(sale) : amountOf(sale)))
