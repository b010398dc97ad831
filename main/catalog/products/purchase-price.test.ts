import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { MIGRATIONS } from '#main/testing/test-database.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

test('until a purchase price is entered, the selling price before VAT stands in for it', async () => {
  const shop = await openTestShop()
  const id = await createProduct(shop, { purchasePrice: undefined, sellingPrice: 10 })
  const { sku, name, unit, ...made } = await shop.request('products:get', id)
  expect(made).toMatchObject({ purchasePrice: 8.7, hasPurchasePrice: false })

  const update = (prices: object) =>
    shop.request('products:update', { productId: id, sku, name, unitId: unit.id, ...prices })
  const changes = [
    [{ sellingPrice: 23 }, { purchasePrice: 20, hasPurchasePrice: false }],
    [
      { sellingPrice: 23, taxCategory: 'Z' },
      { purchasePrice: 23, hasPurchasePrice: false },
    ],
    [
      { sellingPrice: 30, purchasePrice: 23 },
      { purchasePrice: 23, hasPurchasePrice: false },
    ],
    [
      { sellingPrice: 30, purchasePrice: 25 },
      { purchasePrice: 25, hasPurchasePrice: true },
    ],
    [
      { sellingPrice: 25, purchasePrice: 25 },
      { purchasePrice: 25, hasPurchasePrice: true },
    ],
    // a form that was opened before the price was entered sends none
    [{ sellingPrice: 40 }, { purchasePrice: 25, hasPurchasePrice: true }],
  ] as const
  for (const [prices, stored] of changes) expect(await update(prices)).toMatchObject(stored)
})

test('an exported stand-in never comes back as a purchase price', async () => {
  const shop = await openTestShop()
  const id = await createProduct(shop, { sku: 'TEA', purchasePrice: undefined, sellingPrice: 10 })
  // Sends no purchase price, as a form does that doesn't show one.
  const save = async (sellingPrice: number) => {
    const { sku, name, unit } = await shop.request('products:get', id)
    await shop.request('products:update', { productId: id, sku, name, unitId: unit.id, sellingPrice })
  }
  // Imports a row with the exported purchase price of 8.70, by default into the shop that exported
  // it, where it updates the existing SKU.
  const bringBack = async (prices: object, { request } = shop) => {
    const rows = [{ sku: 'TEA', name: 'Tea', unit: 'pc', purchasePrice: '8.70', ...prices }]
    await request('products:import-execute', { rows, duplicateSkuMode: 'update' })
    return (await request('products:list', {})).items[0]
  }
  // Imported selling prices are before VAT: 8.6957 × 1.15 gives 10, and 17.3913 × 1.15 gives 20.
  const asExported = { sellingPrice: '8.6957' }
  const edited = { sellingPrice: '17.3913' }

  expect(await bringBack(edited)).toMatchObject({ sellingPrice: 20, hasPurchasePrice: false })
  // The selling price is unchanged, so the stored 8.70 must not move to 17.39. If it did, the next
  // import would take 8.70 for an entered price.
  await save(20) // another picture
  expect(await bringBack(edited)).toMatchObject({ sellingPrice: 20, hasPurchasePrice: false })
  await save(30)
  expect(await bringBack(asExported)).toMatchObject({ sellingPrice: 10, hasPurchasePrice: false })
  expect(await bringBack(asExported, await openTestShop())).toMatchObject({ hasPurchasePrice: false })
})

test('products of earlier versions have a purchase price unless it is their selling price before VAT', async () => {
  const { db, ...shop } = await openTestShop()
  const made = [
    [{ purchasePrice: 8.7, sellingPrice: 10 }, 0],
    [{ purchasePrice: 10, sellingPrice: 10, taxCategory: 'Z' }, 0],
    [{ purchasePrice: 0, sellingPrice: 0 }, 0],
    [{ purchasePrice: 8.69, sellingPrice: 10 }, 1],
    [{ purchasePrice: 10, sellingPrice: 10 }, 1],
  ] as const
  for (const [prices] of made) await createProduct(shop, prices)

  // Dropping the column discards the flags stored on creation, so those read below come from the
  // migration alone.
  db.execute('ALTER TABLE "Product" DROP COLUMN "hasPurchasePrice"')
  db.execute(readFileSync(join(MIGRATIONS, '20261228220000_known_purchase_prices', 'migration.sql'), 'utf8'))
  expect(db.all(sql`SELECT "hasPurchasePrice" AS "known" FROM "Product" ORDER BY "seq"`)).toEqual(
    made.map(([, known]) => ({ known })),
  )
})
