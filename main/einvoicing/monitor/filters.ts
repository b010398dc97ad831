import { type SQL, sql } from 'drizzle-orm'
import type { ZatcaMonitorFilter } from '#contract/zatca-monitor.ts'

interface Filter {
  /** With literals, because a partial index isn't used with bound values. */
  readonly condition: SQL
  /** Holds all that the condition needs, in the order of issue time and counter. */
  readonly index: string
}

const BY_STATUS = 'ZatcaInvoice_status_issuedAt_idx'

export const FILTERS: Readonly<Record<ZatcaMonitorFilter, Filter>> = {
  all: { condition: sql`TRUE`, index: 'ZatcaInvoice_issuedAt_idx' },
  accepted: { condition: sql`"status" = 'accepted'`, index: BY_STATUS },
  warnings: {
    condition: sql`"status" = 'accepted' AND "hasWarnings" = 1`,
    index: 'ZatcaInvoice_warnings_idx',
  },
  pending: { condition: sql`"status" IN ('submitted', 'pending')`, index: BY_STATUS },
  rejected: { condition: sql`"status" = 'rejected'`, index: BY_STATUS },
  failed: { condition: sql`"status" = 'failed'`, index: BY_STATUS },
}
