/*
 * Posts an entry that a user has entered by hand. Accounts, lines and the optional invoice are
 * checked before anything is inserted; then the entry, its invoice and a change record are
 * written, and the summary is read back. All of it runs in one transaction, so a refusal at any
 * step leaves no partial entry.
 */
import { asc, inArray } from 'drizzle-orm'
import { toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { ManualEntryInput } from '#contract/accounting-entries.ts'
import type { JournalEntrySummary } from '#contract/accounting-results.ts'
import { refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { recordChange, storedUserId } from '#main/access/index.ts'
import { type Db, findRow, type Handled, insertRow, keepAnswer, type Reader } from '#main/runtime/index.ts'
import { momentOf } from '../calendar.ts'
import { CONTROL_ACCOUNTS } from '../chart/system-keys.ts'
import { requireEnabled } from '../journal/books.ts'
import { type EntryLine, insertEntry } from '../journal/write-entry.ts'
import { accounts, costCenters, journalAttachments } from '../tables.ts'
import { checkAttachment } from './check-attachment.ts'
import { entrySummary } from './entry-summaries.ts'
import { settlesVat } from './settles-vat.ts'

type EntryRequest = Handled<ManualEntryInput, 'date' | 'description' | 'reference' | 'attachment' | 'lines'>
type RequestedLine = Handled<
  ManualEntryInput['lines'][number],
  'accountId' | 'debit' | 'credit' | 'memo' | 'costCenterId'
>

export function postManual(db: Db, input: EntryRequest, actor: AuthenticatedUser): JournalEntrySummary {
  const { description, attachment } = input
  const userId = storedUserId(actor)
  return db.transaction(tx => {
    requireEnabled(tx)
    // Besides refusing unusable accounts, this returns their types and system keys, which
    // settlesVat needs further down.
    const accounts = checkAccounts(tx, input.lines)
    const lines = checkLines(tx, input.lines)
    const invoice = attachment && checkAttachment(attachment)
    // An empty reference is stored as null. sourceId is null because no document stands behind a
    // manual entry.
    const entryId = insertEntry(tx, {
      date: momentOf(input.date),
      description,
      lines,
      userId,
      sourceType: 'manual',
      sourceId: null,
      reference: input.reference || null,
      isSettlement: settlesVat(lines, accounts),
    })
    // Waits for the entry, whose id the row carries, and comes before the summary is read, so that
    // the summary includes the attachment.
    if (invoice) insertRow(tx, journalAttachments, { ...invoice, entryId, createdByUserId: userId })
    const entry = entrySummary(tx, entryId)
    const { number, reference } = entry
    recordChange(tx, {
      actor,
      action: 'accounting.entry.manual',
      entity: 'JournalEntry',
      entityId: entryId,
      newValue: { number, reference, attachment: attachment?.fileName ?? null },
    })
    return keepAnswer(tx, entry)
  })
}

/** The accounts of the lines, by their ids. */
function checkAccounts(db: Reader, lines: ManualEntryInput['lines']) {
  // A set, because several lines may share an account. Lines on A, A and B ask for two ids and
  // find two rows; comparing with the three lines would refuse a good entry.
  const accountIds = new Set(lines.map(line => line.accountId))
  const { id, code, type, isActive, isPostable, systemKey } = accounts
  // Sorted by code, so when several accounts are unusable, the refusal names the one whose code
  // comes first.
  const named = db
    .select({ id, code, type, isActive, isPostable, systemKey })
    .from(accounts)
    .where(inArray(accounts.id, [...accountIds]))
    .orderBy(asc(code))
    .all()
  if (named.length < accountIds.size) throw refusal(accountingMessages.lineAccountUnknown)
  for (const { code, isActive, isPostable, systemKey } of named) {
    if (!isActive || !isPostable) throw refusal(accountingMessages.accountTakesNoEntries, { detail: code })
    if (CONTROL_ACCOUNTS.has(systemKey)) throw refusal(accountingMessages.controlAccount, { detail: code })
  }
  return new Map(named.map(account => [account.id, account]))
}

function checkLines(db: Reader, lines: ManualEntryInput['lines']): EntryLine[] {
  // A line without a cost center passes; one that names an unknown or inactive center refuses the
  // whole entry.
  if (lines.some(({ costCenterId }) => costCenterId && !findRow(db, costCenters, costCenterId)?.isActive))
    throw refusal(accountingMessages.lineCostCenterUnusable)

  return lines.map(({ accountId, debit, credit, memo, costCenterId }: RequestedLine) => {
    const [debitCents, creditCents] = [toCents(debit), toCents(credit)]
    // Equal answers mean both sides are filled or neither is. With 500 and 0 the comparison is
    // true against false, and the line passes; 500 and 500, or 0 and 0, are refused.
    if (debitCents > 0 === creditCents > 0) throw refusal(accountingMessages.lineNeedsOneAmount)
    return { accountId, debitCents, creditCents, memo, costCenterId }
  })
}
