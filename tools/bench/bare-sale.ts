/*
 * Replays a completed sale as plain SQL, to show what its writes cost without the service. Copiers
 * and updates are prepared once from the model's rows, and each call of the returned function then
 * writes one cart in a single transaction. The cart supplies only product ids; prices and the
 * payment stay those of the model.
 */
import { randomUUIDv7 as newId, randomUUID } from 'node:crypto'
import { SQLITE_PERFORMANCE_PRAGMAS } from '#main/runtime/database/connection-check.ts'
import type { BenchShop } from './bench-shop.ts'
import { EVENT_COLUMNS, rowCopier } from './row-copier.ts'
import type { SoldProduct } from './till.ts'

/**
 * Writes the rows of a sale like the model, which the service has completed, in one transaction of prepared
 * statements. It reads, checks and computes nothing: only keys, products and times differ from the model's.
 */
export function bareSale({ bare }: BenchShop, modelId: string): (cart: readonly SoldProduct[]) => void {
  for (const pragma of SQLITE_PERFORMANCE_PRAGMAS) bare.exec(pragma)

  const copier = rowCopier(bare, modelId)
  const sale = copier('Sale', 'id = ?', 'id', 'invoiceNumber', 'completedAt')
  const line = copier('SaleLineItem', 'saleId = ?', 'id', 'saleId', 'productId')
  const payment = copier('Payment', 'saleId = ?', 'id', 'saleId')
  const movement = copier(
    'InventoryMovement',
    'referenceId = ?',
    'id',
    'referenceId',
    'productId',
    'createdAt',
  )
  // Two kinds of event belong to a sale. Those of the stock carry the movement's id as their
  // entity, so the sale is found in their payload, while saleEvent below is found by the entity
  // itself.
  const stockEvent = copier('SyncEvent', `payloadJson ->> 'referenceId' = ?`, ...EVENT_COLUMNS)
  const audit = copier('AuditLog', 'entityId = ?', 'id', 'entityId', 'createdAt')
  const saleEvent = copier('SyncEvent', 'entityId = ?', ...EVENT_COLUMNS)

  const counter = bare.prepare('UPDATE "InvoiceSequence" SET "nextNumber" = "nextNumber" + 1')
  const costCursor = bare.prepare(`UPDATE "AppSetting" SET "value" = ? WHERE "key" = 'inventory.costCursor'`)
  // Each entry of the cart takes one unit and 100 cents, so a product that stands in the cart
  // twice loses two units.
  const stockUpdates = [
    'UPDATE "StockBalance" SET "quantityOnHand" = "quantityOnHand" - 1 WHERE "productId" = ?',
    'UPDATE "ProductBatch" SET "quantityOnHand" = "quantityOnHand" - 1 WHERE "productId" = ?',
    'UPDATE "ProductCostState" SET "quantity" = "quantity" - 1, "valueCents" = "valueCents" - 100 WHERE "productId" = ?',
  ].map(text => bare.prepare(text))

  let count = 0
  return cart => {
    const saleId = newId()
    const now = new Date().toISOString()
    let lastMovement: number | bigint = 0
    bare.exec('BEGIN IMMEDIATE')
    counter.run()
    sale(saleId, `BARE-${String(++count).padStart(6, '0')}`, now)
    payment(newId(), saleId)
    // A cart of three products runs this body three times, which makes nine stock updates, while
    // the counter, the cursor, the payment and the audit row are written once per sale.
    for (const product of cart) {
      const movementId = newId()
      line(newId(), saleId, product.id)
      for (const update of stockUpdates) update.run(product.id)
      lastMovement = movement(movementId, saleId, product.id, now).lastInsertRowid
      stockEvent(newId(), randomUUID(), movementId, now, now)
    }
    // Text, as the setting stores it; the row id comes from the last movement, so this follows the
    // loop.
    costCursor.run(String(lastMovement))
    audit(newId(), saleId, now)
    saleEvent(newId(), randomUUID(), saleId, now, now)
    bare.exec('COMMIT')
  }
}
