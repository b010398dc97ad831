/*
 * Opens a shop in which a purchase can be made at once, and reads back in figures what buying has
 * left in the database. A test can take both sets of figures before and after a request and
 * compare them. The numbers drawn have a query of their own, so they can be checked apart from the
 * rest.
 */
import { sql } from 'drizzle-orm'
import type { Reader } from '#main/runtime/index.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { createSupplier, REGISTERED_PROFILE } from '#main/testing/test-purchase.ts'
import { openTestShop, type TestShopOptions } from '#main/testing/test-shop.ts'

/** A shop with tea on its list, and a registered Saudi supplier. */
export async function openBuyingShop(options: TestShopOptions = {}) {
  const shop = await openTestShop(options)
  const tea = await createProduct(shop)
  // The shop's own members are spread in, so the result serves wherever a test shop does.
  return { ...shop, tea, supplierId: await createSupplier(shop, { profile: REGISTERED_PROFILE }) }
}

/** Sums of all that a purchase or a return writes, but for the counter of numbers. */
export const writtenByBuying = (db: Reader) =>
  db.get<Record<string, number>>(sql`SELECT
    (SELECT count(*) FROM "Purchase") AS "documents",
    (SELECT count(*) FROM "PurchaseLineItem") AS "lines",
    (SELECT count(*) FROM "SupplierPayment") AS "payments",
    (SELECT count(*) FROM "ProcurementAttachment") AS "files",
    (SELECT total("balanceCents") FROM "Supplier") AS "owedCents",
    (SELECT total("quantityOnHand") FROM "StockBalance") AS "onHand",
    (SELECT total("quantityOnHand") FROM "ProductBatch") AS "inBatches",
    (SELECT total("valueCents") FROM "ProductCostState") AS "stockValueCents",
    (SELECT count(*) FROM "InventoryMovement") AS "movements",
    (SELECT count(*) FROM "AuditLog" WHERE "entity" = 'Purchase') AS "auditRecords",
    (SELECT count(*) FROM "SyncEvent" WHERE "entityType" = 'stock') AS "stockEvents"`)

/**
 * The counter holds the next number, so 3 means that 2 are drawn; `total` gives 0, not NULL, where
 * there is no counter yet.
 */
export const numbersDrawn = (db: Reader): number =>
  db.get<{ drawn: number }>(sql`SELECT total("nextNumber" - 1) AS "drawn" FROM "PurchaseInvoiceSequence"`)
    .drawn
