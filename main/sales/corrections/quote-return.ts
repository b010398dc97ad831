/*
 * Works out a refund's total and the ways to pay it out, reading the sale's payments and debt
 * without writing a note. Debt on the sale itself comes first; failing that, the proposal follows
 * how the sale was paid.
 */
import { fromCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { QuoteSaleReturnInput, SaleRefundMethod, SaleReturnQuote } from '#contract/sale-corrections.ts'
import type { Tx } from '#main/runtime/index.ts'
import type { SaleRecord } from '../records/sale-record.ts'
import { checkReturnedGoods } from './check-return.ts'
import { totalOf } from './note.ts'
import { returnableQuantities } from './return-lines.ts'
import { owedCents, paidCents } from './sale-settlement.ts'

/** What a return of these goods would give back and how, for the screen to show before anything is written. */
export function quoteReturn(tx: Tx, input: QuoteSaleReturnInput, actor: AuthenticatedUser): SaleReturnQuote {
  const { original, returned, lines, shiftId } = checkReturnedGoods(tx, input, actor)
  const paid = paidCents(tx, original)
  const owed = owedCents(tx, original)
  const totalCents = totalOf(lines)
  // The refund must fit the debt as a whole: with 17.25 owed, 11.50 goes on credit but 23.00 does
  // not. A total of 0 fits too.
  const isOffDebt = owed > 0 && totalCents <= owed
  // A tie goes to cash, including a sale paid wholly on account, where both are 0.
  const wayBack = paid.card > paid.cash ? 'card' : 'cash'
  return {
    total: fromCents(totalCents),
    paid: (['cash', 'card', 'credit'] as const)
      .filter(method => paid[method] > 0)
      .map(method => ({ method, amount: fromCents(paid[method]) })),
    owed: fromCents(owed),
    refundMethods: isOffDebt ? ['credit'] : refundMethods(original, totalCents),
    refundMethod: isOffDebt ? 'credit' : wayBack,
    returnable: returnableQuantities(original.lines, returned),
    isInShift: shiftId !== null,
  }
}

/** What a customer owes for other sales can take the refund as well. */
function refundMethods({ saleType, customer }: SaleRecord, totalCents: number): SaleRefundMethod[] {
  // Sales of other types, or without a customer, count as having no balance, which leaves credit
  // out.
  const balanceCents = saleType === 'credit' ? (customer?.balanceCents ?? 0) : 0
  return balanceCents > 0 && totalCents <= balanceCents ? ['cash', 'card', 'credit'] : ['cash', 'card']
}
