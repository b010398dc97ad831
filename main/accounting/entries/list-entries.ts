/*
 * Answers a journal query with one page of entry summaries and the total of all matches. Pending
 * postings are written first, then the count and the page's heads are read under one shared
 * condition, and last the lines of just those heads.
 */
import { and, count, desc, eq, gte, inArray, lte, sql } from 'drizzle-orm'
import type { JournalQuery } from '#contract/accounting.ts'
import type { JournalPage } from '#contract/accounting-results.ts'
import { type Db, type Reader, rowsOfPage } from '#main/runtime/index.ts'
import { periodOf } from '../calendar.ts'
import type { PostingPasses } from '../posting/posting-passes.ts'
import { journalEntries, journalLines } from '../tables.ts'
import { selectHeads, selectLinesOf, withLines } from './entry-summaries.ts'

/** A page of the journal, the highest number first. */
export async function listEntries(db: Db, passes: PostingPasses, query: JournalQuery): Promise<JournalPage> {
  const { page = 1, pageSize = 50 } = query
  // Has to finish before the reads, or automatic entries still waiting would be absent from both
  // page and total.
  await passes.postPending()
  const matches = matching(db, query)
  const { limit, offset } = rowsOfPage({ page, pageSize })
  const [[counted], heads] = await db.readApart(
    db.select({ total: count() }).from(journalEntries).where(matches),
    selectHeads(db).where(matches).orderBy(desc(journalEntries.number)).limit(limit).offset(offset),
  )
  // A separate step, since the lines are looked up by the ids of the heads just read.
  const [lines] = await db.readApart(selectLinesOf(db, heads))
  return { total: counted?.total ?? 0, page, pageSize, items: withLines(heads, lines) }
}

function matching(db: Reader, query: JournalQuery) {
  const { id, entryDate, sourceType } = journalEntries
  const { from, to } = periodOf(query)
  // A subquery and not a join: an entry with two lines on the account would otherwise appear and
  // count twice.
  const onAccount = (accountId: string) =>
    db.select({ id: journalLines.entryId }).from(journalLines).where(eq(journalLines.accountId, accountId))
  // Filters left undefined are skipped by and(), so an empty query matches the whole journal. Both
  // date bounds are inclusive.
  return and(
    from ? gte(entryDate, from) : undefined,
    to ? lte(entryDate, to) : undefined,
    query.sourceType ? sql`${sourceType} = ${query.sourceType}` : undefined,
    query.accountId ? inArray(id, onAccount(query.accountId)) : undefined,
  )
}
