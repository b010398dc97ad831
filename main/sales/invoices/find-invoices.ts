import { setImmediate } from 'node:timers/promises'
import { and, desc, eq, gte, isNotNull, lt, lte, type SQL, sql } from 'drizzle-orm'
import { prepared, type Reader, type Slot, where } from '#main/runtime/index.ts'
import { sales } from '../tables.ts'
import type { InvoiceFilter } from './invoice-filter.ts'

// No index finds a text in the middle of another, so a search looks at every document of its days. It does so in
// one covering index, a period at a time, and other requests run between the periods.

/** The documents in one period: under 10 ms of work, whether they are only counted or their ids are read. */
const COUNTED_AT_ONCE = 50_000
const LISTED_AT_ONCE = 5000

const FROM_INDEX = sql`FROM "Sale" INDEXED BY "Sale_status_completedAt_idx"`

/** Of documents completed at the same moment, the one with the greater value comes first. */
type TieBreaker = 'seq' | 'id'

/** The ids on one page of the matches, newest first, and the number of all matches. */
export async function findInvoicePage(
  db: Reader,
  filter: InvoiceFilter,
  { limit, offset }: { limit: number; offset: number },
  periodSize = COUNTED_AT_ONCE,
): Promise<{ ids: string[]; total: number }> {
  const ids: string[] = []
  let total = 0
  for await (const matches of matchesByPeriod(db, filter, periodSize)) {
    const skipped = Math.max(0, offset - total)
    const wanted = limit - ids.length
    if (skipped === 0 && wanted > 0) {
      const found = idsOf(db, matches, wanted)
      ids.push(...found)
      // a short result is the whole period, so it needn't be counted again
      total += found.length < wanted ? found.length : countOf(db, matches)
    } else {
      const count = countOf(db, matches)
      if (wanted > 0 && count > skipped) ids.push(...idsOf(db, matches, wanted, skipped))
      total += count
    }
  }
  return { ids, total }
}

/** The ids of the matches, newest first. */
export async function findInvoiceIds(
  db: Reader,
  filter: InvoiceFilter,
  { most = Number.MAX_SAFE_INTEGER, tieBreaker }: { most?: number; tieBreaker?: TieBreaker },
): Promise<string[]> {
  const ids: string[] = []
  for await (const matches of matchesByPeriod(db, filter, LISTED_AT_ONCE)) {
    for (const id of idsOf(db, matches, most - ids.length, 0, tieBreaker)) ids.push(id)
    if (ids.length === most) break
  }
  return ids
}

/** Yields the WHERE clause of each period, newest first. */
async function* matchesByPeriod(
  db: Reader,
  { from, to, condition }: InvoiceFilter,
  size: number,
): AsyncGenerator<SQL> {
  const { status, completedAt } = sales
  const isCompleted = eq(status, 'completed')
  let isBeforeEnd = to ? lte(completedAt, to) : undefined
  for (const start of periodStarts(db, size)) {
    if ((to && start > to) || (from && start <= from)) continue
    yield where(isCompleted, gte(completedAt, start), isBeforeEnd, condition)
    isBeforeEnd = lt(completedAt, start)
    await setImmediate()
  }
  yield where(isCompleted, from ? gte(completedAt, from) : undefined, isBeforeEnd, condition)
}

const selectCompletedUpTo = prepared((db, seq: Slot<number>) =>
  db
    .select({ seq: sales.seq, completedAt: sql<string>`${sales.completedAt}` })
    .from(sales)
    .where(and(lte(sales.seq, seq), isNotNull(sales.completedAt)))
    .orderBy(desc(sales.seq)),
)

/** The completion time of every `size`th document, latest first. Sorted, because the clock may have been set back. */
function periodStarts(db: Reader, size: number): string[] {
  const starts: string[] = []
  let sale = selectCompletedUpTo.get(db, Number.MAX_SAFE_INTEGER)
  while (sale) {
    sale = selectCompletedUpTo.get(db, sale.seq - size)
    if (sale) starts.push(sale.completedAt)
  }
  return starts.sort().reverse()
}

const idsOf = (
  db: Reader,
  matches: SQL,
  limit: number,
  offset = 0,
  tieBreaker: TieBreaker = 'seq',
): string[] =>
  db
    .all<{ id: string }>(sql`
      SELECT "id" ${FROM_INDEX} ${matches}
      ORDER BY "completedAt" DESC, ${sales[tieBreaker]} DESC LIMIT ${limit} OFFSET ${offset}`)
    .map(({ id }) => id)

const countOf = (db: Reader, matches: SQL): number =>
  db.get<{ total: number }>(sql`SELECT count(*) AS "total" ${FROM_INDEX} ${matches}`).total
