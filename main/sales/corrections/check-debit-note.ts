/*
 * Turns a request for a debit note into a Note that is ready to be written, or throws the first
 * refusal that applies. It reads within the caller's transaction and writes nothing itself. The
 * lines are built from those of the original sale, and their sum becomes the one tender of the
 * note.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import type { CreateDebitNoteInput } from '#contract/sale-corrections.ts'
import { resolveShiftForSale } from '#main/cashdesk/index.ts'
import type { Handled, Tx } from '#main/runtime/index.ts'
import { debitNoteLines } from './debit-note-lines.ts'
import { findCorrectableSale, type Note, totalOf } from './note.ts'

type DebitNoteRequest = Handled<
  CreateDebitNoteInput,
  'originalSaleId' | 'lines' | 'reason' | 'paymentMethod' | 'notes'
>

/** Every rule that can refuse a debit note, in order. The credit limit isn't one: the goods have left already. */
export function checkDebitNote(tx: Tx, input: DebitNoteRequest, actor: AuthenticatedUser): Note {
  const { paymentMethod: method, reason, notes = null } = input
  const shiftId = resolveShiftForSale(tx, actor)
  const original = findCorrectableSale(tx, input.originalSaleId)
  if (!original) throw refusal(saleMessages.debitNoteWithoutSale)
  const lines = debitNoteLines(original.lines, input.lines)
  if (method === 'credit' && !original.customer) throw refusal(saleMessages.debitNoteWithoutCustomer)
  // Any method but credit makes a cash note, a card included. Lines of 11.50, 4.00 and 10.00 give
  // a single tender of 2550 cents.
  const saleType = method === 'credit' ? 'credit' : 'cash'
  const tenders = [{ method, amountCents: totalOf(lines) }]
  return { kind: 'debit', original, actor, shiftId, saleType, lines, tenders, reason, notes }
}
