import type { AuditCategory } from '#contract/audit.ts'

/** The action prefixes of each audit category; some actions belong to none. */
export const ACTION_PREFIX_BY_CATEGORY: Readonly<Record<Exclude<AuditCategory, 'all'>, readonly string[]>> = {
  auth: ['auth.'],
  product: ['product.'],
  sale: ['sale.', 'purchase.', 'returns.', 'supplier.payment', 'customer.payment'],
  inventory: ['inventory.', 'stock.'],
  cash: ['cash.', 'shift.'],
  user: ['user.', 'role.'],
  settings: ['settings.', 'printing.', 'backup.settings'],
  backup: ['backup.'],
}
