/*
 * Turns product and stock rows into the pages, alert counts and valuation that the inventory
 * contract asks for. A query first gets the numbers of the active products, then hands slices of
 * them to `withStockItems`, whose SQL prefix provides the "item" relation that the SELECT after it
 * reads. `list` cuts one page, while the status filter and the totals go through the slices one by
 * one and combine the results in memory. Alerts and valuation are two cuts of the same totals.
 */
import { type SQL, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type {
  InventoryAlertsSummary,
  InventoryListQuery,
  InventoryListResult,
  InventoryMovementListQuery,
  InventoryMovementListResult,
  InventoryValuationSummary,
  MovedStock,
  MovedStockQuery,
  SafeStockItemSummary,
} from '#contract/inventory.ts'
import { isoNow, type Reader, rowsOfPage } from '#main/runtime/index.ts'
import { movedStock } from './moved-stock.ts'
import { listMovements } from './movement-summaries.ts'
import { activeProducts, inReadingSlices, withStockItems } from './stock-items.ts'

/**
 * Conditions on the columns of "item", used both as the WHERE of a filtered list and as the FILTER
 * of an alert count, so that a list and its alert agree. Low and out exclude one another because
 * they compare one column; the other three test quantities of their own and may overlap.
 */
const WITH_STATUS: Record<Exclude<InventoryListQuery['status'], 'all'>, SQL> = {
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

  async list(query: InventoryListQuery): Promise<InventoryListResult> {
    const { status, page, pageSize } = query
    const { limit, offset } = rowsOfPage(query)
    const active = activeProducts(this.#db, query)
    // A status is known only after the stock has been computed, so the filter has to go through
    // the active products before the page is cut. Otherwise `total` and the page borders would be
    // wrong.
    const found = status === 'all' ? active : await this.#withStatus(active, status)
    const rows = this.#db.all<ItemRow>(sql`
      ${withStockItems(this.#db, found.slice(offset, offset + limit))}
      SELECT "item"."id" AS "productId", "sku", "item"."name", "categoryId", "Category"."name" AS "categoryName",
        "unitId", "Unit"."symbol" AS "unitSymbol", "quantityOnHand", "minStock", "maxStock", "purchasePriceCents",
        "valueCents", "trackExpiry", "damagedQuantity", "expiredQuantity", "expiringSoonQuantity",
        "nearestExpiry", "status"
      FROM "item"
      LEFT JOIN "Unit" ON "Unit"."id" = "unitId"
      LEFT JOIN "Category" ON "Category"."id" = "categoryId"
      ORDER BY "item"."name" COLLATE NOCASE, "item"."seq"`)
    return { items: rows.map(mapItem), total: found.length, page, pageSize }
  }

  listMovements(query: InventoryMovementListQuery): InventoryMovementListResult {
    return listMovements(this.#db, query)
  }

  movedStock(query: MovedStockQuery): MovedStock {
    return movedStock(this.#db, query)
  }

  async alerts(): Promise<InventoryAlertsSummary> {
    const { itemCount: _, ...alerts } = await this.#totals()
    return alerts
  }

  async valuation(): Promise<InventoryValuationSummary> {
    const { totalValuation, missingCostItems, itemCount } = await this.#totals()
    return { totalValuation, missingCostItems, itemCount }
  }

  /** The products among these whose sellable units have all expired. */
  expiredOnly(productIds: readonly string[]): string[] {
    const sellable = sql`"condition" <> 'damaged'`
    // A batch without an expiry date stays fresh, and so does one that expires exactly now. Only
    // good units count here, whereas `sellable` takes in whatever is not damaged.
    const fresh = sql`"condition" = 'good' AND ("expiresAt" IS NULL OR "expiresAt" >= ${isoNow()})`
    // The ids travel as one JSON parameter, so a long list needs no placeholder per id, and an
    // empty one finds nothing. With 3 expired units in batches and a balance of 5, the 3 is below
    // 5, so 2 undated units remain and the product is not returned.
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

  async #withStatus(seqs: readonly number[], status: keyof typeof WITH_STATUS): Promise<number[]> {
    const found = new Set<number>()
    for await (const slice of inReadingSlices(seqs)) {
      const rows = this.#db.all<{ seq: number }>(
        sql`${withStockItems(this.#db, slice)} SELECT "seq" FROM "item" WHERE ${WITH_STATUS[status]}`,
      )
      for (const { seq } of rows) found.add(seq)
    }
    // Filtering the given numbers, rather than returning the set, keeps their order for paging.
    return seqs.filter(seq => found.has(seq))
  }

  async #totals() {
    const slices: Totals[] = []
    for await (const slice of inReadingSlices(activeProducts(this.#db)))
      slices.push(
        this.#db.get<Totals>(sql`
          ${withStockItems(this.#db, slice)}
          SELECT count(*) AS "itemCount", total("valueCents") AS "valueCents",
            count(*) FILTER (WHERE "valueCents" IS NULL) AS "missingCostItems",
            count(*) FILTER (WHERE ${WITH_STATUS.low}) AS "lowStockCount",
            count(*) FILTER (WHERE ${WITH_STATUS.out}) AS "outOfStockCount",
            count(*) FILTER (WHERE ${WITH_STATUS.expired}) AS "expiredCount",
            count(*) FILTER (WHERE ${WITH_STATUS.damaged}) AS "damagedCount",
            count(*) FILTER (WHERE ${WITH_STATUS.expiring}) AS "expiringSoonCount"
          FROM "item"`),
      )
    // With no active products there is nothing to add, and the figures come out as 0. Slices worth
    // 500 and 700 cents give 1200, but a single product without a cost makes the valuation null
    // instead of a sum that is too low.
    const sumOf = (figure: keyof Totals) => slices.reduce((sum, slice) => sum + slice[figure], 0)
    const missingCostItems = sumOf('missingCostItems')
    return {
      itemCount: sumOf('itemCount'),
      lowStockCount: sumOf('lowStockCount'),
      outOfStockCount: sumOf('outOfStockCount'),
      expiredCount: sumOf('expiredCount'),
      damagedCount: sumOf('damagedCount'),
      expiringSoonCount: sumOf('expiringSoonCount'),
      missingCostItems,
      totalValuation: missingCostItems > 0 ? null : fromCents(sumOf('valueCents')),
    }
  }
}

/**
 * A category id whose row the LEFT JOIN doesn't find keeps its id and gets an empty name. An
 * unknown valuation stays null, so it can be told from stock worth 0.
 */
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
