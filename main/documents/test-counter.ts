/*
 * Prepares the starting point of the document tests: a test shop, a tea in stock and one sale of
 * it. What openTestShop returns is passed on, together with helpers bound to the same shop and
 * database, so a test can mix requests, direct changes and audit checks.
 */
import { like } from 'drizzle-orm'
import { auditLogs } from '#main/access/tables.ts'
import { updateRow } from '#main/runtime/index.ts'
import type { SalesOptions } from '#main/sales/index.ts'
import { sales } from '#main/sales/tables.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, type TestSale } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

export const BUYER_VAT_NUMBER = '300000000000003'

/** A store that has sold one tea. */
export async function openTestCounter(options: SalesOptions = { getBusinessTrack: () => 'retail' }) {
  // its devices have no keys
  const shop = await openTestShop({ canSignEInvoices: () => true, ...options })
  const tea = await createProduct(shop, { sku: 'TEA', sellingPrice: 11.5, initialStock: 100 })
  const sellTea = (fields?: TestSale) => sell(shop, [{ productId: tea }], fields)
  const sale = await sellTea()
  return {
    ...shop,
    tea,
    sale,
    sellTea,
    // Without arguments it shows the opening sale; the fields are added to the request, such as a
    // format or a direction.
    preview: async (saleId = sale.id, fields: object = {}) =>
      (await shop.request('printing:preview-receipt', { saleId, ...fields })).html,
    /** Makes a sale what no channel would, such as one of an older version. */
    alterSale: (id: string, changes: Partial<typeof sales.$inferInsert>) =>
      shop.db.transaction(tx => updateRow(tx, sales, id, changes)),
    // Sales and other actions are filtered out, so an empty list means no printing record.
    audit: () => auditTrail(shop.db, like(auditLogs.action, 'printing.%')),
  }
}

export type TestCounter = Awaited<ReturnType<typeof openTestCounter>>
