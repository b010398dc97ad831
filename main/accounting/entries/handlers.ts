/*
 * Ties the journal's channels to the functions behind them, each under a permission. Listing, the
 * next number and opening an attachment need accounting.read, while posting, reversing and
 * attaching need accounting.post and also receive the acting user.
 */
import { type Db, type Handler, handler } from '#main/runtime/index.ts'
import { nextEntryNumber } from '../journal/write-entry.ts'
import type { PostingPasses } from '../posting/posting-passes.ts'
import { attachInvoice } from './attach-invoice.ts'
import { listEntries } from './list-entries.ts'
import { postManual } from './manual-entry.ts'
import { openAttachment, type ViewerOptions } from './open-attachment.ts'
import { reverseEntry } from './reverse-entry.ts'

/**
 * The database, passes and viewer are bound once here. Of these handlers only the listing takes
 * the passes, because it posts pending work before it reads.
 */
export const entryHandlers = (db: Db, passes: PostingPasses, viewer: ViewerOptions): readonly Handler[] => [
  handler('accounting:journal', 'accounting.read', query => listEntries(db, passes, query)),
  handler('accounting:next-number', 'accounting.read', () => nextEntryNumber(db)),
  handler('accounting:post-manual', 'accounting.post', (input, actor) => postManual(db, input, actor)),
  handler('accounting:reverse', 'accounting.post', (input, actor) => reverseEntry(db, input, actor)),
  handler('accounting:attach', 'accounting.post', (input, actor) => attachInvoice(db, input, actor)),
  handler('accounting:open-attachment', 'accounting.read', input => openAttachment(db, viewer, input)),
]
