import { eq, type SQL, sql } from 'drizzle-orm'
import { mustExist, prepared, preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'
import { purchases } from '../tables.ts'
import { existingSupplier } from './supplier-record.ts'

/** How far a purchase is settled. This is worked out at every read, and stored nowhere. */
export interface Settlement {
  /** Its own payments, and what the supplier's account has settled of it. */
  readonly paidCents: number
  /** Negative where it was returned after its payment; of a return, minus its total. */
  readonly dueCents: number
}

type Purchase = typeof purchases.$inferSelect
type Document = Pick<Purchase, 'id' | 'seq' | 'kind' | 'supplierId' | 'totalCents' | 'amountPaidCents'>

const returnedCents = sql<number>`ifnull((
  SELECT sum("totalCents") FROM "Purchase" AS "Return" WHERE "originalPurchaseId" = "Purchase"."id"), 0)`

const selectReturned = prepared((db, id: Slot<string>) =>
  db.select({ cents: returnedCents }).from(purchases).where(eq(purchases.id, id)),
)

/** What is open of the supplier's purchases between two others; for the sign −1, what was paid too much for them. */
const selectBetween = preparedSql(
  (supplierId: Slot<string>, after: Slot<number>, before: Slot<number>, sign: Slot<number>) =>
    sql<{ cents: number }>`
      SELECT ifnull(sum(max(${sign} * ("totalCents" - "amountPaidCents" - ${returnedCents}), 0)), 0) AS "cents"
      FROM "Purchase"
      WHERE "supplierId" = ${supplierId} AND "kind" = 'purchase' AND "seq" > ${after} AND "seq" < ${before}`,
)

/**
 * A payment or return counts for the purchase that it names. Payments on account, and credits that are left over,
 * settle the oldest purchases first: so the balance belongs to the newest ones.
 */
export function settlementsOf(db: Reader, documents: readonly Document[]): ReadonlyMap<string, Settlement> {
  const settlements = new Map<string, Settlement>()
  for (const [supplierId, ofSupplier] of Map.groupBy(documents, document => document.supplierId)) {
    let { balanceCents } = existingSupplier(db, supplierId)
    const sign = balanceCents < 0 ? -1 : 1
    let before = Number.MAX_SAFE_INTEGER
    for (const { id, seq, kind, totalCents, amountPaidCents } of ofSupplier.toSorted(
      (a, b) => b.seq - a.seq,
    )) {
      if (kind === 'return') {
        settlements.set(id, { paidCents: 0, dueCents: 0 - totalCents })
        continue
      }
      const newer = mustExist(selectBetween.get(db, supplierId, seq, before, sign))
      balanceCents -= partWithin(balanceCents, sign * newer.cents)
      const owedCents = totalCents - mustExist(selectReturned.get(db, id)).cents
      const dueCents = partWithin(balanceCents, owedCents - amountPaidCents)
      settlements.set(id, { paidCents: owedCents - dueCents, dueCents })
      balanceCents -= dueCents
      before = seq
    }
  }
  return settlements
}

/** What is paid of all purchases that the condition chooses. It looks at every purchase, so read it apart. */
export const selectPaidCents = (isWanted: SQL | undefined) =>
  sql<{ cents: number }>`
    SELECT ifnull(sum("owed" - "sign" * max(0, min("open", "sign" * "balanceCents" - "newer"))), 0) AS "cents"
    FROM (
      SELECT *, sum("open") OVER (PARTITION BY "supplierId" ORDER BY "seq" DESC) - "open" AS "newer"
      FROM (
        SELECT *, max("sign" * ("owed" - "amountPaidCents"), 0) AS "open"
        FROM (
          SELECT "Purchase"."seq", "supplierId", "status", "completedAt", "amountPaidCents", "balanceCents",
            "totalCents" - ${returnedCents} AS "owed", iif("balanceCents" < 0, -1, 1) AS "sign"
          FROM "Purchase" JOIN "Supplier" ON "Supplier"."id" = "supplierId" WHERE "kind" = 'purchase'
        )
      )
    ) AS "Purchase" WHERE ${isWanted}`

/** As much of the amount as the limit covers: nothing, where one is owed and the other is a credit. */
const partWithin = (limit: number, amount: number): number =>
  limit > 0 ? Math.max(0, Math.min(amount, limit)) : Math.min(0, Math.max(amount, limit))
