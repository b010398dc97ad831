/*
 * Stores goods sent back to a supplier as a document of their own in the purchase tables, tied to
 * the original by its id. What was bought and what went back earlier are read first and decide,
 * with the request, the lines of this return. The lines then give the totals, leave the stock and
 * reduce what the supplier is owed, all in the caller's transaction.
 */
import { eq, inArray } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { CreatePurchaseReturnInput } from '#contract/purchases.ts'
import { recordChange } from '#main/access/index.ts'
import { issuePurchaseReturnLinesTx } from '#main/inventory/index.ts'
import { findRow, insertRow, isoNow, newId, prepared, type Slot, type Tx } from '#main/runtime/index.ts'
import { changeSupplierBalance } from '../suppliers/supplier-record.ts'
import { purchaseLineItems, purchases } from '../tables.ts'
import type { RequestIdentity } from './request-replay.ts'
import { returnLines } from './return-lines.ts'

interface NewReturn {
  readonly input: CreatePurchaseReturnInput
  readonly identity: RequestIdentity
  readonly actor: AuthenticatedUser
  readonly invoiceNumber: string
}

const selectBought = prepared((db, purchaseId: Slot<string>) =>
  db
    .select()
    .from(purchaseLineItems)
    .where(eq(purchaseLineItems.purchaseId, purchaseId))
    .orderBy(purchaseLineItems.seq),
)

/**
 * Lines of the returns made so far against one purchase. The inner select is not run by itself: it
 * becomes the subquery of `inArray`.
 */
const selectReturned = prepared((db, purchaseId: Slot<string>) => {
  const returnIds = db
    .select({ id: purchases.id })
    .from(purchases)
    .where(eq(purchases.originalPurchaseId, purchaseId))
  return db.select().from(purchaseLineItems).where(inArray(purchaseLineItems.purchaseId, returnIds))
})

/** Writes the return, takes its goods out and lowers the balance, below 0 if need be. Returns its id. */
export function writeReturn(tx: Tx, { input, identity, actor, invoiceNumber }: NewReturn): string {
  const { lines: requested, reason, ...fields } = input
  const { originalPurchaseId } = fields
  const original = findRow(tx, purchases, originalPurchaseId)
  // Refuses an unknown id as well, since a missing row has no kind, and a return of a return.
  if (original?.kind !== 'purchase') throw refusal(procurementMessages.returnWithoutPurchase)
  // Read before the new return is inserted, so the returned lines are those of earlier returns and
  // this one is not counted against itself.
  const lines = returnLines(
    selectBought.all(tx, originalPurchaseId),
    selectReturned.all(tx, originalPurchaseId),
    requested,
  )

  const returnId = newId()
  const completedAt = isoNow()
  const totalCents = sumOf(lines, line => line.lineTotalCents)
  // Supplier, snapshot, branch and warehouse are copied from the original, so a later change of
  // the supplier's card does not show here. The subtotal is before discount. Amounts are kept
  // positive, and `kind` tells the direction.
  insertRow(tx, purchases, {
    ...fields,
    id: returnId,
    invoiceNumber,
    kind: 'return',
    status: 'completed',
    ...identity,
    supplierId: original.supplierId,
    supplierSnapshotJson: original.supplierSnapshotJson,
    actorUserId: actor.id,
    invoiceDate: completedAt,
    branchName: original.branchName,
    warehouseName: original.warehouseName,
    returnReason: reason || fields.notes || null,
    supplierCreditNoteNumber: fields.supplierCreditNoteNumber || null,
    subtotalCents: sumOf(lines, line => line.unitPriceCents * line.quantity),
    discountCents: sumOf(lines, line => line.discountCents),
    taxCents: sumOf(lines, line => line.taxCents),
    totalCents,
    notes: fields.notes ?? null,
    completedAt,
  })
  for (const line of lines) insertRow(tx, purchaseLineItems, { ...line, purchaseId: returnId })

  issuePurchaseReturnLinesTx(tx, actor.id, returnId, lines)
  // The whole total is taken off, whatever was paid: two teas at 11.50 lower the balance by 23.
  changeSupplierBalance(tx, original.supplierId, -totalCents)
  recordChange(tx, {
    actor,
    action: 'purchase.return',
    entity: 'Purchase',
    entityId: returnId,
    newValue: { originalPurchaseId, totalCents },
  })
  return returnId
}
