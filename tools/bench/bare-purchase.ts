/*
 * Replays a completed purchase as plain SQL, as a yardstick for what the writes alone cost.
 * Preparation happens once: copiers are made from the model's rows and the updates are prepared.
 * The function returned then writes one purchase per call, for the products it is given, between
 * BEGIN and COMMIT on the shop's raw connection. The model's purchase must already be in that
 * database.
 */
import { randomUUIDv7 as newId, randomUUID } from 'node:crypto'
import type { SafePurchaseSummary } from '#contract/purchases.ts'
import { SQLITE_PERFORMANCE_PRAGMAS } from '#main/runtime/database/connection-check.ts'
import type { BenchShop } from './bench-shop.ts'
import { EVENT_COLUMNS, rowCopier } from './row-copier.ts'

/**
 * Writes the rows of a purchase like the model, which the service has completed, in one transaction of prepared
 * statements. It reads, checks and computes nothing: only keys, products and times differ from the model's.
 */
export function barePurchase({ bare }: BenchShop, model: SafePurchaseSummary) {
  for (const pragma of SQLITE_PERFORMANCE_PRAGMAS) bare.exec(pragma)

  const copier = rowCopier(bare, model.id)
  const ofPurchase = `referenceType = 'Purchase' AND referenceId = ?`
  // The columns named here are those that a call replaces, so its arguments must keep this order:
  // the six values given to purchase below match these six names.
  const purchase = copier(
    'Purchase',
    'id = ?',
    ...['id', 'requestKey', 'invoiceNumber', 'supplierInvoiceNumber', 'completedAt', 'createdAt'],
  )
  const line = copier('PurchaseLineItem', 'purchaseId = ?', 'id', 'purchaseId', 'productId')
  const payment = copier('SupplierPayment', 'purchaseId = ?', 'id', 'purchaseId', 'createdAt')
  // A batch is looked up through the model's movement, which holds both the purchase's id and the
  // batch's. A subquery after an equals sign gives one value, even when the purchase has several
  // movements.
  const batch = copier(
    'ProductBatch',
    `id = (SELECT batchId FROM "InventoryMovement" WHERE ${ofPurchase})`,
    ...['id', 'productId', 'receivedAt'],
  )
  const movement = copier(
    'InventoryMovement',
    ofPurchase,
    ...['id', 'referenceId', 'productId', 'purchaseLineId', 'batchId', 'createdAt'],
  )
  const stockEvent = copier('SyncEvent', `payloadJson ->> 'referenceId' = ?`, ...EVENT_COLUMNS)
  const audit = copier('AuditLog', 'entityId = ?', 'id', 'entityId', 'createdAt')

  const counter = bare.prepare('UPDATE "PurchaseInvoiceSequence" SET "nextNumber" = "nextNumber" + 1')
  const balance = bare.prepare('UPDATE "Supplier" SET "balanceCents" = "balanceCents" + 100 WHERE "id" = ?')
  const costCursor = bare.prepare(`UPDATE "AppSetting" SET "value" = ? WHERE "key" = 'inventory.costCursor'`)
  // Quantities and values are fixed, so each product adds 12 units and 100 cents, whatever it
  // costs. The supplier's balance grows by 100 cents per purchase, however many products there
  // are.
  const stockUpdates = [
    'UPDATE "StockBalance" SET "quantityOnHand" = "quantityOnHand" + 12 WHERE "productId" = ?',
    'UPDATE "ProductCostState" SET "quantity" = "quantity" + 12, "valueCents" = "valueCents" + 100 WHERE "productId" = ?',
  ].map(text => bare.prepare(text))

  // Lives as long as the returned function: its first purchase is BARE-000001, and another call of
  // barePurchase starts there again.
  let count = 0
  return (productIds: readonly string[]): void => {
    const purchaseId = newId()
    const number = `BARE-${String(++count).padStart(6, '0')}`
    const now = new Date().toISOString()
    let lastMovement: number | bigint = 0
    // Takes the write lock at once instead of at the first write.
    bare.exec('BEGIN IMMEDIATE')
    counter.run()
    purchase(purchaseId, randomUUID(), number, number, now, now)
    payment(newId(), purchaseId, now)
    for (const productId of productIds) {
      // The movement names its line and its batch, and the event names the movement, so the ids
      // are made first and the rows are written in that order.
      const [lineId, batchId, movementId] = [newId(), newId(), newId()]
      line(lineId, purchaseId, productId)
      batch(batchId, productId, now)
      for (const update of stockUpdates) update.run(productId)
      lastMovement = movement(movementId, purchaseId, productId, lineId, batchId, now).lastInsertRowid
      stockEvent(newId(), randomUUID(), movementId, now, now)
    }
    // The cursor is the row id of the last movement as text, so it can be written only after the
    // loop. Without products it becomes 0.
    costCursor.run(String(lastMovement))
    balance.run(model.supplier.id)
    audit(newId(), purchaseId, now)
    bare.exec('COMMIT')
  }
}
