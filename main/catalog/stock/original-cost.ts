import { and, desc, eq, isNotNull, lt, max, ne, notInArray, or, type SQLWrapper, sql } from 'drizzle-orm'
import { roundRatio } from '#common/round-ratio.ts'
import { purchases } from '#main/procurement/tables.ts'
import { findRow, prepared, preparedSql, type Slot, type Tx } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { inventoryMovements, productBatches } from './tables.ts'

/** A movement that isn't valued yet. */
interface Movement {
  readonly seq: number
  readonly productId: string
  readonly delta: number
  readonly referenceId: string | null
}

/** Units and values are positive into the stock, and negative out of it. */
interface Moved {
  /** Null where the document hasn't moved the product. */
  readonly units: number | null
  readonly valueCents: number
  readonly returnedUnits: number
  readonly returnedCents: number
  /** Movements from before stock was valued. */
  readonly unvalued: number
}

const selectMoved = preparedSql(
  (originalId: Slot<string>, productId: Slot<string>, before: Slot<number>) => sql<Moved>`
    SELECT sum("quantityDelta") FILTER (WHERE NOT "isReturn") AS "units",
      total("valueCents") FILTER (WHERE NOT "isReturn") AS "valueCents",
      total("quantityDelta") FILTER (WHERE "isReturn") AS "returnedUnits",
      total("valueCents") FILTER (WHERE "isReturn") AS "returnedCents",
      count(*) - count("valueCents") AS "unvalued"
    FROM (
      SELECT ${originalId} AS "documentId", 0 AS "isReturn"
      UNION ALL SELECT "id", 1 FROM "Sale" WHERE "originalSaleId" = ${originalId}
      UNION ALL SELECT "id", 1 FROM "Purchase" WHERE "originalPurchaseId" = ${originalId}
    ) CROSS JOIN "InventoryMovement" ON "referenceId" = "documentId"
    WHERE "productId" = ${productId} AND "InventoryMovement"."seq" < ${before}`,
)

/** What a sale or purchase and its earlier returns have moved of the product; undefined where that isn't known. */
function movedBefore(tx: Tx, { seq, productId }: Movement, originalId: string | null | undefined) {
  const moved = originalId ? selectMoved.get(tx, originalId, productId, seq) : undefined
  return moved?.units && moved.unvalued === 0 ? { ...moved, units: moved.units } : undefined
}

/** By how many units the stock has fallen since a sale, with that sale. */
const selectSoldSince = preparedSql(
  (saleId: Slot<string>, productId: Slot<string>, before: Slot<number>) => sql<{ units: number }>`
    SELECT -total("later"."quantityDelta") AS "units"
    FROM (
      SELECT * FROM "InventoryMovement" WHERE "referenceId" = ${saleId} AND "productId" = ${productId}
      ORDER BY "seq" LIMIT 1
    ) AS "first"
    CROSS JOIN "InventoryMovement" AS "later" ON "later"."productId" = "first"."productId"
      AND "later"."createdAt" >= "first"."createdAt" AND "later"."seq" >= "first"."seq"
    WHERE "later"."seq" < ${before}`,
)

/**
 * What units that come back to an empty shelf had cost when they were sold; null where that isn't known. It was a guess
 * where that sale had found the shelf empty, too.
 */
export function costWhenSold(tx: Tx, movement: Movement): number | null {
  const { seq, productId, delta, referenceId } = movement
  const saleId = referenceId && findRow(tx, sales, referenceId)?.originalSaleId
  const moved = movedBefore(tx, movement, saleId)
  if (!saleId || !moved) return null
  // the shelf is empty now, so all that has left it on balance was there before the sale
  const stockBefore = selectSoldSince.get(tx, saleId, productId, seq)?.units ?? 0
  if (stockBefore <= 0) return null
  // cumulative, so that all returns of a sale together bring back exactly what it took
  const costOf = (units: number) => roundRatio(-moved.valueCents, units, -moved.units)
  return costOf(moved.returnedUnits + delta) - costOf(moved.returnedUnits)
}

/**
 * What is left of the cost of goods that go back to their supplier, where nothing of that purchase stays; otherwise null.
 * It is negative where the earlier returns took more than all of them had cost.
 */
export function costWhenBought(tx: Tx, movement: Movement): number | null {
  const { delta, referenceId } = movement
  const moved = movedBefore(
    tx,
    movement,
    referenceId && findRow(tx, purchases, referenceId)?.originalPurchaseId,
  )
  return moved && moved.units + moved.returnedUnits + delta === 0
    ? moved.valueCents + moved.returnedCents
    : null
}

// INDEXED BY: SQLite's statistics may know of one trial movement when a first stocktake writes 10,000

/** How much of a receipt or purchase hasn't gone back. A return stands for its purchase. */
function unitsKept(documentId: SQLWrapper, productId: Slot<string>, before: Slot<number>) {
  const purchaseId = sql`ifnull(
    (SELECT "originalPurchaseId" FROM "Purchase" WHERE "id" = ${documentId}), ${documentId}
  )`
  return sql<number>`(
    SELECT sum("quantityDelta")
    FROM "InventoryMovement" AS "moved" INDEXED BY "InventoryMovement_referenceId_idx"
    WHERE "productId" = ${productId} AND "seq" < ${before} AND "referenceId" IN (
      SELECT ${purchaseId} UNION ALL SELECT "id" FROM "Purchase" WHERE "originalPurchaseId" = ${purchaseId}
    )
  )`
}

/**
 * The last movement that shows what a unit costs: one that left, or one that came at a cost of its own. A purchase that
 * went back whole, perhaps for its mistyped price, shows nothing; nor do its returns.
 */
const selectLastPriced = prepared((db, productId: Slot<string>, before: Slot<number>) => {
  const { seq, type, quantityDelta, valueCents, unitCostCents, referenceId, createdAt } = inventoryMovements
  const isKept = ne(unitsKept(referenceId, productId, before), 0)
  return db
    .select({ quantityDelta, valueCents, unitCostCents })
    .from(inventoryMovements)
    .where(
      and(
        eq(inventoryMovements.productId, productId),
        lt(seq, before),
        or(lt(quantityDelta, 0), isNotNull(unitCostCents)),
        or(notInArray(type, ['purchase_receive', 'purchase_return']), isKept),
      ),
    )
    .orderBy(desc(createdAt), desc(seq))
    .limit(1)
})

/** What units are worth at the last known cost, negative for units that leave; null where none is known. */
export function lastKnownCost(tx: Tx, { seq, productId, delta }: Movement): number | null {
  const last = selectLastPriced.get(tx, productId, seq)
  if (!last) return null
  const { quantityDelta, valueCents, unitCostCents } = last
  const units = Math.abs(delta)
  const costCents =
    unitCostCents === null
      ? roundRatio(-(valueCents ?? 0), units, -quantityDelta)
      : roundRatio(unitCostCents, units, 1)
  return costCents > 0 ? Math.sign(delta) * costCents : null
}

/** Manual receipts refer to their batch. Looking through the product's movements would read all its sales. */
const selectReceipt = preparedSql(
  (productId: Slot<string>, before: Slot<number>) => sql<{ id: string }>`
    SELECT "id" FROM (
      SELECT "purchaseId" AS "id" FROM "PurchaseLineItem" INDEXED BY "PurchaseLineItem_productId_idx"
      WHERE "productId" = ${productId}
      UNION ALL SELECT "id" FROM "ProductBatch" INDEXED BY "ProductBatch_productId_receivedAt_idx"
      WHERE "productId" = ${productId}
    ) AS "document"
    WHERE ${unitsKept(sql`"document"."id"`, productId, before)} <> 0
    LIMIT 1`,
)

/** Whether any were received, other than by purchases that went back whole. Opening and imported stock wasn't received. */
export const wasReceived = (tx: Tx, { seq, productId }: Movement): boolean =>
  selectReceipt.get(tx, productId, seq) !== undefined

const selectDearest = prepared((db, productId: Slot<string>) =>
  db
    .select({ unitCostCents: max(productBatches.unitCostCents) })
    .from(productBatches)
    .where(eq(productBatches.productId, productId)),
)

/** The most that the shop has ever paid for one unit; 0 where it never received any. */
export const dearestUnitCost = (tx: Tx, productId: string): number =>
  selectDearest.get(tx, productId)?.unitCostCents ?? 0
