import { like } from 'drizzle-orm'
import { auditLogs } from '#main/access/tables.ts'
import { updateRow } from '#main/runtime/index.ts'
import type { SalesOptions } from '#main/sales/index.ts'
import { sales } from '#main/sales/tables.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, type TestSale } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

export const BUYER_VAT_NUMBER = '300000000000003'

/** A store that has sold one tea. */
export async function openTestCounter(options: SalesOptions = { getBusinessTrack: () => 'retail' }) {
  const shop = await openTestShop(options)
  const tea = await createProduct(shop, { sku: 'TEA', sellingPrice: 11.5, initialStock: 100 })
  const sellTea = (fields?: TestSale) => sell(shop, [{ productId: tea }], fields)
  const sale = await sellTea()
  return {
    ...shop,
    tea,
    sale,
    sellTea,
    preview: async (saleId = sale.id, fields: object = {}) =>
      (await shop.request('printing:preview-receipt', { saleId, ...fields })).html,
    /** Makes a sale what no channel would, such as one of an older version. */
    alterSale: (id: string, changes: Partial<typeof sales.$inferInsert>) =>
      shop.db.transaction(tx => updateRow(tx, sales, id, changes)),
    /** The audit records of printing, as action, entity, its id and the new value. */
    audit: () =>
      shop.db
        .select()
        .from(auditLogs)
        .where(like(auditLogs.action, 'printing.%'))
        .orderBy(auditLogs.seq)
        .all()
        .map(row => [row.action, row.entity, row.entityId, JSON.parse(row.newValueJson ?? 'null')]),
  }
}

export type TestCounter = Awaited<ReturnType<typeof openTestCounter>>
