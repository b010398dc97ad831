import type { AccountType } from '#contract/accounting-results.ts'
import type { SystemKey } from './default-chart.ts'

export const NORMAL_SIDE: Readonly<Record<AccountType, 'debit' | 'credit'>> = {
  asset: 'debit',
  expense: 'debit',
  liability: 'credit',
  equity: 'credit',
  revenue: 'credit',
}

/** Closed to manual entries: their balances must agree with the customers, the suppliers, the stock and the assets. */
export const CONTROL_ACCOUNTS: ReadonlySet<string | null> = new Set<SystemKey>([
  'receivables',
  'payables',
  'inventory',
  'fixed_assets',
  'accumulated_depreciation',
])

/** Profit and loss: only here do automatic postings carry the default cost centre. */
export const PNL_KEYS: ReadonlySet<SystemKey> = new Set<SystemKey>([
  'sales_revenue',
  'sales_returns',
  'other_income',
  'cash_over',
  'cogs',
  'inventory_adjustment',
  'cash_short',
  'general_expense',
  'depreciation_expense',
])

/** The account that a payment goes into or comes out of. */
export function tenderKey(method: string): SystemKey {
  if (method === 'cash') return 'cash'
  return method === 'card' ? 'card_clearing' : 'bank'
}
