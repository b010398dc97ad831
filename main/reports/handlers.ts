/*
 * Binds the report and export channels to the functions that answer them and to the permission
 * they need. The services are handed over once and the handlers close over them, so a request
 * brings just its own query. The dashboard, profit, tax and balance sheet also get the accounting
 * services, while the other reports listed here work from db alone. Stock, party and cash reports
 * come as ready lists that are spread into this one.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import { dashboardSummary } from './dashboard/summary.ts'
import { partyAndCashHandlers } from './money-handlers.ts'
import { balanceSheet } from './profit/balance-sheet.ts'
import { profit } from './profit/profit.ts'
import { tax } from './profit/tax.ts'
import { purchaseTotals } from './purchase-totals.ts'
import { salesByCashier } from './sales/cashier-sales.ts'
import { dailySales, monthlySales } from './sales/period-sales.ts'
import { salesByCategory, salesByProduct } from './sales/product-sales.ts'
import type { ReportsServices } from './services.ts'
import { stockReportHandlers } from './stock/handlers.ts'

/**
 * Calling this builds the list; a report function named here runs when its handler does. Of these
 * handlers, only export:table passes on the actor, and export:file wraps the saved path in an
 * object.
 */
export const reportsHandlers = ({
  db,
  accounting,
  tableExport,
  saveDownload,
}: ReportsServices): readonly Handler[] => [
  handler('dashboard:summary', 'reports.read', query => dashboardSummary(db, accounting, query)),
  handler('reports:daily-sales', 'reports.read', query => dailySales(db, query)),
  handler('reports:monthly-sales', 'reports.read', query => monthlySales(db, query)),
  handler('reports:sales-by-cashier', 'reports.read', query => salesByCashier(db, query)),
  handler('reports:sales-by-product', 'reports.read', query => salesByProduct(db, query)),
  handler('reports:sales-by-category', 'reports.read', query => salesByCategory(db, query)),
  handler('reports:purchases', 'reports.read', query => purchaseTotals(db, query)),
  handler('reports:profit', 'reports.read', query => profit(db, accounting, query)),
  handler('reports:tax', 'reports.read', query => tax(db, accounting, query)),
  handler('reports:balance-sheet', 'reports.read', query => balanceSheet(db, accounting, query)),
  ...stockReportHandlers(db),
  ...partyAndCashHandlers(db),

  // no permission: the file holds only what the screen was allowed to load
  handler('export:table', 'any user', (payload, actor) => tableExport.export(payload, actor)),
  handler('export:file', 'any user', async file => ({ filePath: await saveDownload(file) })),
]
