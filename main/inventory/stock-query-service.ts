import { type SQL, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type {
  InventoryAlertsSummary,
  InventoryListQuery,
  InventoryListResult,
  InventoryMovementListQuery,
  InventoryMovementListResult,
  InventoryValuationSummary,
  SafeStockItemSummary,
} from '#contract/inventory.ts'
import { isoNow, type Reader, rowsOfPage } from '#main/runtime/index.ts'
import { listMovements } from './movement-summaries.ts'
import { withStockItems } from './stock-items.ts'

const WITH_STATUS: Record<InventoryListQuery['status'], SQL> = {
  all: sql`true`,
  low: sql`"status" = 'low'`,
  out: sql`"status" = 'out'`,
  expired: sql`"expiredQuantity" > 0`,
  expiring: sql`"expiringSoonQuantity" > 0`,
  damaged: sql`"damagedQuantity" > 0`,
}

type ItemRow = Omit<
  SafeStockItemSummary,
  'category' | 'unit' | 'purchasePrice' | 'valuation' | 'trackExpiry'
> & {
  readonly categoryId: string | null
  readonly categoryName: string | null
  readonly unitId: string
  readonly unitSymbol: string
  readonly purchasePriceCents: number
  readonly valueCents: number | null
  readonly trackExpiry: number
}

interface Totals extends Required<Omit<InventoryAlertsSummary, 'totalValuation'>> {
  readonly itemCount: number
  readonly valueCents: number
}

/** Read-only queries: stock levels, valuation and movements. */
export class StockQueryService {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  list(query: InventoryListQuery): InventoryListResult {
    const { status, page, pageSize } = query
    const { limit, offset } = rowsOfPage(query)
    const items = withStockItems(this.#db, query)
    const order = sql`ORDER BY "item"."name" COLLATE NOCASE, "item"."seq"`
    // the page is found first, so that the dates and costs of the rows before it aren't looked up
    const rows = this.#db.all<ItemRow>(sql`
      ${items}
      SELECT "item"."id" AS "productId", "sku", "item"."name", "categoryId", "Category"."name" AS "categoryName",
        "unitId", "Unit"."symbol" AS "unitSymbol", "quantityOnHand", "minStock", "maxStock", "purchasePriceCents",
        "valueCents", "trackExpiry", "damagedQuantity", "expiredQuantity", "expiringSoonQuantity",
        "nearestExpiry", "status"
      FROM "item"
      LEFT JOIN "Unit" ON "Unit"."id" = "unitId"
      LEFT JOIN "Category" ON "Category"."id" = "categoryId"
      WHERE "item"."seq" IN (
        SELECT "seq" FROM "item" WHERE ${WITH_STATUS[status]} ${order} LIMIT ${limit} OFFSET ${offset}
      ) ${order}`)
    const { total } = this.#db.get<{ total: number }>(
      sql`${items} SELECT count(*) AS "total" FROM "item" WHERE ${WITH_STATUS[status]}`,
    )
    return { items: rows.map(mapItem), total, page, pageSize }
  }

  listMovements(query: InventoryMovementListQuery): InventoryMovementListResult {
    return listMovements(this.#db, query)
  }

  alerts(): InventoryAlertsSummary {
    const { itemCount: _, ...alerts } = this.#totals()
    return alerts
  }

  valuation(): InventoryValuationSummary {
    const { totalValuation, missingCostItems, itemCount } = this.#totals()
    return { totalValuation, missingCostItems, itemCount }
  }

  /** The products among these whose sellable units have all expired. */
  expiredOnly(productIds: readonly string[]): string[] {
    const sellable = sql`"condition" <> 'damaged'`
    const fresh = sql`"condition" = 'good' AND ("expiresAt" IS NULL OR "expiresAt" >= ${isoNow()})`
    const rows = this.#db.all<{ productId: string }>(sql`
      SELECT "batch"."productId" FROM "ProductBatch" AS "batch"
      LEFT JOIN "StockBalance" AS "balance" ON "balance"."productId" = "batch"."productId"
      WHERE "batch"."productId" IN (SELECT "value" FROM json_each(${JSON.stringify(productIds)}))
        AND "batch"."quantityOnHand" > 0
      GROUP BY "batch"."productId"
      HAVING count(*) FILTER (WHERE ${sellable}) > 0 AND count(*) FILTER (WHERE ${fresh}) = 0
        -- units in no batch count as good and undated
        AND sum("batch"."quantityOnHand") >= ifnull("balance"."quantityOnHand", 0)`)
    return rows.map(({ productId }) => productId)
  }

  #totals() {
    const { valueCents, ...counts } = this.#db.get<Totals>(sql`
      ${withStockItems(this.#db)}
      SELECT count(*) AS "itemCount", total("valueCents") AS "valueCents",
        count(*) FILTER (WHERE "valueCents" IS NULL) AS "missingCostItems",
        count(*) FILTER (WHERE ${WITH_STATUS.low}) AS "lowStockCount",
        count(*) FILTER (WHERE ${WITH_STATUS.out}) AS "outOfStockCount",
        count(*) FILTER (WHERE ${WITH_STATUS.expired}) AS "expiredCount",
        count(*) FILTER (WHERE ${WITH_STATUS.damaged}) AS "damagedCount",
        count(*) FILTER (WHERE ${WITH_STATUS.expiring}) AS "expiringSoonCount"
      FROM "item"`)
    return { ...counts, totalValuation: counts.missingCostItems > 0 ? null : fromCents(valueCents) }
  }
}

const mapItem = (row: ItemRow): SafeStockItemSummary => {
  const {
    categoryId,
    categoryName,
    unitId,
    unitSymbol,
    purchasePriceCents,
    valueCents,
    trackExpiry,
    ...item
  } = row
  return {
    ...item,
    category: categoryId === null ? null : { id: categoryId, name: categoryName ?? '' },
    unit: { id: unitId, symbol: unitSymbol },
    purchasePrice: fromCents(purchasePriceCents),
    valuation: valueCents === null ? null : fromCents(valueCents),
    trackExpiry: Boolean(trackExpiry),
  }
}
