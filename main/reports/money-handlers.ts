/*
 * Ties the customer, supplier, cash and expense reports to their channels, all under
 * 'reports.read' and all needing nothing but db, for reportsHandlers to spread into its own list.
 */
import { type Db, type Handler, handler } from '#main/runtime/index.ts'
import { cash } from './cash/cash.ts'
import { expenses } from './cash/expenses.ts'
import { customers } from './parties/customers.ts'
import { suppliers } from './parties/suppliers.ts'

export const partyAndCashHandlers = (db: Db): readonly Handler[] => [
  handler('reports:customers', 'reports.read', query => customers(db, query)),
  handler('reports:suppliers', 'reports.read', query => suppliers(db, query)),
  handler('reports:cash', 'reports.read', query => cash(db, query)),
  handler('reports:expenses', 'reports.read', query => expenses(db, query)),
]
