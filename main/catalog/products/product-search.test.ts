import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { productListQuerySchema } from '#contract/products.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { barcodeLookupCandidates } from './barcode-lookup.ts'
import { selectPage } from './product-search.ts'
import { insertProduct, NEW_PRODUCT } from './write-product.ts'

test.each([
  [' 123456789012 ', ['123456789012', '0123456789012']],
  ['0123456789012', ['0123456789012', '123456789012']],
  ['012345678901', ['012345678901', '0012345678901']],
  ['٦٢٩۱', ['6291']],
  ['ab-1', ['ab-1', 'AB-1']],
])('the code %j is looked for as %j', (code, forms) => {
  expect(barcodeLookupCandidates(code)).toEqual(forms)
})

test('a scan finds the active product of the first barcode candidate that matches', async () => {
  const shop = await openTestShop()
  const scan = async (code: string) => (await shop.request('products:find-by-barcode', code))?.sku
  const old = await createProduct(shop, { sku: 'old', barcodes: [{ barcode: '123456789012' }] })
  await createProduct(shop, { sku: 'new', barcodes: [{ barcode: '0123456789012' }, { barcode: 'AB-1' }] })
  expect(await scan('123456789012')).toBe('old')
  await shop.request('products:disable', old)
  expect(await scan('١٢٣٤٥٦٧٨٩٠١٢')).toBe('new')
  expect(await scan('ab-1')).toBe('new')
  expect(await scan('999')).toBeUndefined()
})

test('a list finds by the beginning of one word, by several words anywhere, and by barcode', async () => {
  const shop = await openTestShop()
  const product = (sku: string, name: string, nameAr: string, ...barcodes: string[]) =>
    createProduct(shop, { sku, name, nameAr, barcodes: barcodes.map(barcode => ({ barcode })) })
  await product('T-1', 'Green tea', 'شاي أخضر', '629100', 'Ab-77')
  await product('T_2', 'greenish 50% off', 'عرض')
  await product('MILK', 'Milk', 'حليب', '6291', 'x'.repeat(40))
  const cases = {
    green: ['T-1', 'T_2'],
    GREEN: ['T-1', 'T_2'],
    tea: [],
    'n tea': ['T-1'],
    'H 50%': ['T_2'],
    '% o': ['T_2'],
    '_ o': [],
    T_: ['T_2'],
    't-': ['T-1'],
    شاي: ['T-1'],
    629: ['T-1', 'MILK'],
    6291: ['MILK'],
    62910: [],
    aB: ['T-1'],
    'Ab-77': ['T-1'],
    'AB-77': [],
    ['X'.repeat(33)]: ['MILK'],
    '%': [],
    '': ['T-1', 'T_2', 'MILK'],
  }
  for (const [search, skus] of Object.entries(cases)) {
    const { items, total } = await shop.request('products:list', { search, sortBy: 'createdAt' })
    expect([search, total, ...items.map(item => item.sku)]).toEqual([search, skus.length, ...skus])
    // above MANY_MATCHES another query is used, which must return the same page
    for (const sortBy of ['name', 'sku', 'sellingPrice']) {
      const query = productListQuerySchema.parse({ search, sortBy, status: 'active' })
      const [few, many] = [0, Number.POSITIVE_INFINITY].map(all => shop.db.all(selectPage(query, all)))
      expect(many).toEqual(few)
    }
  }
})

test('the pages of any list hold each of its products once, in order', async () => {
  const { db, request } = await openTestShop()
  const { unitId } = db.get<{ unitId: string }>(sql`SELECT "id" AS "unitId" FROM "Unit" LIMIT 1`)
  const stored = Array.from({ length: 250 }, (_, index) => ({
    ...NEW_PRODUCT,
    unitId,
    sku: `sku-${index}`,
    name: ['tea', 'Tea', 'TEA', 'milk'][index % 4] ?? '',
    purchasePriceCents: 0,
    sellingPriceCents: index % 7,
    taxRateBps: 1500,
    isActive: index % 5 > 0,
  }))
  db.transaction(tx => {
    for (const product of stored) insertProduct(tx, product)
  })
  const listed = async (query: object) => {
    const skus: string[] = []
    for (let page = 1; ; page++) {
      const { items, total } = await request('products:list', { ...query, page, pageSize: 100 })
      skus.push(...items.map(item => item.sku))
      if (items.length === 0) {
        expect(skus).toHaveLength(total)
        return skus
      }
    }
  }
  const teas = stored.filter(product => product.name !== 'milk')
  const skusOf = (products: typeof stored) => products.map(product => product.sku)

  expect(await listed({ search: 'te' })).toEqual(skusOf(teas))
  expect(await listed({ search: 'te', status: 'disabled', sortDirection: 'desc' })).toEqual(
    skusOf(teas.filter(product => !product.isActive)).reverse(),
  )
  expect(await listed({ sortBy: 'sellingPrice' })).toEqual(
    skusOf(stored.toSorted((a, b) => a.sellingPriceCents - b.sellingPriceCents)),
  )
})
