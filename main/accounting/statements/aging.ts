import { and, desc, eq, isNotNull, lte, min, notInArray, sql } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import type { PartyType } from '#contract/accounting-results.ts'
import type { AgingBuckets, AgingReport } from '#contract/accounting-statements.ts'
import { suppliers } from '#main/procurement/tables.ts'
import { type Db, isoNow } from '#main/runtime/index.ts'
import { customers } from '#main/sales/tables.ts'
import { accounts, journalLines } from '../tables.ts'

const { seq, entryId, accountId, entryDate, debitCents, creditCents, partyType, partyId } = journalLines
const CONTROL = {
  customer: { key: 'receivables', parties: customers, owed: sql`(${debitCents} - ${creditCents})` },
  supplier: { key: 'payables', parties: suppliers, owed: sql`(${creditCents} - ${debitCents})` },
}
const DAY_MS = 86_400_000

/** The reversals that were undone by then, with what undid them: the debts that they touched are as old as before. */
const undoneReversals = (asOf: string) => sql`(
  WITH "undone" AS (
    SELECT "mistake"."id" AS "mistakeId", "undoing"."id" AS "undoingId"
    FROM "JournalEntry" AS "undoing" JOIN "JournalEntry" AS "mistake" ON "mistake"."id" = "undoing"."reversesId"
    WHERE "undoing"."sourceType" = 'reversal' AND "mistake"."sourceType" = 'reversal'
      AND "undoing"."entryDate" <= ${asOf}
  )
  SELECT "mistakeId" FROM "undone" UNION ALL SELECT "undoingId" FROM "undone")`

/** What customers owe the shop, or the shop its suppliers, by age. Whoever has paid too much is left out. */
export async function aging(db: Db, kind: PartyType, asOf = isoNow()): Promise<AgingReport> {
  const { key, parties, owed } = CONTROL[kind]
  const totalCents = sql<number>`sum(${owed})`
  /** What is open of the items older than so many whole days: all payments together settle the oldest items first. */
  function olderThan(days: number) {
    const latest = new Date(Date.parse(asOf) - (days + 1) * DAY_MS).toISOString()
    return sql<number>`max(ifnull(${totalCents} FILTER (WHERE ${owed} < 0 OR ${entryDate} <= ${latest}), 0), 0)`
  }
  const [open] = await db.readApart(
    db
      .select({
        partyId: sql<string>`${partyId}`,
        name: sql<string>`ifnull((SELECT ${parties.name} FROM ${parties} WHERE ${parties.id} = ${partyId}), ${partyId})`,
        over30: olderThan(30),
        over60: olderThan(60),
        over90: olderThan(90),
        over120: olderThan(120),
        totalCents,
      })
      .from(journalLines)
      .where(
        and(
          eq(accountId, db.select({ id: accounts.id }).from(accounts).where(eq(accounts.systemKey, key))),
          ...[eq(partyType, kind), isNotNull(partyId), lte(entryDate, asOf)],
          notInArray(entryId, undoneReversals(asOf)),
        ),
      )
      .groupBy(partyId)
      .having(sql`${totalCents} > 0`)
      .orderBy(desc(totalCents), min(entryDate), min(seq)),
  )
  const rows = open.map(({ partyId, name, over30, over60, over90, over120, totalCents }) => ({
    partyId,
    name,
    currentCents: totalCents - over30,
    d30Cents: over30 - over60,
    d60Cents: over60 - over90,
    d90Cents: over90 - over120,
    over90Cents: over120,
    totalCents,
  }))
  const total = (bucket: keyof AgingBuckets) => sumOf(rows, row => row[bucket])
  return {
    parties: rows,
    totals: {
      currentCents: total('currentCents'),
      d30Cents: total('d30Cents'),
      d60Cents: total('d60Cents'),
      d90Cents: total('d90Cents'),
      over90Cents: total('over90Cents'),
      totalCents: total('totalCents'),
    },
  }
}
