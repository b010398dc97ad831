/*
 * Publishes menus from a test shop to a test platform and checks what arrives: the contents of the
 * menu, how it is cut into batches, what stays published after a failure, and which server is
 * asked. Each test makes a site first, because syncing needs a site and its token, and then looks
 * only at the requests made after that.
 */
import { expect, test } from 'vitest'
import { products, units } from '#main/catalog/tables.ts'
import { type Db, insertRow } from '#main/runtime/index.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestSite } from '../test-site.ts'

/** A shop whose site is made, so that its menu can be published. */
async function openPublisher(...[platform]: Parameters<typeof openTestSite>) {
  const shop = await openTestSite(platform)
  await shop.ask('online-site:provision', { slug: 'mycafe', name: 'My café' })
  // Making the site already published a menu, which must not count among the batches of the test.
  platform.requests.length = 0
  // One number for each sync request, in order of arrival: [60, 1] means 60 products and then one.
  const batches = () =>
    platform.requests.flatMap(({ call, body }) =>
      call === 'POST /menu/sync' ? [JSON.parse(body).products.length] : [],
    )
  return { ...shop, batches, publish: () => shop.ask('online-site:sync-menu') }
}

/** As an older version stored them, without its limits. */
function store(db: Db, count: number, imageData?: string): void {
  const { id: unitId = '' } = db.select().from(units).get() ?? {}
  db.transaction(tx => {
    for (let i = 0; i < count; i++) {
      const fields = { unitId, purchasePriceCents: 0, sellingPriceCents: 0, taxRateBps: 1500 }
      // Without image data the spread below adds no picture fields to the row.
      const image = imageData && { imageMimeType: 'image/png', imageData }
      insertRow(tx, products, { id: `p${i}`, sku: `p${i}`, name: `Tea ${i}`, ...fields, ...image })
    }
  })
}

test('the menu shows what is sold, as customers see it', async () => {
  await using platform = await startTestPlatform()
  const { request, publish } = await openPublisher(platform)
  const drinks = await request('categories:create', { name: 'مشروبات' })
  const picture = { imageMimeType: 'image/png', imageData: 'AAAA' } as const
  // A supply isn't sold, so it must be missing from the three products expected below.
  await createProduct({ request }, { name: 'Beans', itemKind: 'supply' })
  await createProduct({ request }, { name: 'A cake', sku: 'CAKE', sellingPrice: 12.35, description: 'حلو' })
  // The Arabic name is the one shown, but the order still follows the plain name, which puts this
  // product between the cake and the mug.
  await createProduct({ request }, { name: 'B tea', nameAr: 'شاي', categoryId: drinks.id, ...picture })
  // The data names its own type, so it is sent as it is, as image/gif, whatever the type column
  // says. Being inactive, the product stays on the menu as unavailable.
  await createProduct(
    { request },
    { name: 'C mug', isActive: false, imageData: 'data:image/gif;base64,AA', imageMimeType: 'image/png' },
  )
  expect(await publish()).toEqual({ products: 3, categories: 2, warnings: 1 })
  // Categories are numbered as they first appear among the products sorted by name. The cake comes
  // first and has no category, so the fallback gets 1 and the drinks get 2.
  expect(platform.sites[0]?.menu.categories).toEqual([
    { name: 'عام', sort_order: 1 },
    { name: 'مشروبات', sort_order: 2 },
  ])
  const sku = expect.any(String)
  const id = expect.any(String)
  expect(platform.menuOf('mycafe')).toEqual([
    {
      id,
      sku: 'CAKE',
      category_name: 'عام',
      name: 'A cake',
      description: 'حلو',
      price: 12.35,
      is_available: true,
    },
    {
      id,
      sku,
      category_name: 'مشروبات',
      name: 'شاي',
      price: 0,
      image_url: 'data:image/png;base64,AAAA',
      is_available: true,
    },
    {
      id,
      sku,
      category_name: 'عام',
      name: 'C mug',
      price: 0,
      image_url: 'data:image/gif;base64,AA',
      is_available: false,
    },
  ])
})

const MEGABYTE = 1024 * 1024
// A batch holds at most 60 products and 12 MB of JSON. Two photos of 5 MB fit, and a third would
// make 15 MB, hence [2, 1]. A photo of 13 MB exceeds the limit by itself and travels alone. No
// products still make one empty batch, which is how a menu gets emptied.
test.each([
  ['no products', 0, 0, [0]],
  ['61 small products', 61, 0, [60, 1]],
  ['photos of 5 MB', 3, 5 * MEGABYTE, [2, 1]],
  ['photos that are too long for any batch', 2, 13 * MEGABYTE, [1, 1]],
])('%s travel in batches', async (_, count, photoLength, expected) => {
  await using platform = await startTestPlatform()
  const { db, publish, batches, storedSites } = await openPublisher(platform)
  store(db, count, 'A'.repeat(photoLength))
  expect(await publish()).toMatchObject({ products: count, warnings: 0 })
  expect(batches()).toEqual(expected)
  expect(platform.menuOf('mycafe')).toHaveLength(count)
  expect(storedSites()).toMatchObject([{ menuProducts: count }])
})

test.each([
  ['NOT_CONNECTED', { kind: 'answer', status: 401, body: { error: 'POS_TOKEN_REJECTED' } }],
  ['BATCH_TOO_LARGE', { kind: 'answer', status: 413, body: { error: 'BATCH_TOO_LARGE' } }],
  ['PLATFORM_UNREACHABLE', { kind: 'hang-up' }],
] as const)('%s in the second batch leaves the first one published', async (code, fault) => {
  await using platform = await startTestPlatform()
  const { db, publish, storedSites } = await openPublisher(platform)
  store(db, 61)
  // Faults are used up one for each request: this one changes nothing and lets the first batch
  // through, so the next meets the second batch.
  platform.misbehave({ kind: 'alter', change: answer => answer })
  platform.misbehave(fault)
  await expect(publish()).rejects.toThrow(`ONLINE_SITE:${code}`)
  expect(platform.menuOf('mycafe')).toHaveLength(60)
  // The record is written only after the last batch, so it still has the count from when the site
  // was made.
  expect(storedSites()).toMatchObject([{ menuProducts: 0 }])
})

test('what the order server does not answer goes to the platform', async () => {
  await using platform = await startTestPlatform()
  // Not bound with "await using", because the test itself stops this server halfway.
  const orders = await startTestPlatform()
  const { ask, batches, publish } = await openPublisher(platform)
  platform.misbehave({
    kind: 'alter',
    // The platform's answer names the second server as the one for orders, so syncing asks that
    // one first and the platform after it.
    change: answer => ({ ...answer, body: { ...Object(answer.body), serverUrl: orders.url } }),
  })
  await ask('online-site:reconnect')
  await expect(publish()).rejects.toThrow('ONLINE_SITE:NOT_CONNECTED') // it doesn't know the token
  // A 401 is an answer, so the search ends there and the platform gets no batch.
  expect([orders.requests.length, batches()]).toEqual([1, []])
  // Once stopped, the order server gives no answer at all, and only then is the platform's turn.
  await orders[Symbol.asyncDispose]()
  expect(await publish()).toMatchObject({ products: 0 })
  expect(batches()).toEqual([0])
})
