import { sql } from 'drizzle-orm'
import { productBatches, stockBalances } from '#main/catalog/stock/tables.ts'
import { products } from '#main/catalog/tables.ts'
import { IS_LOW } from '#main/reports/index.ts'
import { type Db, mustExist, now } from '#main/runtime/index.ts'
import type { PosSyncAlert } from '../shop-views.ts'
import { eInvoicesAlert, type StockAlert, stockAlertTexts } from './alert-texts.ts'
import { PENDING_E_INVOICES } from './e-invoices.ts'
import { expiresSoon, IS_OUT, STOCKED_PRODUCTS } from './stock-state.ts'

const LISTED = 50

const ARABIC_NAME = sql`arabic_name(${products.nameAr}, ${products.description})`

/** By product, in the order in which the products were created: first its balance, then its batches. */
const stockAlerts = (moment: Date) => sql<StockAlert>`
  SELECT "kind", "productId", "name", "nameAr", "quantityOnHand", "minStock", "batchId", "expiresAt" FROM (
    SELECT ${products.seq} AS "product", 0 AS "batch", iif(${IS_OUT}, 'out_of_stock', 'low_stock') AS "kind",
      ${products.id} AS "productId", ${products.name} AS "name", ${ARABIC_NAME} AS "nameAr",
      ${stockBalances.quantityOnHand}, ${products.minStock}, NULL AS "batchId", NULL AS "expiresAt"
    FROM ${STOCKED_PRODUCTS} AND (${IS_OUT} OR ${IS_LOW})
    UNION ALL
    SELECT ${products.seq}, ${productBatches.seq}, 'expiring', ${products.id}, ${products.name}, ${ARABIC_NAME},
      NULL, NULL, ${productBatches.id}, ${productBatches.expiresAt}
    FROM ${productBatches} JOIN ${products} ON ${products.id} = ${productBatches.productId}
    WHERE ${products.isActive} AND ${expiresSoon(moment)}
  )
  ORDER BY "product", "batch" LIMIT ${LISTED}`

/** The first fifty, and of these the critical ones first. */
export async function fetchAlerts(db: Db): Promise<PosSyncAlert[]> {
  const moment = now()
  const createdAt = moment.toISOString()
  const [ofStock, [eInvoices]] = await db.readApart(
    stockAlerts(moment),
    sql<{ readonly pending: number }>`SELECT ${PENDING_E_INVOICES} AS "pending"`,
  )
  const { pending } = mustExist(eInvoices)
  const alerts: PosSyncAlert[] = ofStock.map(alert => ({
    ...stockAlertTexts(alert),
    kind: alert.kind,
    createdAt,
    entityType: 'product',
    entityId: alert.productId,
  }))
  if (pending > 0) alerts.push({ ...eInvoicesAlert(pending), createdAt })
  const { critical = [], warning = [] } = Object.groupBy(alerts.slice(0, LISTED), alert => alert.severity)
  return [...critical, ...warning]
}
