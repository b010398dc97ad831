import { eq, getTableColumns } from 'drizzle-orm'
import { notFound } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { users } from '#main/access/tables.ts'
import { findRow, mustExist, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { customers, payments, saleLineItems, saleLineModifiers, sales } from '../tables.ts'

type SaleRow = typeof sales.$inferSelect
export type SaleLine = typeof saleLineItems.$inferSelect & {
  readonly modifiers: readonly (typeof saleLineModifiers.$inferSelect)[]
}

/** A sale, a credit note or a debit note with everything that belongs to it. */
export interface SaleRecord extends SaleRow {
  readonly cashier: { readonly id: string; readonly displayName: string }
  readonly customer: typeof customers.$inferSelect | null
  /** By product name, not in the order in which they were sold. */
  readonly lines: readonly SaleLine[]
  /** In the order in which they were tendered. */
  readonly payments: readonly (typeof payments.$inferSelect)[]
}

/** False for a document whose VAT was added on top of its prices. */
export const pricesIncludeTax = (
  sale: Pick<SaleRow, 'subtotalCents' | 'discountCents' | 'totalCents'>,
): boolean => sale.totalCents === sale.subtotalCents - sale.discountCents

const selectCashier = prepared((db, userId: Slot<string>) =>
  db.select({ id: users.id, displayName: users.displayName }).from(users).where(eq(users.id, userId)),
)
const selectLines = prepared((db, saleId: Slot<string>) =>
  db
    .select()
    .from(saleLineItems)
    .where(eq(saleLineItems.saleId, saleId))
    .orderBy(saleLineItems.productName, saleLineItems.seq),
)
const selectModifiers = prepared((db, saleId: Slot<string>) =>
  db
    .select(getTableColumns(saleLineModifiers))
    .from(saleLineItems)
    .innerJoin(saleLineModifiers, eq(saleLineModifiers.saleLineItemId, saleLineItems.id))
    .where(eq(saleLineItems.saleId, saleId))
    .orderBy(saleLineModifiers.seq),
)
const selectPayments = prepared((db, saleId: Slot<string>) =>
  db.select().from(payments).where(eq(payments.saleId, saleId)).orderBy(payments.seq),
)

/** Reads the cashier, the customer, the lines and the payments of a row. */
export function withDetails(db: Reader, sale: SaleRow): SaleRecord {
  const modifiers = Map.groupBy(selectModifiers.all(db, sale.id), modifier => modifier.saleLineItemId)
  return {
    ...sale,
    cashier: mustExist(selectCashier.get(db, sale.cashierUserId)),
    customer: sale.customerId === null ? null : mustExist(findRow(db, customers, sale.customerId)),
    lines: selectLines.all(db, sale.id).map(line => ({ ...line, modifiers: modifiers.get(line.id) ?? [] })),
    payments: selectPayments.all(db, sale.id),
  }
}

export function findSale(db: Reader, id: string): SaleRecord | undefined {
  const sale = findRow(db, sales, id)
  return sale && withDetails(db, sale)
}

export function requireSale(db: Reader, id: string): SaleRecord {
  const sale = findSale(db, id)
  if (!sale) throw notFound(saleMessages.saleNotFound)
  return sale
}
