/*
 * Works through the documents that wait in pendingPostings, step 1 to step 6, and within a step by
 * date and then seq. For each step it first notes which documents have failed before, then tries
 * those without a failure, and the noted ones last. Both rounds share the step's allowance and run
 * in transactions of up to 50 documents. Each document is posted in its own part, so its failure
 * is recorded while the others go on.
 */
import { and, asc, eq, gte, isNull, type SQL, sql } from 'drizzle-orm'
import type { PostingOutcome } from '#contract/accounting-results.ts'
import { type Db, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { systemAccounts } from '../journal/books.ts'
import { pendingPostings, postingFailures } from '../tables.ts'
import type { DocumentSource } from './document-drafts.ts'
import { type PendingDocument, postDocument } from './post-document.ts'
import { recordFailure } from './posting-failures.ts'
import { inShortTransactions } from './short-transactions.ts'

/** A routine pass tries so many sales and so many purchases. */
const DOC_BATCH = 200
const ANY_NUMBER = Number.MAX_SAFE_INTEGER
const MAX_OF_STEP = {
  1: DOC_BATCH,
  2: DOC_BATCH,
  3: ANY_NUMBER,
  4: ANY_NUMBER,
  5: ANY_NUMBER,
  6: ANY_NUMBER,
}
const AT_ONCE = 50

interface PassScope {
  /** Everything that waits, however old or many. */
  readonly full: boolean
  /** A routine pass doesn't try older documents again that have failed. */
  readonly since: string
}

interface Waiting extends PendingDocument {
  readonly seq: number
}

const { seq, id, step, sourceType, documentDate } = pendingPostings
const waiting = { seq, id, documentDate, sourceType: sql<DocumentSource>`${sourceType}` }
const itsFailure: SQL | undefined = and(
  eq(postingFailures.sourceType, sourceType),
  eq(postingFailures.sourceId, id),
)

/**
 * Pages by the last position seen, not by an offset: posted rows leave the table and failed ones
 * gain a failure, so an offset would skip rows that still wait.
 */
const selectFresh = prepared((db, ofStep: Slot<number>, afterDate: Slot<string>, afterSeq: Slot<number>) =>
  db
    .select(waiting)
    .from(pendingPostings)
    .leftJoin(postingFailures, itsFailure)
    .where(
      and(
        eq(step, ofStep),
        sql`(${documentDate}, ${seq}) > (${afterDate}, ${afterSeq})`,
        isNull(postingFailures.id),
      ),
    )
    .orderBy(asc(documentDate), asc(seq))
    .limit(AT_ONCE),
)
const selectFailed = prepared((db, ofStep: Slot<number>, since: Slot<string>, atMost: Slot<number>) =>
  db
    .select(waiting)
    .from(postingFailures)
    .innerJoin(pendingPostings, itsFailure)
    .where(and(eq(step, ofStep), gte(documentDate, since)))
    .orderBy(asc(documentDate), asc(seq))
    .limit(atMost),
)

/** Posts the documents that wait, oldest first. One that fails stays behind, and is tried again after all others. */
export async function postDocuments(db: Db, signal: AbortSignal, scope: PassScope): Promise<PostingOutcome> {
  const outcome = { posted: 0, failed: 0 }
  // Integer-like keys are enumerated in ascending order, so the steps run from 1 to 6.
  for (const [key, most] of Object.entries(MAX_OF_STEP)) {
    const step = Number(key)
    let left = scope.full ? ANY_NUMBER : most
    // Read before the fresh documents are tried, so one that fails for the first time in this pass
    // isn't tried twice in it.
    const failedBefore = selectFailed.all(db, step, scope.since, left)
    let last: Pick<Waiting, 'documentDate' | 'seq'> = { documentDate: '', seq: 0 }
    const nextFresh = (db: Reader) => selectFresh.all(db, step, last.documentDate, last.seq)

    function post(tx: Tx, documents: readonly Waiting[]): void {
      const accounts = systemAccounts(tx)
      for (const document of documents.slice(0, left)) {
        // Set before the attempt, so the next page begins behind this document whatever becomes of
        // it.
        last = document
        left--
        try {
          if (tx.part(() => postDocument(tx, accounts, document))) outcome.posted++
        } catch (failure) {
          recordFailure(tx, document.sourceType, document.id, failure)
          outcome.failed++
        }
      }
    }
    if (nextFresh(db).length > 0)
      await inShortTransactions(db, signal, tx => {
        const documents = nextFresh(tx)
        post(tx, documents)
        // A short page is the last. With an allowance of 200, full pages leave 150, 100, 50 and 0,
        // so the fourth ends the round.
        return documents.length === AT_ONCE && left > 0
      })
    if (failedBefore.length > 0 && left > 0)
      await inShortTransactions(db, signal, tx => {
        post(tx, failedBefore.splice(0, AT_ONCE))
        return failedBefore.length > 0 && left > 0
      })
  }
  return outcome
}
