/*
 * Counts the e-invoices by their status for the phone. The counts are subqueries in parentheses,
 * so that other statements can embed them, as the alerts do with the pending ones. Invoices are
 * counted even when no configuration is stored.
 */
import { sql } from 'drizzle-orm'
import { zatcaConfigurations, zatcaInvoices } from '#main/einvoicing/tables.ts'
import { type Db, findRow, mustExist } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import type { PosSyncZatcaState } from '../shop-views.ts'

const NOT_CONFIGURED = { environment: 'not_configured', isEnabled: false }

/**
 * Drizzle writes an array as a list in parentheses, which is why IN has none of its own here. The
 * device plays no part, unlike in the pending count.
 */
const countOf = (...statuses: readonly string[]) => sql<number>`(
  SELECT count(*) FROM ${zatcaInvoices} WHERE ${zatcaInvoices.status} IN ${statuses})`

/** In a SELECT, like the next: those that the tax authority hasn't answered yet, but still can. */
export const PENDING_E_INVOICES = sql<number>`(
  SELECT count(*) FROM ${zatcaInvoices}
  WHERE ${zatcaInvoices.status} IN ('submitted', 'pending')
    AND ${zatcaInvoices.deviceId} IN (SELECT "id" FROM "ZatcaDevice" WHERE "isActive"))`
export const REJECTED_E_INVOICES = countOf('rejected')

export async function fetchZatca(db: Db): Promise<PosSyncZatcaState> {
  const { environment, isEnabled } = findRow(db, zatcaConfigurations, ONLY_ROW) ?? NOT_CONFIGURED
  // A SELECT of mere subqueries yields exactly one row, with zeros if there are no invoices, which
  // is what mustExist relies on below.
  const [[counts]] = await db.readApart(
    sql<Pick<PosSyncZatcaState, 'accepted' | 'pending' | 'rejected' | 'failed'>>`
      SELECT ${countOf('accepted')} AS "accepted", ${PENDING_E_INVOICES} AS "pending",
        ${REJECTED_E_INVOICES} AS "rejected", ${countOf('failed')} AS "failed"`,
  )
  return {
    environment,
    isEnabled,
    complianceOk: false,
    productionOk: false,
    ...mustExist(counts),
    recentErrors: [],
  }
}
