/*
 * Keeps one row for each source that couldn't be posted, found by its type and id together. The
 * posting code calls recordFailure when an attempt throws and clearFailure once one succeeds, both
 * in its own transaction. A row therefore means that the last attempt failed.
 */
import { and, desc, eq, sql } from 'drizzle-orm'
import type { EntrySource, PostingFailureSummary } from '#contract/accounting-results.ts'
import { isoNow, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { postingFailures } from '../tables.ts'

const MAX_ERROR_LENGTH = 500
const MAX_SHOWN = 100

/**
 * A repeated failure replaces the message and the time and adds one to the attempts, so the row
 * tells only the latest reason.
 */
const upsertFailure = prepared(
  (tx: Tx, sourceType: Slot<EntrySource>, sourceId: Slot<string>, error: Slot<string>, now: Slot<string>) =>
    tx
      .insert(postingFailures)
      .values({ sourceType, sourceId, error, updatedAt: now })
      .onConflictDoUpdate({
        target: [postingFailures.sourceType, postingFailures.sourceId],
        set: { error, updatedAt: now, attempts: sql`${postingFailures.attempts} + 1` },
      }),
)
const deleteFailure = prepared((tx: Tx, sourceType: Slot<EntrySource>, sourceId: Slot<string>) =>
  tx
    .delete(postingFailures)
    .where(and(eq(postingFailures.sourceType, sourceType), eq(postingFailures.sourceId, sourceId))),
)

export function recordFailure(tx: Tx, sourceType: EntrySource, sourceId: string, failure: unknown): void {
  // Anything can be thrown, so what isn't an Error is turned into text.
  const error = failure instanceof Error ? failure.message : String(failure)
  upsertFailure.run(tx, sourceType, sourceId, error.slice(0, MAX_ERROR_LENGTH), isoNow())
}

export const clearFailure = (tx: Tx, sourceType: EntrySource, sourceId: string) =>
  deleteFailure.run(tx, sourceType, sourceId)

/** The latest first. */
export const listFailures = (db: Reader): PostingFailureSummary[] => {
  const { id, sourceType, sourceId, error, attempts, updatedAt, seq } = postingFailures
  // Failures recorded at the same time are ordered by seq, which keeps the list stable.
  return db
    .select({ id, sourceType, sourceId, error, attempts, updatedAt })
    .from(postingFailures)
    .orderBy(desc(updatedAt), desc(seq))
    .limit(MAX_SHOWN)
    .all()
}
