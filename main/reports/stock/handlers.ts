/*
 * Binds each stock report to its request channel and to the database, so a report function needs
 * to know nothing of channels or permissions.
 */
import { type Db, type Handler, handler } from '#main/runtime/index.ts'
import { deadStock } from './dead-stock.ts'
import { expiry } from './expiry.ts'
import { inventory } from './inventory.ts'
import { lowStock } from './low-stock.ts'
import { productMovement } from './product-movement.ts'
import { stocktaking } from './stocktaking.ts'

/**
 * Every channel here asks for `reports.read`. The reports without a query parameter describe the
 * stock as it is now.
 */
export const stockReportHandlers = (db: Db): readonly Handler[] => [
  handler('reports:inventory', 'reports.read', () => inventory(db)),
  handler('reports:low-stock', 'reports.read', () => lowStock(db)),
  handler('reports:dead-stock', 'reports.read', query => deadStock(db, query)),
  handler('reports:expiry', 'reports.read', () => expiry(db)),
  handler('reports:product-movement', 'reports.read', query => productMovement(db, query)),
  handler('reports:stocktaking', 'reports.read', query => stocktaking(db, query)),
]
