/*
 * Prepares the shop that tests of sales start from, and reads back what they caused.
 * `openTestRegister` comes first, as the other helpers work on its result or its `db`. Customers
 * and options are created through requests, as the app does it, while a ticket is written straight
 * to the tables. The last two helpers return audit records and outbox events with their JSON
 * parsed, so that tests can compare objects.
 */
import { desc, sql } from 'drizzle-orm'
import { auditLogs } from '#main/access/tables.ts'
import { type Db, insertRow, newId } from '#main/runtime/index.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { writeLines } from './records/write-document.ts'
import type { SalesOptions } from './services.ts'
import { sales } from './tables.ts'

export const BUYER_VAT_NUMBER = '300000000000003'

/**
 * Derived from the function, so whatever it returns in addition reaches the helpers too.
 */
export type TestRegister = Awaited<ReturnType<typeof openTestRegister>>

/** A shop whose owner is signed in. Sami is a cashier without a shift. */
export async function openTestRegister(options: SalesOptions = {}) {
  // `staff` comes after the options, so these two users are there whatever a test passes.
  const shop = await openTestShop({ ...options, staff: { owner: 'administrator', sami: 'cashier' } })
  const owner = await shop.signIn('owner')
  const stocked = { purchasePrice: 1, initialStock: 10 }
  const tea = await createProduct(shop, { ...stocked, sku: 'TEA', name: 'Tea', sellingPrice: 11.5 })
  const bread = await createProduct(shop, { ...stocked, sku: 'BREAD', name: 'Bread', sellingPrice: 5.75 })
  return { ...shop, owner, tea, bread }
}

/**
 * `fields` may replace the name as well as add to it.
 */
export const addCustomer = async ({ request }: TestRegister, fields: object = {}): Promise<string> =>
  (await request('customers:create', { name: 'Noor', ...fields })).id

/** Saves a group with one option, and returns the ids of both. */
export async function addOption({ request }: TestRegister, option: object, groupId?: string) {
  const group = await request('modifiers:save-group', { groupId, name: 'Extras', options: [option] })
  return { groupId: group.id, optionId: group.options[0]?.id ?? '' }
}

/** A suspended sale of one tea with an addition, as online ordering makes them. */
export function insertTicket(shop: TestRegister, fields: Partial<typeof sales.$inferInsert> = {}): string {
  const id = newId()
  // The price includes the tax: 1150 cents at 15% are 1000 net and 150 tax. The ticket has a
  // single line, so the sale and the line share these amounts.
  const amounts = { discountCents: 0, taxCents: 150 }
  const ticket = { status: 'suspended', saleType: 'cash', subtotalCents: 1150, totalCents: 1150 } as const
  const product = { productId: shop.tea, productSku: 'TEA', productName: 'Tea', productNameAr: null }
  const vat = { taxRateBps: 1500, taxCategory: 'S', taxExemptionCode: null } as const
  const modifiers = [{ optionId: null, name: 'No sugar', nameAr: null, quantity: 1, unitPriceCents: 0 }]
  shop.db.transaction(tx => {
    // `fields` can replace any column, but should leave the id alone: the lines and the returned
    // value use the one generated above.
    insertRow(tx, sales, { ...ticket, ...amounts, id, cashierUserId: shop.owner.id, ...fields })
    writeLines(tx, id, [
      { ...product, ...amounts, ...vat, quantity: 1, unitPriceCents: 1150, lineTotalCents: 1150, modifiers },
    ])
  })
  return id
}

/** The newest audit records, oldest first. */
export const lastAudit = (db: Db, count: number) =>
  db
    .select()
    .from(auditLogs)
    .orderBy(desc(auditLogs.seq))
    .limit(count)
    .all()
    .map(row => ({ ...row, newValue: JSON.parse(row.newValueJson ?? 'null') }))
    .toReversed()

/** The outbox events of sales and stock. */
export const saleEvents = (db: Db) =>
  db
    .all<{ kind: string; entityId: string; payloadJson: string }>(sql`
      SELECT "entityType" || ' ' || "operation" AS "kind", "entityId", "payloadJson" FROM "SyncEvent"
      WHERE "entityType" IN ('sale', 'stock') ORDER BY "seq"`)
    .map(({ payloadJson, ...event }) => ({ ...event, payload: JSON.parse(payloadJson) }))
