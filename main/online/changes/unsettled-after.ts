import { and, eq, sql } from 'drizzle-orm'
import type { ChangedItem, Unsettled } from '#contract/restaurant.ts'
import { changedCents } from '#main/restaurant/index.ts'
import { findRow, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { payments, sales } from '#main/sales/tables.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { onlineOrderOutbox } from '../tables.ts'
import { sumOfChanges } from './item-changes.ts'
import { otherCentsOf } from './other-amount.ts'

type PaymentState = Pick<NormalizedOnlineOrder, 'paymentStatus' | 'paymentMethod'>

interface News {
  /** Absent for an order that was paid elsewhere, or whose invoice is still to come. */
  readonly invoiceId: string | undefined
  /** The cash of an order whose invoice is still to come. */
  readonly takenCents: number | undefined
  readonly order: NormalizedOnlineOrder
  readonly known: PaymentState & Pick<NormalizedOnlineOrder, 'status' | 'items' | 'totalCents'>
  readonly change: readonly ChangedItem[]
  readonly earlier: Unsettled
}

/** What somebody has to settle, once the platform tells news of an order that was invoiced or paid elsewhere. */
export function unsettledAfter(db: Reader, news: News): Unsettled {
  const { order, earlier } = news
  const isPaidAgain = order.paymentStatus === 'paid' && isSecondPayment(db, news)
  const paidAgainCents = isPaidAgain ? order.totalCents : earlier.paidAgainCents
  const paidAgain = order.paymentStatus === 'paid' && paidAgainCents ? { paidAgainCents } : {}
  if (order.status !== 'cancelled') {
    const otherCents = (earlier.otherCents ?? 0) + otherCentsOf(order) - otherCentsOf(news.known)
    const items = sumOfChanges([...earlier.items, ...news.change])
    const { overpaidOnlineCents } = earlier
    return {
      items,
      ...(otherCents !== 0 && { otherCents }),
      ...(overpaidOnlineCents && { overpaidOnlineCents }),
      ...paidAgain,
    }
  }
  const isNew = news.known.status !== 'cancelled'
  const cancelledCents = isNew ? paidCents(db, news) : earlier.cancelledCents
  return { items: [], ...(cancelledCents && { cancelledCents }), ...paidAgain }
}

/**
 * The customer has paid online although the register had taken the money. The platform also calls an order paid because
 * it has got our invoice, and staff because they have taken cash.
 */
function isSecondPayment(db: Reader, { invoiceId, order, known }: News): boolean {
  const method = order.paymentMethod
  const isNew = known.paymentStatus !== 'paid' || (known.paymentMethod === 'cash' && method !== undefined)
  if (!isNew || method === 'cash') return false
  if (!invoiceId || !isReported(db, order.orderId)) return true
  const isOfInvoice = method === known.paymentMethod || methodsOf(db, invoiceId).some(each => each === method)
  return method !== undefined && !isOfInvoice
}

const selectReported = prepared((db, orderId: Slot<string>) =>
  db
    .select({ id: onlineOrderOutbox.id })
    .from(onlineOrderOutbox)
    .where(and(eq(onlineOrderOutbox.orderId, orderId), sql`${onlineOrderOutbox.lastAttemptAt} IS NOT NULL`))
    .limit(1),
)
const isReported = (db: Reader, orderId: string): boolean => selectReported.get(db, orderId) !== undefined

const selectMethods = prepared((db, saleId: Slot<string>) =>
  db.select({ method: payments.method }).from(payments).where(eq(payments.saleId, saleId)),
)
const methodsOf = (db: Reader, saleId: string) => selectMethods.all(db, saleId).map(({ method }) => method)

/** What the customer has paid here. What was paid elsewhere is the order without its unsettled changes. */
const paidCents = (db: Reader, { invoiceId, takenCents, known, earlier }: News): number =>
  invoiceId ? notReturnedCents(db, invoiceId) : (takenCents ?? known.totalCents - changedCents(earlier))

const selectNotes = prepared((db, saleId: Slot<string>) =>
  db
    .select({ kind: sales.kind, totalCents: sales.totalCents })
    .from(sales)
    .where(and(eq(sales.originalSaleId, saleId), eq(sales.status, 'completed'))),
)
/** What the invoice and its notes come to now. */
const notReturnedCents = (db: Reader, invoiceId: string): number =>
  selectNotes
    .all(db, invoiceId)
    .reduce(
      (cents, { kind, totalCents }) => cents + (kind === 'return' ? -totalCents : totalCents),
      findRow(db, sales, invoiceId)?.totalCents ?? 0,
    )
