import { sql } from 'drizzle-orm'
import { changeStock, consumeForSaleTx, restoreFromReturnTx } from '#main/catalog/index.ts'
import { purchaseLineItems, purchases, suppliers } from '#main/procurement/tables.ts'
import { changedRow, type Db, newId } from '#main/runtime/index.ts'
import { type PurchaseReceiptLine, receivePurchaseLinesTx } from './purchase-lines.ts'

/** Sells as the till does: never refused, even beyond the stock. */
export const sell = (db: Db, productId: string, quantity: number) =>
  db.transaction(tx =>
    changeStock(tx, { productId, type: 'sale', quantityDelta: -quantity, actorUserId: null }, () =>
      consumeForSaleTx(tx, productId, quantity),
    ),
  )

export const takeBack = (db: Db, productId: string, quantity: number) =>
  db.transaction(tx =>
    changeStock(tx, { productId, type: 'sale_return', quantityDelta: quantity, actorUserId: null }, () =>
      restoreFromReturnTx(tx, productId, quantity),
    ),
  )

type Bought = Omit<PurchaseReceiptLine, 'purchaseLineId' | 'unitCostCents'> & { readonly costCents: number }

/** Buys as the purchase service will: the lines with the stock that they bring. */
export const buy = (db: Db, ...lines: readonly Bought[]) =>
  db.transaction(tx => {
    const { userId } = tx.get<{ userId: string }>(sql`SELECT "id" AS "userId" FROM "User" LIMIT 1`)
    const supplier = changedRow(tx.insert(suppliers).values({ name: 'Supplier' }).returning().get())
    const amounts = { subtotalCents: 0, discountCents: 0, taxCents: 0, totalCents: 0 }
    const document = { kind: 'purchase', status: 'completed', requestHash: '', ...amounts } as const
    const purchaseId = newId()
    tx.insert(purchases)
      .values({ ...document, id: purchaseId, supplierId: supplier.id, actorUserId: userId })
      .run()
    const received = lines.map(({ costCents, ...line }) => {
      const purchaseLineId = newId()
      const { productId, quantity } = line
      const price = { unitPriceCents: 0, discountCents: 0, taxRateBps: 0, taxCents: 0, lineTotalCents: 0 }
      tx.insert(purchaseLineItems)
        .values({
          ...price,
          id: purchaseLineId,
          purchaseId,
          productId,
          quantity,
          inventoryCostCents: costCents,
          productSku: '',
          productName: '',
        })
        .run()
      return { ...line, purchaseLineId, unitCostCents: Math.round(costCents / quantity) }
    })
    receivePurchaseLinesTx(tx, userId, purchaseId, received)
    return purchaseId
  })

/** The stock events in the outbox, each with the balance that it left. */
export const stockEvents = (db: Db): string[] =>
  db
    .all<{ text: string }>(sql`
      SELECT "operation" || ' ' || ("payloadJson" ->> 'quantityOnHand') AS "text" FROM "SyncEvent"
      WHERE "entityType" = 'stock' ORDER BY "seq"`)
    .map(({ text }) => text)

export interface Standing {
  readonly balance: number
  readonly moved: number
  readonly costed: number
  readonly valueCents: number
  readonly movedCents: number
  readonly returnedUnits: number
  readonly batches: readonly number[]
}

/** A product's stored balance, batches, movement totals and cost state. */
export function standingOf(db: Db, productId: string): Standing {
  const { batches, ...standing } = db.get<Omit<Standing, 'batches'> & { batches: string }>(sql`
    SELECT "quantityOnHand" AS "balance", "moved", ifnull("quantity", 0) AS "costed",
      ifnull("valueCents", 0) AS "valueCents", "movedCents", ifnull("returnedUnits", 0) AS "returnedUnits",
      (
        SELECT json_group_array("quantityOnHand" ORDER BY "seq") FROM "ProductBatch"
        WHERE "productId" = ${productId} AND "quantityOnHand" > 0
      ) AS "batches"
    FROM "StockBalance" LEFT JOIN "ProductCostState" USING ("productId"), (
      SELECT total("quantityDelta") AS "moved", total("valueCents") AS "movedCents" FROM "InventoryMovement"
      WHERE "productId" = ${productId}
    )
    WHERE "productId" = ${productId}`)
  return { ...standing, batches: JSON.parse(batches) }
}
