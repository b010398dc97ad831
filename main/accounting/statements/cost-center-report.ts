/*
 * Sums revenue and expense by cost centre in one SQL statement, then works out the profit in
 * TypeScript. The inner query stacks two sets: sums over the journal lines of the period, and the
 * lines of year closings with their two sides swapped, so that a closing cancels itself out. The
 * outer query groups both sets by cost centre and drops a group whose two sums are zero.
 */
import { and, sql } from 'drizzle-orm'
import type { CostCenterReport } from '#contract/accounting-statements.ts'
import type { Db } from '#main/runtime/index.ts'
import type { Period } from '../calendar.ts'
import { inPeriod, YEAR_CLOSINGS } from './account-sums.ts'

type Row = CostCenterReport['rows'][number]

/** What each cost centre has earned and spent, and last what belongs to none. */
export async function costCenterReport(db: Db, period: Period): Promise<CostCenterReport> {
  // Both halves of the union use this same condition, so a closing is cancelled just when its own
  // lines were counted.
  const isCounted = and(sql`"type" IN ('revenue', 'expense')`, inPeriod(period))
  // debits and credits change places in what closed a year, which takes it out of the sums
  const [rows] = await db.readApart(sql<Omit<Row, 'profitCents'>>`
    SELECT "CostCenter"."id", ifnull("code", '') AS "code", ifnull("name", '') AS "name",
      sum(iif("type" = 'revenue', "creditCents" - "debitCents", 0)) AS "revenueCents",
      sum(iif("type" = 'expense', "debitCents" - "creditCents", 0)) AS "expenseCents"
    FROM (
      SELECT "costCenterId", "type", sum("debitCents") AS "debitCents", sum("creditCents") AS "creditCents"
      FROM "Account" CROSS JOIN "JournalLine" ON "accountId" = "Account"."id"
      WHERE ${isCounted} GROUP BY "costCenterId", "type"
      UNION ALL
      SELECT "costCenterId", "type", "creditCents", "debitCents"
      FROM "JournalLine" INDEXED BY "JournalLine_entryId_idx" JOIN "Account" ON "Account"."id" = "accountId"
      WHERE "entryId" IN ${YEAR_CLOSINGS} AND ${isCounted}
    ) LEFT JOIN "CostCenter" ON "CostCenter"."id" = "costCenterId"
    GROUP BY "CostCenter"."id" HAVING "revenueCents" <> 0 OR "expenseCents" <> 0
    ORDER BY "CostCenter"."id" IS NULL, "code"`)
  return { rows: rows.map(row => ({ ...row, profitCents: row.revenueCents - row.expenseCents })) }
}
