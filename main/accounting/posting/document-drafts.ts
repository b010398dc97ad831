/*
 * Turns a stored document into the draft of its journal entry. DOCUMENT_DRAFTS picks the function
 * by kind of document; that function reads the document and, for goods, the value its stock
 * movements have, and hands both to a draft builder. Nothing is written here. The signs need care:
 * stock value is positive when goods come in, while the builders for a sale and for a purchase
 * return are given the value that went out.
 */
import { and, asc, eq, sql } from 'drizzle-orm'
import type { EntrySource } from '#contract/accounting-results.ts'
import { cashTransactions } from '#main/cashdesk/tables.ts'
import { inventoryMovements } from '#main/catalog/stock/tables.ts'
import { purchaseLineItems, purchases, supplierPayments } from '#main/procurement/tables.ts'
import { findRow, mustExist, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { customerPayments, payments, sales } from '#main/sales/tables.ts'
import type { JournalDraft } from '../journal/draft.ts'
import {
  cashDifferenceDraft,
  cashTransactionDraft,
  customerPaymentDraft,
  supplierPaymentDraft,
} from '../journal/money-drafts.ts'
import { purchaseDraft, purchaseReturnDraft } from '../journal/purchase-drafts.ts'
import { saleDraft, saleReturnDraft } from '../journal/sale-drafts.ts'
import { overOrShort } from './over-or-short.ts'
import { originalCost } from './return-costs.ts'

/** The documents that are posted by themselves. */
export type DocumentSource = Extract<
  EntrySource,
  `sale${string}` | `purchase${string}` | `${string}_payment` | 'cash_tx' | 'shift_diff'
>

type Draft = (db: Reader, id: string) => JournalDraft | null

/** The posting of each kind of document; null when there is nothing to post. */
export const DOCUMENT_DRAFTS: Readonly<Record<DocumentSource, Draft>> = {
  sale(db, id) {
    // Goods that leave have a negative value, so the sign is turned: movements of -500 cents give
    // a cost of 500.
    return saleDraft({ ...readSale(db, id), cogsCents: -movedValueCents(db, 'Sale', id) })
  },
  // A return is itself a row of the sales table with movements of type 'Sale'. Its goods come back
  // in, so the value is used without turning the sign.
  sale_return(db, id) {
    const inventoryCents = movedValueCents(db, 'Sale', id)
    return saleReturnDraft({
      ...readSale(db, id),
      inventoryCents,
      cogsCents: originalCost(db, id, inventoryCents),
    })
  },
  purchase: (db, id) => purchaseDraft(readPurchase(db, id), movedValueCents(db, 'Purchase', id)),
  // Goods go back to the supplier, so the movements are negative and the sign is turned, unlike
  // for a purchase.
  purchase_return: (db, id) =>
    purchaseReturnDraft(readPurchase(db, id), -movedValueCents(db, 'Purchase', id)),
  customer_payment(db, id) {
    // The row has to exist: mustExist guards against an id that finds none, so that is not taken
    // for a document with nothing to post.
    const { method, amountCents, customerId } = mustExist(findRow(db, customerPayments, id))
    return customerPaymentDraft(method, amountCents, customerId)
  },
  supplier_payment(db, id) {
    const { method, amountCents, supplierId } = mustExist(findRow(db, supplierPayments, id))
    return supplierPaymentDraft(method, amountCents, supplierId)
  },
  cash_tx: (db, id) => cashTransactionDraft(mustExist(findRow(db, cashTransactions, id))),
  // The id is that of the shift, and the amount is worked out by overOrShort rather than read from
  // a document.
  shift_diff: (db, id) => cashDifferenceDraft('Shift cash difference', overOrShort(db, id)),
}

/**
 * A sale without an invoice number is named by its id, so the draft has a reference in either
 * case.
 */
const selectSale = prepared((db, id: Slot<string>) =>
  db
    .select({
      invoice: sql<string>`ifnull(${sales.invoiceNumber}, ${sales.id})`,
      customerId: sales.customerId,
      taxCents: sales.taxCents,
      totalCents: sales.totalCents,
    })
    .from(sales)
    .where(eq(sales.id, id)),
)
const selectPayments = prepared((db, saleId: Slot<string>) =>
  db
    .select({ method: payments.method, amountCents: payments.amountCents })
    .from(payments)
    .where(eq(payments.saleId, saleId))
    .orderBy(asc(payments.seq)),
)

/**
 * One object for both sale and return: the columns of the sale and its payments in the order of
 * seq. Without payments the list is empty.
 */
const readSale = (db: Reader, id: string) => ({
  ...mustExist(selectSale.get(db, id)),
  payments: selectPayments.all(db, id),
})

const selectPurchase = prepared((db, id: Slot<string>) => {
  const { taxCents, recoverableTaxCents, purchaseId } = purchaseLineItems
  // A line without a recoverable amount counts with its full tax: tax 150 with none given and tax
  // 300 with 100 recoverable make 250. The outer ifnull is for a purchase without lines, whose sum
  // would be NULL and would make the whole addition below NULL.
  const linesTax = db
    .select({ cents: sql`ifnull(sum(ifnull(${recoverableTaxCents}, ${taxCents})), 0)` })
    .from(purchaseLineItems)
    .where(eq(purchaseId, id))
  return db
    .select({
      invoice: sql<string>`ifnull(${purchases.invoiceNumber}, ${purchases.id})`,
      supplierId: purchases.supplierId,
      taxCents: purchases.taxCents,
      totalCents: purchases.totalCents,
      recoverableTaxCents: sql<number>`${purchases.additionalRecoverableTaxCents} + ${linesTax}`,
    })
    .from(purchases)
    .where(eq(purchases.id, id))
})
const readPurchase = (db: Reader, id: string) => mustExist(selectPurchase.get(db, id))

/**
 * A document that moved no stock gives 0, not NULL. The id comes before the type here, the other
 * way round than in movedValueCents; both are strings, so mixing them up would find no rows rather
 * than fail.
 */
const selectValue = prepared((db, referenceId: Slot<string>, referenceType: Slot<string>) =>
  db
    .select({ cents: sql<number>`ifnull(sum(${inventoryMovements.valueCents}), 0)` })
    .from(inventoryMovements)
    .where(
      and(
        eq(inventoryMovements.referenceId, referenceId),
        eq(inventoryMovements.referenceType, referenceType),
      ),
    ),
)

/** What a document has added to the stock's value; negative where it took some out. */
const movedValueCents = (db: Reader, referenceType: 'Sale' | 'Purchase', documentId: string): number =>
  selectValue.get(db, documentId, referenceType)?.cents ?? 0
