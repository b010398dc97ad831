import type { Db } from '#main/runtime/index.ts'
import { StockActionService } from './stock-action-service.ts'
import { StockQueryService } from './stock-query-service.ts'
import { StocktakeService } from './stocktake-service.ts'

export type Phase6Services = ReturnType<typeof createPhase6Services>

export const createPhase6Services = (db: Db) => ({
  stock: new StockQueryService(db),
  action: new StockActionService(db),
  stocktake: new StocktakeService(db),
})
