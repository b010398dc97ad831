/*
 * Reads sales documents with their lines and payments for the phone. fetchSales and fetchSale only
 * decide which ids are wanted; readSales takes that choice as SQL, uses it in three queries and
 * puts the results together in memory by sale id.
 */
import { desc, eq, inArray, type SQLWrapper, sql } from 'drizzle-orm'
import { users } from '#main/access/tables.ts'
import { type Db, now } from '#main/runtime/index.ts'
import { customers, payments, saleLineItems, sales } from '#main/sales/tables.ts'
import type { PosSyncSale } from '../shop-views.ts'

const LISTED = 100

/** The documents of any kind with these ids, the last completed first. */
export async function readSales(db: Db, ids: SQLWrapper): Promise<PosSyncSale[]> {
  const { id, invoiceNumber, kind, status, subtotalCents, discountCents, taxCents, totalCents } = sales
  // Lines and payments are read apart from the documents, since one join over both would repeat
  // rows: 3 lines and 2 payments would give 6.
  const [found, lines, tenders] = await db.readApart(
    db
      .select({
        id,
        invoiceNumber,
        kind,
        status,
        subtotalCents,
        discountCents,
        taxCents,
        totalCents,
        cashierName: users.displayName,
        customerId: sales.customerId,
        customerName: customers.name,
        completedAt: sql<string>`ifnull(${sales.completedAt}, ${sales.createdAt})`,
      })
      .from(sales)
      .leftJoin(users, eq(users.id, sales.cashierUserId))
      .leftJoin(customers, eq(customers.id, sales.customerId))
      .where(inArray(id, ids))
      .orderBy(desc(sales.completedAt), desc(sales.seq)),
    db.select().from(saleLineItems).where(inArray(saleLineItems.saleId, ids)).orderBy(saleLineItems.seq),
    db.select().from(payments).where(inArray(payments.saleId, ids)).orderBy(payments.seq),
  )
  // Grouping keeps the order of the rows, so each sale's lines and payments stay in seq order.
  const linesOf = Map.groupBy(lines, line => line.saleId)
  const tendersOf = Map.groupBy(tenders, tender => tender.saleId)
  // A document without a number shows the first 8 characters of its id, and one without lines or
  // payments gets empty lists.
  return found.map(sale => ({
    ...sale,
    invoiceNumber: sale.invoiceNumber ?? sale.id.slice(0, 8),
    branchId: 'default',
    cashierName: sale.cashierName ?? '—',
    customerId: sale.customerId ?? undefined,
    customerName: sale.customerName ?? undefined,
    lines: (linesOf.get(sale.id) ?? []).map(line => ({
      productId: line.productId,
      productName: line.productName,
      quantity: line.quantity,
      unitPriceCents: line.unitPriceCents,
      discountCents: line.discountCents,
      taxCents: line.taxCents,
      lineTotalCents: line.lineTotalCents,
    })),
    payments: (tendersOf.get(sale.id) ?? []).map(({ method, amountCents }) => ({ method, amountCents })),
    zatcaStatus: 'pending',
  }))
}

/** Those completed since the beginning of the range, which is a month unless it is "today" or "week". */
export const fetchSales = (db: Db, range: string): Promise<PosSyncSale[]> =>
  readSales(
    db,
    db
      .select({ id: sales.id })
      .from(sales)
      // every status is named, so that the index of status and time serves
      .where(
        sql`${sales.status} IN ('completed', 'cancelled', 'suspended') AND ${sales.completedAt} >= ${startOf(range)}`,
      )
      .orderBy(desc(sales.completedAt), desc(sales.seq))
      .limit(LISTED),
  )

/**
 * The brackets make the single id a list for IN, as readSales adds none. No status or date is
 * tested, so a document that was never completed is found too, with its creation time as
 * completedAt.
 */
export async function fetchSale(db: Db, id: string): Promise<PosSyncSale | null> {
  const [sale] = await readSales(db, sql`(${id})`)
  return sale ?? null
}

function startOf(range: string): string {
  const start = now()
  // Only 'today' starts at local midnight. The other ranges keep the time of day: 'week' asked at
  // 10:30 on 15 March starts at 10:30 on 8 March.
  if (range === 'today') start.setHours(0, 0, 0, 0)
  else start.setDate(start.getDate() - (range === 'week' ? 7 : 30))
  return start.toISOString()
}
