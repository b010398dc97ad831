/*
 * Picks the report's fields out of the day's overview, so both follow the same rules, and a report
 * costs all the queries of an overview.
 */
import type { Db } from '#main/runtime/index.ts'
import type { PosSyncReport } from '../shop-views.ts'
import { buildOverview } from './overview.ts'

/** Today's figures, whatever range is asked for. */
export async function fetchReport(db: Db, branchId: string, range: string): Promise<PosSyncReport> {
  const today = await buildOverview(db, branchId)
  // The range is only handed back, and the branch's id does not appear in the result.
  return {
    range,
    salesCents: today.todaySalesCents,
    netCents: today.todayNetCents,
    profitCents: today.todayProfitCents,
    transactions: today.todayTransactions,
    avgInvoiceCents: today.avgInvoiceCents,
    topProducts: today.topProducts,
    slowProducts: [],
    cashSalesCents: today.cashSalesCents,
    cardSalesCents: today.cardSalesCents,
    creditSalesCents: today.creditSalesCents,
    receivablesCents: today.receivablesCents,
    inventoryValueCents: 0,
  }
}
