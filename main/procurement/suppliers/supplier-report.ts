/*
 * Condenses the supplier table into one row of figures. The select function only builds the query;
 * the report function runs it and converts the cents total to a decimal amount.
 */
import { count, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { SupplierReportSummary } from '#contract/supplier-accounts.ts'
import { mustExist, type Reader } from '#main/runtime/index.ts'
import { suppliers } from '../tables.ts'

/** The balances of disabled suppliers aren't counted; what an active supplier owes the shop lowers the total. */
export function selectSupplierFigures(db: Reader) {
  const { isActive, balanceCents } = suppliers
  // With no active supplier, total() gives 0 where sum() would give null.
  return db
    .select({
      supplierCount: count(),
      activeCount: sql<number>`count(*) FILTER (WHERE ${isActive})`,
      suppliersWithBalance: sql<number>`count(*) FILTER (WHERE ${isActive} AND ${balanceCents} > 0)`,
      outstandingCents: sql<number>`total(${balanceCents}) FILTER (WHERE ${isActive})`,
    })
    .from(suppliers)
}

export function supplierReport(db: Reader): SupplierReportSummary {
  // An aggregate without grouping returns one row even for an empty table.
  const { outstandingCents, ...counts } = mustExist(selectSupplierFigures(db).get())
  return { ...counts, totalOutstanding: fromCents(outstandingCents) }
}
