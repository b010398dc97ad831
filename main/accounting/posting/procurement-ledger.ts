/*
 * Gives the purchasing code its way into the journal. Its post functions write the entries of a
 * new document at once, inside the caller's transaction, through the same postDocument that the
 * passes use. The rest reads back entries with their lines, names the payables account, or hands a
 * request for a pass to PostingPasses.
 */
import { and, asc, eq, inArray, sql } from 'drizzle-orm'
import type { LedgerEntry, LedgerSourceType, ProcurementLedger } from '#main/procurement/index.ts'
import { supplierPayments } from '#main/procurement/tables.ts'
import { prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { systemAccounts } from '../journal/books.ts'
import { accounts, journalEntries, journalLines, pendingPostings } from '../tables.ts'
import type { DocumentSource } from './document-drafts.ts'
import { postDocument } from './post-document.ts'
import type { PostingPasses } from './posting-passes.ts'

/** The waiting document with this id, or with a payment made for the purchase of this id. */
const selectWaiting = prepared((db, documentId: Slot<string>) => {
  const { id, sourceType, documentDate, step, seq } = pendingPostings
  const payments = db
    .select({ id: supplierPayments.id })
    .from(supplierPayments)
    .where(eq(supplierPayments.purchaseId, documentId))
  // For a purchase this finds the purchase and the payments made for it; for the id of a payment,
  // just that payment. They come in the order of their steps, as in a pass.
  return db
    .select({ id, documentDate, sourceType: sql<DocumentSource>`${sourceType}` })
    .from(pendingPostings)
    .where(sql`${id} = ${documentId} OR ${id} IN ${payments}`)
    .orderBy(step, seq)
})

/** Buying posts its documents in the transaction that writes them: if that fails, the document isn't recorded. */
export function procurementLedger(passes: PostingPasses): ProcurementLedger {
  function post(tx: Tx, documentId: string): void {
    const waiting = selectWaiting.all(tx, documentId)
    // With nothing waiting, the system accounts aren't needed, so the call ends before it reads
    // them.
    if (waiting.length === 0) return
    const accounts = systemAccounts(tx)
    // No error is caught here, unlike in a pass: it has to reach the caller so that the whole
    // transaction is undone.
    for (const document of waiting) postDocument(tx, accounts, document)
  }
  return {
    postProcurementTx: post,
    postSupplierPaymentTx: post,
    postPending: options => passes.postPending(options),
    entriesOf: readEntries,
    // Gives null, not undefined, when no account carries the key.
    payablesAccount: db =>
      db
        .select({ code: accounts.code, name: accounts.nameAr })
        .from(accounts)
        .where(eq(accounts.systemKey, 'payables'))
        .get() ?? null,
  }
}

function readEntries(db: Reader, sourceType: LedgerSourceType, ids: readonly string[]): LedgerEntry[] {
  const { id, number, entryDate, sourceId, seq } = journalEntries
  const entries = db
    .select({ id, number, date: entryDate, sourceId: sql<string>`${sourceId}` })
    .from(journalEntries)
    .where(and(eq(journalEntries.sourceType, sourceType), inArray(sourceId, [...ids])))
    .orderBy(asc(seq))
    .all()
  // The lines of all entries are read in one query and then shared out, rather than with a query
  // for each entry.
  const { entryId, debitCents, creditCents } = journalLines
  const lines = db
    .select({
      entryId,
      debitCents,
      creditCents,
      accountCode: accounts.code,
      accountNameAr: accounts.nameAr,
      accountSystemKey: accounts.systemKey,
    })
    .from(journalLines)
    .innerJoin(accounts, eq(accounts.id, journalLines.accountId))
    .where(
      inArray(
        entryId,
        entries.map(entry => entry.id),
      ),
    )
    .orderBy(asc(journalLines.seq))
    .all()
  // Grouping keeps the order of the query, so each entry's lines stay sorted by seq.
  const linesOf = Map.groupBy(lines, line => line.entryId)
  // The id served only to match the lines and is dropped; an entry without lines gets an empty
  // list.
  return entries.map(({ id, ...entry }) => ({ ...entry, sourceType, lines: linesOf.get(id) ?? [] }))
}
