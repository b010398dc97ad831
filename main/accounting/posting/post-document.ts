import { eq } from 'drizzle-orm'
import { prepared, type Slot, type Tx } from '#main/runtime/index.ts'
import type { AccountIds } from '../journal/books.ts'
import { postDraft } from '../journal/post-draft.ts'
import { hasEntry } from '../journal/write-entry.ts'
import { pendingPostings } from '../tables.ts'
import { DOCUMENT_DRAFTS, type DocumentSource } from './document-drafts.ts'
import { clearFailure } from './posting-failures.ts'

/** A document that waits for its entry. */
export interface PendingDocument {
  readonly id: string
  readonly sourceType: DocumentSource
  readonly documentDate: string
}

const deletePending = prepared((tx: Tx, id: Slot<string>) =>
  tx.delete(pendingPostings).where(eq(pendingPostings.id, id)),
)

/** Ends the document's waiting. True if that has written its one entry: some have nothing to post. */
export function postDocument(tx: Tx, accounts: AccountIds, document: PendingDocument): boolean {
  const { id, sourceType, documentDate } = document
  const isPosted =
    !hasEntry(tx, sourceType, id) &&
    postDraft(tx, accounts, DOCUMENT_DRAFTS[sourceType](tx, id), {
      sourceType,
      sourceId: id,
      date: documentDate,
    })
  deletePending.run(tx, id)
  clearFailure(tx, sourceType, id)
  return isPosted
}
