/*
 * Runs product requests against a test shop that each test opens for itself, so no test depends on
 * what another has stored. Products are made through a shared helper, changed through requests and
 * read back through 'products:get'. Where no product request shows the effect, the tests look at
 * the inventory movement and the outbox rows in the database, or at the audit list. The cases
 * cover creation, refusals that must leave nothing behind, updates that mix replaced and kept
 * fields, and names taken from an old description.
 */
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

type Shop = Awaited<ReturnType<typeof openTestShop>>

/** What the form sends for a product as it stands. */
async function formOf({ request }: Shop, productId: string) {
  // Leaves out the tax category, exemption code, item kind and image, so an update built from this
  // shows whether the stored ones survive. The unit is read as an object but sent as its id.
  const { sku, name, unit, purchasePrice, sellingPrice, barcodes, priceLevels } = await request(
    'products:get',
    productId,
  )
  return { productId, sku, name, unitId: unit.id, purchasePrice, sellingPrice, barcodes, priceLevels }
}

/**
 * Sorting by "seq" puts the events in the order they were written, which lets a test take the
 * latest ones from the end.
 */
const eventsOf = ({ db }: Shop) =>
  db
    .all<{ operation: string; payloadJson: string }>(
      sql`SELECT "operation", "payloadJson" FROM "SyncEvent" WHERE "entityType" = 'product' ORDER BY "seq"`,
    )
    .map(event => [event.operation, JSON.parse(event.payloadJson)])

test('a new product gets its stock, its audit record and its outbox event', async () => {
  const shop = await openTestShop()
  const { id: categoryId } = await shop.request('categories:create', { name: 'Drinks' })
  // Most values here come back changed: nameEn wins over name and its "e" plus combining accent
  // becomes one character, the blank Arabic name becomes null, 1.005 rounds up to 1.01, and the
  // shop's rate of 15 replaces the 0 that was sent. Under category 'Z' the exemption code is
  // replaced too.
  const id = await createProduct(shop, {
    sku: 'TEA',
    name: 'tea',
    nameEn: 'Cafe\u0301 tea',
    nameAr: ' ',
    categoryId,
    purchasePrice: 1.005,
    sellingPrice: 2.3,
    taxRate: 0,
    taxCategory: 'Z',
    taxExemptionCode: 'VATEX-SA-29',
    initialStock: 12,
    trackExpiry: true,
    expiryDate: '2031-02-28',
    barcodes: [{ barcode: '222' }, { barcode: '111' }],
    priceLevels: [
      { key: 'vip', label: 'VIP', price: 2 },
      { key: 'staff', label: 'Staff', price: 1.5 },
    ],
  })
  // The date counts until the last millisecond of its day in local time. Months start at 0 here,
  // so 1 is February.
  const expiryDate = new Date(2031, 1, 28, 23, 59, 59, 999).toISOString()
  // Neither barcode claims to be primary, so the first one sent becomes it. The price levels come
  // back with 'staff' before 'vip', the reverse of the order sent.
  expect(await shop.request('products:get', id)).toMatchObject({
    name: 'Caf\u00e9 tea',
    nameEn: 'Caf\u00e9 tea',
    nameAr: null,
    category: { id: categoryId, name: 'Drinks' },
    purchasePrice: 1.01,
    taxRate: 15,
    taxExemptionCode: 'VATEX-SA-35',
    quantityOnHand: 12,
    expiryDate,
    barcodes: [
      { barcode: '222', isPrimary: true },
      { barcode: '111', isPrimary: false },
    ],
    priceLevels: [
      { key: 'staff', price: 1.5 },
      { key: 'vip', price: 2 },
    ],
  })
  // The stock is valued at the rounded cost: 12 × 101 cents = 1212, where 12 × 1.005 would have
  // given 1206.
  expect(
    shop.db.get(sql`SELECT "type", "quantityDelta", "unitCostCents", "valueCents", "referenceType", "referenceId"
      FROM "InventoryMovement"`),
  ).toEqual({
    type: 'adjustment',
    quantityDelta: 12,
    unitCostCents: 101,
    valueCents: 1212,
    referenceType: 'ProductInitialStock',
    referenceId: id,
  })
  // toEqual on the whole list also proves that creation writes a single event, and that its
  // payload already holds the initial stock.
  expect(eventsOf(shop)).toEqual([
    ['created', expect.objectContaining({ id, sku: 'TEA', categoryName: 'Drinks', quantityOnHand: 12 })],
  ])
  const { items } = await shop.request('audit:list', { entity: 'Product' })
  expect(items).toMatchObject([
    { action: 'product.create', entityId: id, newValue: { sku: 'TEA', initialStock: 12 } },
  ])

  // an undated batch in stock leaves no date to show
  shop.db.transaction(tx =>
    tx.run(sql`INSERT INTO "ProductBatch" ("id", "productId", "quantityOnHand", "receivedAt")
      VALUES ('undated', ${id}, 1, '2026-01-01T00:00:00.000Z')`),
  )
  expect(await shop.request('products:get', id)).toMatchObject({ expiryDate: null })
})

test('a taken SKU or barcode or an invalid reference refuses the whole create or update', async () => {
  const shop = await openTestShop()
  const { request } = shop
  const holder = await createProduct(shop, { sku: 'TEA', barcodes: [{ barcode: '111' }] })
  // A disabled product goes on holding its SKU and barcode, so the cases below must still be
  // refused.
  await request('products:disable', holder)
  const { id: closed } = await request('categories:create', { name: 'Closed' })
  // The category still exists but is disabled, and a request that selects it gets the same answer
  // as for an unknown one.
  await request('categories:disable', closed)
  const other = await createProduct(shop, { sku: 'other', barcodes: [{ barcode: '222' }] })
  const before = await request('products:get', other)

  // These fields are valid as they stand, so the one change that a case adds is the only reason
  // for its refusal.
  const fields = await formOf(shop, other)
  // Each pair is a change and the refusal it must cause. The barcode case puts the free 333 before
  // the taken 111, so a partial write of the list would show up in the final comparison.
  const cases: [object, object][] = [
    [{ sku: 'TEA' }, { message: 'That SKU is already in use.', field: 'sku' }],
    [{ unitId: 'none' }, { code: 'AUTH_NOT_FOUND', message: 'The selected unit was not found.' }],
    [{ categoryId: closed }, { code: 'AUTH_NOT_FOUND', message: 'The selected category was not found.' }],
    [{ brandId: 'none' }, { code: 'AUTH_NOT_FOUND', message: 'The selected brand was not found.' }],
    [
      { barcodes: [{ barcode: '333' }, { barcode: '111' }] },
      { message: 'Barcode 111 is already assigned to another product.', field: 'barcodes' },
    ],
  ]
  for (const [change, refusal] of cases) {
    await expect(createProduct(shop, { sku: 'new', ...change })).rejects.toMatchObject(refusal)
    await expect(request('products:update', { ...fields, ...change })).rejects.toMatchObject(refusal)
  }
  // February has no 30th day. A plain Date would roll it over to 2 March instead of refusing it.
  const day = { expiryDate: '2031-02-30' }
  await expect(createProduct(shop, day)).rejects.toMatchObject({ message: 'Invalid expiry date.' })
  // the update schema doesn't check duplicates; the service does
  const twice = [{ barcode: '333' }, { barcode: '333' }]
  await expect(request('products:update', { ...fields, barcodes: twice })).rejects.toMatchObject({
    message: 'Duplicate barcodes are not allowed on the same product.',
    field: 'barcodes',
  })
  const level = { key: 'vip', label: 'VIP', price: 2 }
  await expect(request('products:update', { ...fields, priceLevels: [level, level] })).rejects.toMatchObject({
    message: 'Duplicate price level keys are not allowed.',
    field: 'priceLevels',
  })
  // Full equality shows that none of the refused updates left a trace. The total of 2 below counts
  // the disabled holder and the other product, so no refused create left a row either.
  expect(await request('products:get', other)).toEqual(before)
  expect(await request('products:list', {})).toMatchObject({ total: 2 })
})

test('an update replaces the fields of the form, and keeps those that the request omits', async () => {
  const shop = await openTestShop()
  const { request } = shop
  const image = { imageMimeType: 'image/png', imageData: 'AAAA' } as const
  const id = await createProduct(shop, {
    ...image,
    sku: 'TEA',
    taxCategory: 'E',
    taxExemptionCode: 'VATEX-SA-30',
    itemKind: 'supply',
    initialStock: 3,
    barcodes: [{ barcode: '111' }],
    priceLevels: [{ key: 'vip', label: 'VIP', price: 2 }],
  })
  // initialStock belongs to creation: the 50 sent here must not move the quantity from 3. The
  // empty priceLevels list, in contrast, is a real change and clears the levels.
  const fields = { ...(await formOf(shop, id)), initialStock: 50, priceLevels: [] }
  // Two entries claim to be primary, and the first of them in this order, 111, wins. The answer
  // lists the primary one first, then 222 and 333.
  const barcodes = [
    { barcode: '333' },
    { barcode: '111', isPrimary: true },
    { barcode: '222', isPrimary: true },
  ]
  expect(
    await request('products:update', { ...fields, barcodes, sellingPrice: 5, minStock: 9, maxStock: 1 }),
  ).toMatchObject({
    taxCategory: 'E',
    taxExemptionCode: 'VATEX-SA-30',
    itemKind: 'supply',
    hasImage: true,
    quantityOnHand: 3,
    barcodes: [
      { barcode: '111', isPrimary: true },
      { barcode: '222', isPrimary: false },
      { barcode: '333', isPrimary: false },
    ],
    priceLevels: [],
  })
  // The update sent no image fields, so the stored image is still there in full.
  expect(await request('products:get-image', id)).toEqual({
    productId: id,
    mimeType: 'image/png',
    data: 'AAAA',
  })
  // The newest audit record comes first. It holds prices in cents, so 5 is recorded as 500.
  expect((await request('audit:list', { entity: 'Product' })).items[0]).toMatchObject({
    action: 'product.update',
    oldValue: { sku: 'TEA', sellingPriceCents: 0 },
    newValue: { sku: 'TEA', sellingPriceCents: 500 },
  })

  // An empty barcode list clears the barcodes, and a null imageData removes the image, while
  // leaving imageData out keeps it. Naming category 'S' without a code drops the stored exemption
  // code.
  const bare = { ...fields, barcodes: [], taxCategory: 'S', itemKind: 'sale', imageData: null }
  expect(await request('products:update', bare)).toMatchObject({
    taxExemptionCode: null,
    itemKind: 'sale',
    hasImage: false,
    barcodes: [],
  })
  // image data without a MIME type can't be shown
  await request('products:update', { ...fields, imageData: 'BBBB' })
  expect(await request('products:get-image', id)).toBeNull()

  await request('products:disable', id)
  expect(await request('products:enable', id)).toMatchObject({ isActive: true })
  // Cut down to the parts that enabling and disabling affect, so that the comparison doesn't
  // depend on the rest of the payload.
  const events = eventsOf(shop).map(([operation, { isActive, quantityOnHand }]) => [
    operation,
    isActive,
    quantityOnHand,
  ])
  // The last two events belong to the disable and the enable. Both are plain 'updated' events that
  // carry the new state.
  expect(events.slice(-2)).toEqual([
    ['updated', false, 3],
    ['updated', true, 3],
  ])
  await expect(request('products:disable', 'none')).rejects.toMatchObject({
    message: 'The requested product was not found.',
  })
})

test('an older product shows the names that its description holds', async () => {
  const shop = await openTestShop()
  // The text holds labelled parts between bars: "AR:" gives the Arabic name and "Supplier:" the
  // supplier, while "Keep dry" has no label.
  const old = { description: 'AR: شاي | Keep dry | Supplier: Leaf' }
  const nameless = await createProduct(shop, old)
  const named = await createProduct(shop, { ...old, nameAr: 'شاي أخضر' })
  expect(await shop.request('products:get', nameless)).toMatchObject({
    ...old,
    nameAr: 'شاي',
    supplierName: 'Leaf',
  })
  // A stored Arabic name takes precedence over the one in the description.
  expect(await shop.request('products:get', named)).toMatchObject({ nameAr: 'شاي أخضر' })
})
