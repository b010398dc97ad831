import type { Handler } from '#main/runtime/index.ts'
import { chartHandlers } from './chart/handlers.ts'
import { postingHandlers } from './posting/handlers.ts'
import type { AccountingServices } from './services.ts'

export const accountingHandlers = ({ db, passes, chart }: AccountingServices): readonly Handler[] => [
  ...chartHandlers(chart),
  ...postingHandlers(db, passes),
]
