/*
 * Adds up all buying for the report, in cents until the result is built. Purchases and returns go
 * through one query, run once for each kind, and payments through another. What is outstanding
 * comes from the supplier report, so it needn't equal purchases less returns less payments.
 */
import { and, count, eq, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { PurchaseReportSummary } from '#contract/purchases.ts'
import type { PurchaseKind } from '#contract/supplier-accounts.ts'
import { mustExist, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { supplierReport } from '../suppliers/supplier-report.ts'
import { purchases, supplierPayments } from '../tables.ts'

/**
 * SQLite's total() gives 0 when there are no rows, where sum() would give null.
 */
const selectSums = prepared((db, kind: Slot<PurchaseKind>) =>
  db
    .select({
      count: count(),
      totalCents: sql<number>`total(${purchases.totalCents})`,
    })
    .from(purchases)
    .where(and(eq(purchases.status, 'completed'), eq(purchases.kind, kind))),
)

/** With what was paid on account. */
const selectPaid = prepared(db =>
  db.select({ cents: sql<number>`total(${supplierPayments.amountCents})` }).from(supplierPayments),
)

/** The headline figures of all buying. Returns stand beside the purchases and don't lower them. */
export function purchaseFigures(db: Reader): PurchaseReportSummary {
  // An aggregate without grouping returns one row even from an empty table, so this holds in a new
  // shop too.
  const bought = mustExist(selectSums.get(db, 'purchase'))
  const returned = mustExist(selectSums.get(db, 'return'))
  return {
    purchaseCount: bought.count,
    returnCount: returned.count,
    totalPurchases: fromCents(bought.totalCents),
    totalReturns: fromCents(returned.totalCents),
    totalPaid: fromCents(mustExist(selectPaid.get(db)).cents),
    totalOutstanding: supplierReport(db).totalOutstanding,
  }
}
