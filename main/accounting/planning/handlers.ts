/*
 * Ties the request names of cost centres and budgets to the functions that do the work, each with
 * the permission it asks for. The handlers share the one db given here and pass on the acting user
 * where something is changed, because those functions log who did it.
 */
import { type Db, type Handler, handler } from '#main/runtime/index.ts'
import { readBudget, setBudget } from './budgets.ts'
import { createCostCenter, listCostCenters, setDefaultCostCenter, updateCostCenter } from './cost-centers.ts'

export const planningHandlers = (db: Db): readonly Handler[] => [
  handler('accounting:cost-centers', 'accounting.read', () => listCostCenters(db)),
  handler('accounting:create-cost-center', 'accounting.manage', (input, actor) =>
    createCostCenter(db, input, actor),
  ),
  handler('accounting:update-cost-center', 'accounting.manage', (input, actor) =>
    updateCostCenter(db, input, actor),
  ),
  handler('accounting:set-default-cost-center', ['accounting.manage', 'accounting.read'], (input, actor) =>
    setDefaultCostCenter(db, input, actor),
  ),
  handler('accounting:budget', 'accounting.read', query => readBudget(db, query)),
  handler('accounting:set-budget', 'accounting.manage', (input, actor) => setBudget(db, input, actor)),
]
