/*
 * Builds the inventory services on one database handle; their common type is derived from the
 * factory, so a service added there appears in both.
 */
import type { Db } from '#main/runtime/index.ts'
import { StockActionService } from './stock-action-service.ts'
import { StockQueryService } from './stock-query-service.ts'
import { StocktakeService } from './stocktake-service.ts'

export type InventoryServices = ReturnType<typeof createInventoryServices>

export const createInventoryServices = (db: Db) => ({
  stock: new StockQueryService(db),
  action: new StockActionService(db),
  stocktake: new StocktakeService(db),
})
