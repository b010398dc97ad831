import { and, eq, sql } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import type { PaymentMethod } from '#contract/sale-record.ts'
import { appliedTenderCents } from '#main/cashdesk/index.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import type { SaleRecord } from '../records/sale-record.ts'
import { payments, sales } from '../tables.ts'

const selectTenders = prepared((db, saleId: Slot<string>) =>
  db
    .select({ method: payments.method, cents: sql<number>`sum(${appliedTenderCents})` })
    .from(payments)
    .innerJoin(sales, eq(sales.id, payments.saleId))
    .where(eq(payments.saleId, saleId))
    .groupBy(payments.method),
)

/** How a sale was paid, without change; "credit" is what went on the customer's account. */
export function paidCents(
  db: Reader,
  { id, totalCents }: SaleRecord,
): Readonly<Record<PaymentMethod, number>> {
  const tenders = selectTenders.all(db, id)
  const { cash = 0, card = 0 } = Object.fromEntries(tenders.map(({ method, cents }) => [method, cents]))
  return { cash, card, credit: totalCents - sumOf(tenders, ({ cents }) => cents) }
}

const selectTakenOffDebt = prepared((db, originalSaleId: Slot<string>) =>
  db
    .select({ cents: sql<number>`ifnull(sum(${payments.amountCents}), 0)` })
    .from(sales)
    .innerJoin(payments, eq(payments.saleId, sales.id))
    .where(
      and(eq(sales.originalSaleId, originalSaleId), eq(sales.kind, 'return'), eq(payments.method, 'credit')),
    ),
)

/** What the customer still owes for a sale. Payments settle the whole account, so it is never more than the balance. */
export function owedCents(db: Reader, sale: SaleRecord): number {
  if (sale.saleType !== 'credit' || !sale.customer) return 0
  const takenOffCents = selectTakenOffDebt.get(db, sale.id)?.cents ?? 0
  return Math.max(0, Math.min(paidCents(db, sale).credit - takenOffCents, sale.customer.balanceCents))
}
