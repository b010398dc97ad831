/*
 * Reads stock movements with the names of their product and user, one by its id or a page of a
 * filtered list. Both ways share one joined query and one mapping, so a movement looks the same in
 * each. The page query is also offered to callers with a condition of their own; they get the rows
 * before the mapping.
 */
import { and, desc, eq, getTableColumns, inArray, max, type SQL, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type {
  InventoryMovementListQuery,
  InventoryMovementListResult,
  SafeInventoryMovementSummary,
} from '#contract/inventory.ts'
import { users } from '#main/access/tables.ts'
import { productContains } from '#main/catalog/index.ts'
import { inventoryMovements as movements } from '#main/catalog/stock/tables.ts'
import { products } from '#main/catalog/tables.ts'
import { countRows, mustExist, prepared, type Reader, rowsOfPage, type Slot } from '#main/runtime/index.ts'

/**
 * What is named before the rest stays out of the answer; a column added to the table would be in
 * it.
 */
const { seq, valueCents, purchaseLineId, batchId, ...shown } = getTableColumns(movements)
/**
 * `seq` decides between movements of the same time, so that none is repeated or skipped from one
 * page to the next.
 */
const NEWEST_FIRST = [desc(movements.createdAt), desc(seq)]

/**
 * A movement whose user isn't found stays in the list, thanks to the left join.
 */
const summaries = (db: Reader) =>
  db
    .select({ ...shown, productSku: products.sku, productName: products.name, actorName: users.displayName })
    .from(movements)
    .innerJoin(products, eq(products.id, movements.productId))
    .leftJoin(users, eq(users.id, movements.actorUserId))

const selectSummary = prepared((db, id: Slot<string>) => summaries(db).where(eq(movements.id, id)))
type MovementRow = NonNullable<ReturnType<typeof selectSummary.get>>

export const findMovement = (db: Reader, id: string): SafeInventoryMovementSummary =>
  mapMovement(mustExist(selectSummary.get(db, id)))

export function listMovements(db: Reader, query: InventoryMovementListQuery): InventoryMovementListResult {
  const { search, productId, type, page, pageSize } = query
  const wanted = and(
    productId ? eq(movements.productId, productId) : undefined,
    type ? sql`${movements.type} = ${type}` : undefined,
    search ? inArray(movements.productId, productsMatching(db, search)) : undefined,
  )
  const rows = selectMovementPage(db, wanted, query).all()
  // Without a filter `wanted` is undefined, and the highest number replaces the count.
  const total = wanted ? countRows(db, movements, wanted) : journalLength(db)
  return { items: rows.map(mapMovement), total, page, pageSize }
}

export function selectMovementPage(
  db: Reader,
  wanted: SQL | undefined,
  query: Pick<InventoryMovementListQuery, 'page' | 'pageSize'>,
) {
  const { limit, offset } = rowsOfPage(query)
  // find the page first, so that the rows skipped by the offset aren't joined
  const ofPage = db
    .select({ seq })
    .from(movements)
    .where(wanted)
    .orderBy(...NEWEST_FIRST)
    .limit(limit)
    .offset(offset)
  // The order is given again, because the inner query only chooses the rows and `IN` keeps no
  // order.
  return summaries(db)
    .where(inArray(seq, ofPage))
    .orderBy(...NEWEST_FIRST)
}

/** Movements are never deleted, so the last one's number is their count; counting a million would hold the till. */
export const journalLength = (db: Reader): number =>
  db
    .select({ last: max(seq) })
    .from(movements)
    .get()?.last ?? 0

/**
 * Not run here: it becomes a subquery of the movement query, so the matching ids never leave the
 * database.
 */
const productsMatching = (db: Reader, search: string) =>
  db.select({ id: products.id }).from(products).where(productContains(search))

/**
 * An unknown cost stays null and doesn't become 0. A user without a name is shown by the id.
 */
const mapMovement = ({ unitCostCents, actorUserId, actorName, ...movement }: MovementRow) => ({
  ...movement,
  unitCost: unitCostCents === null ? null : fromCents(unitCostCents),
  actor: actorUserId === null ? null : { id: actorUserId, displayName: actorName ?? actorUserId },
})
