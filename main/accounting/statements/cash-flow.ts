/*
 * Explains how the money accounts got from their opening to their closing balance. Each entry is
 * first reduced to its net effect on cash, bank and card clearing together, then put into a
 * category and summed by its source type. Opening and closing balances are read separately from
 * the lines, so reconciles compares two independent ways to the same figure.
 */
import { and, lt, lte, type SQL, sql } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import type { CashFlow, CashFlowCategory } from '#contract/accounting-statements.ts'
import type { Db } from '#main/runtime/index.ts'
import type { Period } from '../calendar.ts'
import type { SystemKey } from '../chart/default-chart.ts'
import { journalLines } from '../tables.ts'
import { inPeriod } from './account-sums.ts'

const { accountId, entryDate } = journalLines

const isOn = (...keys: SystemKey[]) =>
  sql`${accountId} IN (SELECT "id" FROM "Account" WHERE "systemKey" IN ${keys})`
const IS_MONEY = isOn('cash', 'bank', 'card_clearing')

/** What came into and went out of cash, bank and card clearing, by what it was for. */
export async function cashFlow(db: Db, period: Period): Promise<CashFlow> {
  // No date sorts before an empty text, so without a beginning the balance before the period is 0.
  const { from = '', to } = period
  const balance = (until: SQL | undefined) => sql<{ cents: number }>`
    SELECT ifnull(sum("debitCents" - "creditCents"), 0) AS "cents" FROM "JournalLine" WHERE ${and(IS_MONEY, until)}`
  // Finds whole entries by any one of their lines. The CASE below takes the first match, so an
  // entry on both owner capital and fixed assets counts as financing.
  const entriesOn = (...keys: SystemKey[]) =>
    sql`(SELECT "entryId" FROM "JournalLine" WHERE ${and(isOn(...keys), inPeriod(period))})`
  const [flows, [before], [closing]] = await db.readApart(
    // an entry that only moves money between these accounts changes nothing
    sql<CashFlow['rows'][number]>`
      SELECT CASE
          WHEN "entryId" IN ${entriesOn('owner_capital', 'owner_drawings')} THEN 'financing'
          WHEN "entryId" IN ${entriesOn('fixed_assets')} THEN 'investing'
          ELSE 'operating'
        END AS "category",
        "sourceType", sum(max("cents", 0)) AS "inflowCents", sum(max(-"cents", 0)) AS "outflowCents"
      FROM (
        SELECT "entryId", sum("debitCents" - "creditCents") AS "cents" FROM "JournalLine"
        WHERE ${and(IS_MONEY, inPeriod(period))} GROUP BY "entryId" HAVING "cents" <> 0
      ) JOIN "JournalEntry" ON "JournalEntry"."id" = "entryId"
      GROUP BY "category", "sourceType" ORDER BY "category", "sourceType"`,
    balance(lt(entryDate, from)),
    balance(to ? lte(entryDate, to) : undefined),
  )
  // Opening entries are no flow of the period. Their net goes into the opening balance instead, or
  // they would look like money earned.
  const rows = flows.filter(({ sourceType }) => sourceType !== 'opening')
  const netOf = (some: CashFlow['rows']) => sumOf(some, row => row.inflowCents - row.outflowCents)
  const netOfCategory = (category: CashFlowCategory) => netOf(rows.filter(row => row.category === category))

  const openingCents =
    (before?.cents ?? 0) + netOf(flows.filter(({ sourceType }) => sourceType === 'opening'))
  // If nothing came before, the books opened with 13,000 and 500 net went out, then 13,000 − 500
  // must equal the 12,500 that the lines add up to.
  const netChangeCents = netOf(rows)
  const closingCents = closing?.cents ?? 0
  return {
    openingCents,
    operatingCents: netOfCategory('operating'),
    investingCents: netOfCategory('investing'),
    financingCents: netOfCategory('financing'),
    netChangeCents,
    closingCents,
    rows,
    reconciles: openingCents + netChangeCents === closingCents,
  }
}
