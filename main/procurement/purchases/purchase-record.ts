/*
 * Loads purchases and purchase returns, which share one table, as complete records. The documents
 * are read first, because the ids of their suppliers, actors and originals come from those rows.
 * Lines, payments and attachments are then read for the whole batch, grouped in maps by document,
 * and joined in memory. Quantities sent back take two steps: first the returns that point at a
 * document, then the lines of those returns. Every prepared statement here takes its ids as one
 * JSON text.
 */
import { type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import { notFound } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { ProcurementAttachmentSummary } from '#contract/procurement-attachments.ts'
import { users } from '#main/access/tables.ts'
import { mustExist, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { attachmentSelect } from '../attachments/stored-attachments.ts'
import { type Settlement, settlementsOf } from '../suppliers/settlement.ts'
import type { SupplierPayment } from '../suppliers/supplier-payments.ts'
import type { Supplier } from '../suppliers/supplier-record.ts'
import {
  procurementAttachments,
  purchaseLineItems,
  purchases,
  supplierPayments,
  suppliers,
} from '../tables.ts'

type PurchaseRow = typeof purchases.$inferSelect
export type PurchaseLine = typeof purchaseLineItems.$inferSelect

/** A purchase or a purchase return with everything that belongs to it. */
export interface PurchaseRecord extends PurchaseRow {
  /** As it is now; `supplierSnapshotJson` holds it as it was. */
  readonly supplier: Supplier
  readonly actor: { readonly id: string; readonly displayName: string }
  /**
   * Null for a document that names no original.
   */
  readonly originalPurchase: Pick<PurchaseRow, 'id' | 'invoiceNumber'> | null
  /** By product name, not in the order in which they were entered. */
  readonly lines: readonly PurchaseLine[]
  /** Oldest first. */
  readonly payments: readonly SupplierPayment[]
  /**
   * In the order of `seq`, without the purchase id that the query reads along for grouping.
   */
  readonly attachments: readonly ProcurementAttachmentSummary[]
  /** Only the lines of each. */
  readonly returns: readonly (readonly Pick<PurchaseLine, 'productId' | 'quantity'>[])[]
  /**
   * Not part of the stored row: `settlementsOf` works it out for the whole batch.
   */
  readonly settlement: Settlement
}

/** A JSON array of ids: one statement serves any number of them. */
type Ids = Slot<string>
/**
 * `json_each` turns '["a","b"]' into two rows to compare with. '[]' gives no rows and so matches
 * nothing, which lets callers skip a check for an empty list. An id that is listed twice still
 * matches its row once.
 */
const isAmong = (column: SQLiteColumn, ids: Ids): SQL =>
  sql`${column} IN (SELECT "value" FROM json_each(${ids}))`

const selectDocuments = prepared((db, ids: Ids) =>
  db.select().from(purchases).where(isAmong(purchases.id, ids)),
)
const selectNumbers = prepared((db, ids: Ids) =>
  db
    .select({ id: purchases.id, invoiceNumber: purchases.invoiceNumber })
    .from(purchases)
    .where(isAmong(purchases.id, ids)),
)
const selectSuppliers = prepared((db, ids: Ids) =>
  db.select().from(suppliers).where(isAmong(suppliers.id, ids)),
)
const selectActors = prepared((db, ids: Ids) =>
  db.select({ id: users.id, displayName: users.displayName }).from(users).where(isAmong(users.id, ids)),
)
/**
 * `seq` settles the order of lines with the same product name, such as one product bought at two
 * prices.
 */
const selectLines = prepared((db, ids: Ids) => {
  const { purchaseId, productName, seq } = purchaseLineItems
  return db.select().from(purchaseLineItems).where(isAmong(purchaseId, ids)).orderBy(productName, seq)
})
const selectPayments = prepared((db, ids: Ids) => {
  const { purchaseId, createdAt, seq } = supplierPayments
  // the unary plus keeps SQLite from walking through all payments in the order of their time
  return db.select().from(supplierPayments).where(isAmong(purchaseId, ids)).orderBy(sql`+${createdAt}`, seq)
})
/**
 * `purchaseId` is selected beside the summary only so that `byPurchase` can group the rows.
 */
const selectAttachments = prepared((db, ids: Ids) => {
  const { purchaseId, seq } = procurementAttachments
  return db
    .select({ purchaseId, summary: attachmentSelect })
    .from(procurementAttachments)
    .where(isAmong(purchaseId, ids))
    .orderBy(purchaseId, seq)
})
/**
 * Looks from an original to its returns, so one id can match several rows. No order is asked for,
 * and callers can't rely on one.
 */
const selectReturns = prepared((db, ids: Ids) => {
  const { id, originalPurchaseId } = purchases
  return db.select({ id, originalPurchaseId }).from(purchases).where(isAmong(originalPurchaseId, ids))
})
/**
 * Takes the ids of the returns, not those of the purchases they belong to.
 */
const selectQuantities = prepared((db, ids: Ids) => {
  const { purchaseId, productId, quantity } = purchaseLineItems
  return db
    .select({ purchaseId, productId, quantity })
    .from(purchaseLineItems)
    .where(isAmong(purchaseId, ids))
})

/**
 * Documents without an original have null there. Those are dropped, so [null, "p1"] becomes
 * '["p1"]', and a batch with no returns becomes '[]'.
 */
const listOf = (ids: readonly (string | null)[]): string => JSON.stringify(ids.filter(id => id !== null))
const byId = <Row extends { readonly id: string }>(rows: readonly Row[]) =>
  new Map(rows.map(row => [row.id, row]))
/**
 * A document without rows gets no group, hence the `?? []` at the lookups. Rows with a null
 * purchase id would share a group that no document id finds.
 */
const byPurchase = <Row extends { readonly purchaseId: string | null }>(rows: readonly Row[]) =>
  Map.groupBy(rows, row => row.purchaseId)

/** Reads the documents in the order of their ids, with the same few queries however many they are. */
export function findPurchases(db: Reader, purchaseIds: readonly string[]): PurchaseRecord[] {
  const ids = listOf(purchaseIds)
  const stored = byId(selectDocuments.all(db, ids))
  // SQL returns the rows in no promised order, so the caller's order is restored here. Unknown ids
  // drop out silently: ["b", "x", "a"] gives b and a when x isn't stored. An id that is passed
  // twice gives two records.
  const documents = purchaseIds.flatMap(id => stored.get(id) ?? [])
  const suppliers = byId(selectSuppliers.all(db, listOf(documents.map(row => row.supplierId))))
  const actors = byId(selectActors.all(db, listOf(documents.map(row => row.actorUserId))))
  const originals = byId(selectNumbers.all(db, listOf(documents.map(row => row.originalPurchaseId))))
  const lines = byPurchase(selectLines.all(db, ids))
  const payments = byPurchase(selectPayments.all(db, ids))
  const attachments = byPurchase(selectAttachments.all(db, ids))
  // The returns have to be read before their quantities, because `selectQuantities` is asked for
  // the ids found here.
  const returnRows = selectReturns.all(db, ids)
  const returns = Map.groupBy(returnRows, row => row.originalPurchaseId)
  const returnedLines = byPurchase(selectQuantities.all(db, listOf(returnRows.map(row => row.id))))
  const settlements = settlementsOf(db, documents)
  // `mustExist` marks what a document can't be without; `?? []` marks what it may have none of. A
  // return without lines still counts as an empty list among `returns`.
  return documents.map(row => ({
    ...row,
    supplier: mustExist(suppliers.get(row.supplierId)),
    actor: mustExist(actors.get(row.actorUserId)),
    originalPurchase: row.originalPurchaseId ? mustExist(originals.get(row.originalPurchaseId)) : null,
    lines: lines.get(row.id) ?? [],
    payments: payments.get(row.id) ?? [],
    attachments: (attachments.get(row.id) ?? []).map(({ summary }) => summary),
    returns: (returns.get(row.id) ?? []).map(({ id }) => returnedLines.get(id) ?? []),
    settlement: mustExist(settlements.get(row.id)),
  }))
}

/**
 * For callers that need the document to exist: `findPurchases` would answer an unknown id with an
 * empty list, and here that becomes a not-found error.
 */
export function requirePurchase(db: Reader, id: string): PurchaseRecord {
  const [purchase] = findPurchases(db, [id])
  if (!purchase) throw notFound(procurementMessages.purchaseNotFound)
  return purchase
}

/** A line from before recovery was recorded counts as fully recoverable. */
export const recoverableTaxOf = (line: Pick<PurchaseLine, 'recoverableTaxCents' | 'taxCents'>): number =>
  line.recoverableTaxCents ?? line.taxCents
