/*
 * Gathers the handlers of the accounting areas into one flat list. Each area receives only the
 * services it works with: the chart and the statements get their own, the others the database,
 * some with the posting passes.
 */
import type { Handler } from '#main/runtime/index.ts'
import { assetHandlers } from './assets/handlers.ts'
import { bankHandlers } from './bank/handlers.ts'
import { chartHandlers } from './chart/handlers.ts'
import { entryHandlers } from './entries/handlers.ts'
import { periodHandlers } from './periods/handlers.ts'
import { planningHandlers } from './planning/handlers.ts'
import { postingHandlers } from './posting/handlers.ts'
import type { AccountingServices } from './services.ts'
import { statementHandlers } from './statements/handlers.ts'

/**
 * The handlers of a new area have to be spread in here to become part of the list.
 */
export const accountingHandlers = ({
  db,
  passes,
  viewer,
  chart,
  statements,
}: AccountingServices): readonly Handler[] => [
  ...chartHandlers(chart),
  ...postingHandlers(db, passes),
  ...entryHandlers(db, passes, viewer),
  ...periodHandlers(db, passes),
  ...assetHandlers(db),
  ...bankHandlers(db, passes),
  ...planningHandlers(db),
  ...statementHandlers(statements),
]
