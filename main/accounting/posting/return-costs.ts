import { and, eq, lt, ne, sql } from 'drizzle-orm'
import { ONLINE_FEES_SKU } from '#common/online-fees.ts'
import { roundRatio } from '#common/round-ratio.ts'
import { sumOf } from '#common/sum-of.ts'
import { inventoryMovements } from '#main/catalog/stock/tables.ts'
import { findRow, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { saleLineItems, sales } from '#main/sales/tables.ts'

/** The units of each product on a document's lines, of which only goods have a cost. */
const selectUnits = prepared((db, saleId: Slot<string>) =>
  db
    .select({ productId: saleLineItems.productId, quantity: sql<number>`sum(${saleLineItems.quantity})` })
    .from(saleLineItems)
    .where(and(eq(saleLineItems.saleId, saleId), ne(saleLineItems.productSku, ONLINE_FEES_SKU)))
    .groupBy(saleLineItems.productId),
)

/** What a sale took out of the stock. `unvalued` counts the movements that have no value. */
const selectSold = prepared((db, saleId: Slot<string>) => {
  const { productId, quantityDelta, valueCents, referenceId, referenceType, type } = inventoryMovements
  return db
    .select({
      productId,
      quantity: sql<number>`-sum(${quantityDelta})`,
      valueCents: sql<number>`-ifnull(sum(${valueCents}), 0)`,
      unvalued: sql<number>`count(*) - count(${valueCents})`,
    })
    .from(inventoryMovements)
    .where(and(eq(referenceId, saleId), eq(referenceType, 'Sale'), eq(type, 'sale')))
    .groupBy(productId)
})

/** The units that earlier returns of the same sale took back. */
const selectReturnedBefore = prepared((db, originalSaleId: Slot<string>, seq: Slot<number>) =>
  db
    .select({ productId: saleLineItems.productId, quantity: sql<number>`sum(${saleLineItems.quantity})` })
    .from(sales)
    .innerJoin(saleLineItems, eq(saleLineItems.saleId, sales.id))
    .where(
      and(
        eq(sales.originalSaleId, originalSaleId),
        eq(sales.kind, 'return'),
        eq(sales.status, 'completed'),
        lt(sales.seq, seq),
      ),
    )
    .groupBy(saleLineItems.productId),
)

/**
 * What the goods of a return had cost when they were sold, by product; null when that isn't known. The shares are
 * cumulative, so all returns of a sale together take back exactly what it booked.
 */
export function saleReturnCosts(db: Reader, returnId: string): Map<string, number> | null {
  const returned = findRow(db, sales, returnId)
  if (!returned?.originalSaleId) return null
  const sold = new Map(selectSold.all(db, returned.originalSaleId).map(row => [row.productId, row]))
  if (sold.size === 0 || sold.values().some(({ unvalued }) => unvalued > 0)) return null
  const earlier = new Map(
    selectReturnedBefore
      .all(db, returned.originalSaleId, returned.seq)
      .map(({ productId, quantity }) => [productId, quantity]),
  )
  const costs = new Map<string, number>()
  for (const { productId, quantity } of selectUnits.all(db, returnId)) {
    const { quantity: units = 0, valueCents = 0 } = sold.get(productId) ?? {}
    if (units <= 0) return null
    const before = earlier.get(productId) ?? 0
    costs.set(
      productId,
      roundRatio(valueCents, before + quantity, units) - roundRatio(valueCents, before, units),
    )
  }
  return costs
}

/** What the sale had booked for the goods of a return, or else the nearest that its records tell. */
export function originalCost(db: Reader, returnId: string, fallbackCents: number): number {
  const exact = saleReturnCosts(db, returnId)
  if (exact) return sumOf([...exact.values()], cents => cents)
  const originalSaleId = findRow(db, sales, returnId)?.originalSaleId
  const sold = new Map(
    (originalSaleId ? selectSold.all(db, originalSaleId) : []).map(row => [row.productId, row]),
  )
  let costCents = 0
  for (const { productId, quantity } of selectUnits.all(db, returnId)) {
    const { quantity: units = 0, valueCents = 0 } = sold.get(productId) ?? {}
    if (units <= 0) return fallbackCents
    costCents += Math.round((valueCents * Math.min(quantity, units)) / units)
  }
  return costCents
}
