/*
 * Decides whether goods may come back and how their price is refunded, and answers with a Note for
 * the writing step. The rules about goods stand apart from those about money, so they can be
 * applied before a refund is chosen. Earlier returns are read in the caller's transaction, which
 * must also write the note; otherwise two returns could both claim the last unit.
 */
import { and, eq, sum } from 'drizzle-orm'
import { toCents } from '#common/decimal.ts'
import { refundTenders } from '#common/refund-tenders.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import type { CreateSaleReturnInput } from '#contract/sale-corrections.ts'
import { resolveShiftForSale } from '#main/cashdesk/index.ts'
import { type Handled, prepared, type Slot, type Tx } from '#main/runtime/index.ts'
import type { SaleRecord } from '../records/sale-record.ts'
import { saleLineItems, sales } from '../tables.ts'
import { findCorrectableSale, type Note, totalOf } from './note.ts'
import type { Share } from './refund-shares.ts'
import { returnLines } from './return-lines.ts'
import { owedCents } from './sale-settlement.ts'

/**
 * One row per product, summed over all earlier returns of the sale: returns of 1 and 2 teas give a
 * quantity of 3. Debit notes point to the same sale and are kept out by their kind. Drizzle types
 * a sum as text, hence the mapping to numbers.
 */
const selectReturned = prepared((db, originalSaleId: Slot<string>) =>
  db
    .select({
      productId: saleLineItems.productId,
      quantity: sum(saleLineItems.quantity).mapWith(Number),
      lineTotalCents: sum(saleLineItems.lineTotalCents).mapWith(Number),
      taxCents: sum(saleLineItems.taxCents).mapWith(Number),
    })
    .from(sales)
    .innerJoin(saleLineItems, eq(saleLineItems.saleId, sales.id))
    .where(and(eq(sales.originalSaleId, originalSaleId), eq(sales.kind, 'return')))
    .groupBy(saleLineItems.productId),
)

/** The rules about whose return it is and what goes back. */
export function checkReturnedGoods(
  tx: Tx,
  { originalSaleId, lines: requested }: Pick<CreateSaleReturnInput, 'originalSaleId' | 'lines'>,
  actor: AuthenticatedUser,
): Pick<Note, 'shiftId' | 'original' | 'lines'> & { readonly returned: ReadonlyMap<string, Share> } {
  const shiftId = resolveShiftForSale(tx, actor)
  const original = findCorrectableSale(tx, originalSaleId)
  if (!original) throw refusal(saleMessages.returnWithoutSale)
  // A product that was not returned before has no entry in this map.
  const returned = new Map(selectReturned.all(tx, original.id).map(share => [share.productId, share]))
  return { shiftId, original, returned, lines: returnLines(original, returned, requested) }
}

type ReturnRequest = Handled<
  CreateSaleReturnInput,
  'originalSaleId' | 'lines' | 'reason' | 'refundMethod' | 'owedFirst' | 'refundAmount' | 'notes'
>

/** Every rule that can refuse a return, in order. */
export function checkReturn(tx: Tx, input: ReturnRequest, actor: AuthenticatedUser): Note {
  const { refundMethod, owedFirst = false, refundAmount, reason, notes = null } = input
  const { shiftId, original, lines } = checkReturnedGoods(tx, input, actor)
  const totalCents = totalOf(lines)
  // The amount is optional and can't change the refund; it merely has to agree with the total
  // worked out here.
  if (refundAmount !== undefined) assertFullRefund(toCents(refundAmount), totalCents)
  if (refundMethod === 'credit') assertRefundToAccount(original, totalCents)
  // With owedFirst, the debt of this sale is settled before money is handed back: of 23.00 with
  // 10.00 still owed, 10.00 goes to the account and 13.00 is paid out.
  return {
    kind: 'return',
    original,
    actor,
    shiftId,
    saleType: original.saleType,
    lines,
    tenders: refundTenders(totalCents, refundMethod, owedFirst ? owedCents(tx, original) : 0),
    reason,
    notes,
  }
}

/**
 * For a return of 11.50, the amounts 0, 11.51 and 11.49 get three different refusals. Equality is
 * tested first, so a return worth nothing accepts a refund of zero.
 */
function assertFullRefund(refundCents: number, totalCents: number): void {
  if (refundCents === totalCents) return
  if (refundCents === 0) throw refusal(saleMessages.refundNotPositive)
  if (refundCents > totalCents) throw refusal(saleMessages.refundAboveTotal)
  throw refusal(saleMessages.refundBelowReturn)
}

function assertRefundToAccount({ saleType, customer }: SaleRecord, refundCents: number): void {
  if (saleType !== 'credit' || !customer) throw refusal(saleMessages.refundWithoutAccount)
  // a balance never goes below zero, so the customer would lose the rest
  if (refundCents > customer.balanceCents) throw refusal(saleMessages.refundAboveBalance)
}
