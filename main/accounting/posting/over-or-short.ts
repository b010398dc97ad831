import { sql } from 'drizzle-orm'
import { mustExist, preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'

/**
 * The cash that went over the counter while the shift was open and that no shift expects: debts paid, and sales, credit
 * and debit notes of somebody without a shift. Where several drawers were open, the first to be counted takes it.
 */
const selectOverOrShort = preparedSql(
  (shiftId: Slot<string>) => sql<{ cents: number }>`
    SELECT "counted"."differenceCents" - (
      SELECT ifnull(sum("cents"), 0) FROM (
        SELECT "createdAt" AS "at", "amountCents" AS "cents"
        FROM "CustomerPayment" INDEXED BY "CustomerPayment_cash_idx"
        WHERE "method" = 'cash' AND "createdAt" BETWEEN "counted"."openedAt" AND "counted"."closedAt"
        UNION ALL
        SELECT "completedAt", iif("kind" = 'return', -1, 1) * (
          -- what was given beyond the total is change
          SELECT ifnull(sum(iif("method" = 'cash', "amountCents", 0)), 0)
            - max(0, ifnull(sum(iif("method" = 'credit', 0, "amountCents")), 0) - "totalCents")
          FROM "Payment" WHERE "saleId" = "Sale"."id")
        FROM "Sale" INDEXED BY "Sale_without_shift_idx"
        WHERE "status" = 'completed' AND "shiftId" IS NULL
          AND "completedAt" BETWEEN "counted"."openedAt" AND "counted"."closedAt"
          -- the cash of an online order may have been there long before its invoice
          AND "platformOrderId" IS NULL
      ) AS "uncounted"
      WHERE NOT EXISTS (
        SELECT 1 FROM "Shift" AS "other" INDEXED BY "Shift_closedAt_idx"
        WHERE "other"."closedAt" BETWEEN "uncounted"."at" AND "counted"."closedAt"
          AND "other"."openedAt" <= "uncounted"."at"
          AND ("other"."closedAt", "other"."seq") < ("counted"."closedAt", "counted"."seq"))
    ) AS "cents"
    FROM "Shift" AS "counted" WHERE "counted"."id" = ${shiftId}`,
)

/** What a drawer was over, or short if negative, beyond the cash that the books have already. */
export const overOrShort = (db: Reader, shiftId: string): number =>
  mustExist(selectOverOrShort.get(db, shiftId)).cents
