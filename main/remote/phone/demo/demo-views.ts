/*
 * Answers the phone's requests from an invented shop. The views share one cached shop, so lists,
 * details and figures asked for within the same hour agree. It is built at the first request that
 * needs it, and the views then only filter it or look things up.
 */
import { plainText } from '#common/plain-text.ts'
import { nowMs } from '#main/runtime/index.ts'
import type { PosSyncProduct, ShopViews } from '../shop-views.ts'
import { DEMO_BRANCHES } from './demo-branches.ts'
import { buildDemoOverview } from './demo-overview.ts'
import { isExpiring, isLow, isOut } from './demo-products.ts'
import { demoReport } from './demo-report.ts'
import { buildDemoShop, type DemoShop } from './demo-shop.ts'
import { demoInRange } from './demo-times.ts'

const HOUR_MS = 3_600_000

/** A lively shop to try the phone's application with. It reads nothing of the real one. */
export function demoViews(): ShopViews {
  let latest: { readonly hour: number; readonly shop: DemoShop } | undefined
  /** Built anew every hour, so that its sales are always of the last hours, on a till that runs for weeks. */
  function shop(): DemoShop {
    // Counts hours since the epoch rather than hours of the day, so the same hour on another day
    // also leads to a new shop.
    const hour = Math.floor(nowMs() / HOUR_MS)
    // Without a shop yet, the left side is undefined and differs from any hour, so the first call
    // builds one.
    if (latest?.hour !== hour) latest = { hour, shop: buildDemoShop() }
    return latest.shop
  }
  return {
    branches: async () => DEMO_BRANCHES,
    overview: async branchId => buildDemoOverview(shop(), branchId),
    sales: async (branchId, range) =>
      shop().sales.filter(sale => sale.branchId === branchId && demoInRange(sale.completedAt, range)),
    sale: async id => withId(shop().sales, id),
    products: async (filter, search) =>
      shop().products.filter(product => isFound(product, search) && passes(product, filter)),
    product: async id => withId(shop().products, id),
    alerts: async () => shop().alerts,
    customers: async () => shop().customers,
    async customer(id) {
      const { customers, statements } = shop()
      const customer = withId(customers, id)
      // An unknown id gives null and not an empty account; a known customer without movements gets
      // an empty statement.
      return customer && { customer, statement: statements.get(id) ?? [] }
    },
    report: async (branchId, range) => demoReport(shop(), branchId, range),
    zatca: async () => shop().zatca,
  }
}

const withId = <Item extends { readonly id: string }>(items: readonly Item[], id: string): Item | null =>
  items.find(item => item.id === id) ?? null

/**
 * Both sides go through plainText, so that " MILK " finds "Fresh milk 1 l".
 */
const isFound = ({ name, nameAr, sku, barcode }: PosSyncProduct, search: string): boolean =>
  plainText([name, nameAr, sku, barcode].join(' ')).includes(plainText(search))

/**
 * Expiring goes by the date, but expired by the quantity set apart: laban is found through its 6
 * expired pieces.
 */
function passes(product: PosSyncProduct, filter: string): boolean {
  switch (filter) {
    case 'low':
      return isLow(product)
    case 'out':
      return isOut(product)
    case 'expiring':
      return isExpiring(product)
    case 'expired':
      return product.expiredQty > 0
    case 'damaged':
      return product.damagedQty > 0
    // "all" ends here, and so does a filter that isn't known: neither hides anything.
    default:
      return true
  }
}
