/*
 * Holds what the polling classes work on together: one database, one store, the sale service and a
 * log.
 */
import type { Db } from '#main/runtime/index.ts'
import type { PlatformSaleService } from '#main/sales/index.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'

export interface PollingParts {
  readonly db: Db
  readonly store: OnlineOrdersStore
  readonly sales: PlatformSaleService
  log(level: 'info' | 'warn', message: string): void
}
