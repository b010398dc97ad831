import { eq, or, sql } from 'drizzle-orm'
import type { PurchaseListQuery, PurchaseListResult } from '#contract/purchases.ts'
import { contains, nameContains, type Reader, rowsOfPage, where } from '#main/runtime/index.ts'
import { purchases, suppliers } from '../tables.ts'
import { findPurchases } from './purchase-record.ts'
import { mapSafePurchase } from './safe-purchase.ts'

// no index finds a text in the middle of another, so a search looks at every document: in one covering index
const FROM_INDEX = sql`FROM "Purchase" INDEXED BY "Purchase_list_idx"`

/** A page of the purchases and returns, newest first. */
export function listPurchases(db: Reader, query: PurchaseListQuery): PurchaseListResult {
  const { search, supplierId, kind, page, pageSize } = query
  const matches = where(
    kind === 'all' ? undefined : eq(purchases.kind, kind),
    supplierId ? eq(purchases.supplierId, supplierId) : undefined,
    search ? or(contains(purchases.invoiceNumber, search), supplierNameContains(search)) : undefined,
  )
  const { limit, offset } = rowsOfPage(query)
  const ids = db
    .all<{ id: string }>(sql`
      SELECT "id" ${FROM_INDEX} ${matches} ORDER BY "createdAt" DESC, "seq" DESC LIMIT ${limit} OFFSET ${offset}`)
    .map(({ id }) => id)
  const { total } = db.get<{ total: number }>(sql`SELECT count(*) AS "total" ${FROM_INDEX} ${matches}`)
  return { items: findPurchases(db, ids).map(mapSafePurchase), total, page, pageSize }
}

const supplierNameContains = (search: string) =>
  sql`${purchases.supplierId} IN (SELECT ${suppliers.id} FROM ${suppliers} WHERE ${nameContains(suppliers.name, search)})`
