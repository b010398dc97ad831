import { type SQL, sql } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import type { PartyType } from '#contract/accounting-results.ts'
import type { AgingBuckets, AgingReport } from '#contract/accounting-statements.ts'
import { type Db, isoNow } from '#main/runtime/index.ts'
import type { SystemKey } from '../chart/default-chart.ts'

interface Control {
  readonly key: SystemKey
  readonly parties: SQL
  /** Selects debts, each with the date from which it is open; what was only paid is negative. */
  readonly items: (isRead: SQL) => SQL
}

const CONTROL: Readonly<Record<PartyType, Control>> = {
  customer: {
    key: 'receivables',
    parties: sql`"Customer"`,
    items: isRead => sql`
      SELECT "partyId", "entryDate", "JournalLine"."seq", "debitCents" - "creditCents" AS "cents"
      FROM "JournalLine" WHERE ${isRead}`,
  },
  supplier: {
    key: 'payables',
    parties: sql`"Supplier"`,
    // a purchase is one item with the payments and returns that name it, and so is any entry with its reversal
    items: isRead => sql`
      SELECT "partyId", min("JournalLine"."entryDate") AS "entryDate", min("JournalLine"."seq") AS "seq",
        sum("creditCents" - "debitCents") AS "cents"
      FROM "JournalLine" JOIN "JournalEntry" AS "entry" ON "entry"."id" = "entryId"
        JOIN "JournalEntry" AS "source" ON "source"."id" = ifnull("entry"."reversesId", "entry"."id")
      WHERE ${isRead}
      GROUP BY "partyId", coalesce(
        (SELECT "purchaseId" FROM "SupplierPayment" WHERE "id" = "source"."sourceId"),
        (SELECT "originalPurchaseId" FROM "Purchase" WHERE "id" = "source"."sourceId"),
        "source"."sourceId", "source"."id")`,
  },
}
const DAY_MS = 86_400_000

interface OpenParty {
  readonly partyId: string
  readonly name: string
  readonly over30: number
  readonly over60: number
  readonly over90: number
  readonly over120: number
  readonly totalCents: number
}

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
  const { key, parties, items } = CONTROL[kind]
  const isRead = sql`"accountId" = (SELECT "id" FROM "Account" WHERE "systemKey" = ${key})
    AND "partyType" = ${kind} AND "partyId" IS NOT NULL AND "JournalLine"."entryDate" <= ${asOf}
    AND "entryId" NOT IN ${undoneReversals(asOf)}`
  /** What is open of the items older than so many whole days: what is paid on account settles the oldest items first. */
  function olderThan(days: number) {
    const latest = new Date(Date.parse(asOf) - (days + 1) * DAY_MS).toISOString()
    return sql`max(ifnull(sum("cents") FILTER (WHERE "cents" < 0 OR "entryDate" <= ${latest}), 0), 0)`
  }
  const [open] = await db.readApart(sql<OpenParty>`
    SELECT "partyId", ifnull((SELECT "name" FROM ${parties} WHERE "id" = "partyId"), "partyId") AS "name",
      ${olderThan(30)} AS "over30", ${olderThan(60)} AS "over60", ${olderThan(90)} AS "over90",
      ${olderThan(120)} AS "over120", sum("cents") AS "totalCents"
    FROM (${items(isRead)})
    GROUP BY "partyId" HAVING sum("cents") > 0
    ORDER BY "totalCents" DESC, min("entryDate"), min("seq")`)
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
