import { eq, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { QuoteSaleReturnInput, SaleRefundMethod, SaleReturnQuote } from '#contract/sale-corrections.ts'
import type { PaymentMethod } from '#contract/sale-record.ts'
import { appliedTenderCents } from '#main/cashdesk/index.ts'
import { prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import type { SaleRecord } from '../records/sale-record.ts'
import { payments, sales } from '../tables.ts'
import { checkReturnedGoods } from './check-return.ts'
import { totalOf } from './note.ts'

const selectTenders = prepared((db, saleId: Slot<string>) =>
  db
    .select({ method: payments.method, cents: sql<number>`sum(${appliedTenderCents})` })
    .from(payments)
    .innerJoin(sales, eq(sales.id, payments.saleId))
    .where(eq(payments.saleId, saleId))
    .groupBy(payments.method),
)

type PaidCents = Readonly<Record<PaymentMethod, number>>

/** What a return of these goods would give back and how, for the screen to show before anything is written. */
export function quoteReturn(tx: Tx, input: QuoteSaleReturnInput, actor: AuthenticatedUser): SaleReturnQuote {
  const { original, lines, shiftId } = checkReturnedGoods(tx, input, actor)
  const paid = paidCents(tx, original)
  const totalCents = totalOf(lines)
  return {
    total: fromCents(totalCents),
    paid: (['cash', 'card', 'credit'] as const)
      .filter(method => paid[method] > 0)
      .map(method => ({ method, amount: fromCents(paid[method]) })),
    refundMethod: proposedRefund(original, paid, totalCents),
    isInShift: shiftId !== null,
  }
}

function paidCents(db: Reader, { id, totalCents }: SaleRecord): PaidCents {
  const tenders = selectTenders.all(db, id)
  const { cash = 0, card = 0 } = Object.fromEntries(tenders.map(({ method, cents }) => [method, cents]))
  return { cash, card, credit: totalCents - sumOf(tenders, ({ cents }) => cents) }
}

/** Goods that are still owed for lower the debt first; otherwise the money goes back the way most of it came. */
function proposedRefund(
  { saleType, customer }: SaleRecord,
  paid: PaidCents,
  totalCents: number,
): SaleRefundMethod {
  const owedCents = saleType === 'credit' && paid.credit > 0 ? (customer?.balanceCents ?? 0) : 0
  if (owedCents > 0 && totalCents <= owedCents) return 'credit'
  return paid.card > paid.cash ? 'card' : 'cash'
}
