/*
 * Stores an invoice file for an existing journal entry and records that in the audit trail. Checks
 * and writes share one transaction, so a refusal leaves neither a file nor an audit record.
 */
import { eq } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { AttachInput } from '#contract/accounting-entries.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { recordChange, storedUserId } from '#main/access/index.ts'
import { type Db, insertRow } from '#main/runtime/index.ts'
import { journalAttachments, journalEntries } from '../tables.ts'
import { checkAttachment } from './check-attachment.ts'
import { selectHeads } from './entry-summaries.ts'

/** Gives an entry the invoice that it lacks, in a closed period too. A stored file is never replaced. */
export function attachInvoice(db: Db, { entryId, attachment }: AttachInput, actor: AuthenticatedUser) {
  return db.transaction(tx => {
    // Comes before the lookup, so a bad file is refused for its content even if the entry is
    // unknown.
    const invoice = checkAttachment(attachment)
    const { fileName, sizeBytes } = invoice
    const entry = selectHeads(tx).where(eq(journalEntries.id, entryId)).get()
    if (!entry) throw notFound(accountingMessages.entryUnknown)
    if (entry.attachment) throw refusal(accountingMessages.invoiceAttachedAlready)
    insertRow(tx, journalAttachments, { ...invoice, entryId, createdByUserId: storedUserId(actor) })
    // The audit record gets the name and size as stored, not the content, which can be as large as
    // 5 MB.
    recordChange(tx, {
      actor,
      action: 'accounting.entry.attach',
      entity: 'JournalEntry',
      entityId: entryId,
      newValue: { fileName, sizeBytes },
    })
    return { entryId, fileName, sizeBytes }
  })
}
