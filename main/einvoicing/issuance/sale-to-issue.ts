/*
 * Gathers a sale with its lines, payments, customer and the number of the document it refers to,
 * in the one object from which the invoice is mapped. The fallbacks fill in a missing invoice
 * number or completion time.
 */
import { eq } from 'drizzle-orm'
import { findRow, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { customers, payments, saleLineItems, sales } from '#main/sales/tables.ts'

// as they were rung up; the printed documents sort them by name
const selectLines = prepared((db, saleId: Slot<string>) =>
  db.select().from(saleLineItems).where(eq(saleLineItems.saleId, saleId)).orderBy(saleLineItems.seq),
)
/**
 * The order matters: of equal payments the first decides the payment code, so sorting otherwise
 * could change the invoice.
 */
const selectPayments = prepared((db, saleId: Slot<string>) =>
  db
    .select({ method: payments.method, amountCents: payments.amountCents })
    .from(payments)
    .where(eq(payments.saleId, saleId))
    .orderBy(payments.seq),
)

export type SaleToIssue = ReturnType<typeof saleToIssue>

/** A completed sale with all that its e-invoice says. */
export const saleToIssue = (db: Reader, sale: typeof sales.$inferSelect) => ({
  ...sale,
  invoiceNumber: sale.invoiceNumber || sale.id,
  completedAt: sale.completedAt ?? sale.createdAt,
  lines: selectLines.all(db, sale.id),
  payments: selectPayments.all(db, sale.id),
  customer: sale.customerId ? findRow(db, customers, sale.customerId) : undefined,
  originalInvoiceNumber: sale.originalSaleId && findRow(db, sales, sale.originalSaleId)?.invoiceNumber,
})
