/*
 * Cuts product and cashier figures down to short lists for the dashboard. Both functions filter
 * before they cut, so that empty entries take no place; only topProducts sorts, as its input may
 * come in another order.
 */
import { fromCents } from '#common/decimal.ts'
import type { DashboardSummary } from '#contract/dashboard.ts'
import type { CashierSales } from '../sales/cashier-sales.ts'
import { byRevenue, type ProductSales } from '../sales/product-sales.ts'

/**
 * Counted after the filters. A product with 8 sold and 1 returned is listed with 7; one with 3
 * sold and 3 returned stays only if its revenue is not 0.
 */
const TOP_LIMIT = 5

/** Without products that were sold and all came back for the same money. */
export const topProducts = (products: readonly ProductSales[]): DashboardSummary['topProducts'] =>
  products
    .map(product => ({ ...product, quantitySold: product.quantitySold - product.quantityReturned }))
    .filter(({ quantitySold, revenueCents }) => quantitySold > 0 || revenueCents !== 0)
    .sort(byRevenue)
    .slice(0, TOP_LIMIT)
    .map(({ productId, productSku, productName, quantitySold, revenueCents }) => ({
      productId,
      productSku,
      productName,
      quantitySold,
      netRevenue: fromCents(revenueCents),
    }))

/** They come with the best first. */
export const topCashiers = (cashiers: readonly CashierSales[]): DashboardSummary['topCashiers'] =>
  cashiers
    .filter(({ saleCount, netCents }) => saleCount > 0 || netCents !== 0)
    .slice(0, TOP_LIMIT)
    .map(({ cashierId, cashierName, saleCount, netCents }) => ({
      cashierId,
      cashierName,
      saleCount,
      netSales: fromCents(netCents),
    }))
