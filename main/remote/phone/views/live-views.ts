/*
 * Binds one open database to the functions behind the phone's views, so that a caller passes only
 * ids, ranges and filters. Each entry hands its arguments to a function of a neighbouring module
 * and keeps nothing between calls.
 */
import type { Db } from '#main/runtime/index.ts'
import type { ShopViews } from '../shop-views.ts'
import { fetchAlerts } from './alerts.ts'
import { fetchBranch } from './branch.ts'
import { fetchCustomer } from './customer-account.ts'
import { fetchCustomers } from './customers.ts'
import { fetchZatca } from './e-invoices.ts'
import { buildOverview } from './overview.ts'
import { fetchProduct, fetchProducts } from './products.ts'
import { fetchReport } from './report.ts'
import { fetchSale, fetchSales } from './sales.ts'

/** The views of the open database. It has one branch, so a branch's id chooses nothing. */
export const liveViews = (db: Db): ShopViews => ({
  // fetchBranch answers at once, so the async wrapper supplies the promise and turns a throw into
  // a rejection.
  branches: async () => [fetchBranch(db)],
  overview: branchId => buildOverview(db, branchId),
  sales: (_branchId, range) => fetchSales(db, range),
  sale: id => fetchSale(db, id),
  products: (filter, search) => fetchProducts(db, filter, search),
  product: id => fetchProduct(db, id),
  alerts: () => fetchAlerts(db),
  customers: () => fetchCustomers(db),
  customer: id => fetchCustomer(db, id),
  report: (branchId, range) => fetchReport(db, branchId, range),
  zatca: () => fetchZatca(db),
})
