/*
 * Tests the stock reports and the dashboard's expiry alert through the shop's request channels.
 * Most cases sit right on a limit: a sale exactly as old as the stale days, a batch one
 * millisecond outside the warning, a page past the end. Where a limit depends on time, a test
 * clock fixes it.
 */
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { productBatches, productCostStates } from '#main/catalog/stock/tables.ts'
import { closeUntil } from '#main/testing/close-until.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { returnGoods, sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

test('dead stock is what nobody has bought for so many days, even if some came back since', async () => {
  using clock = testClock('2027-01-01T09:00:00.000Z')
  const shop = await openTestShop()
  const create = (name: string, initialStock: number) => createProduct(shop, { name, initialStock })
  const [tea, milk, salt, last] = [
    await create('Tea', 9),
    await create('Milk', 9),
    await create('Salt', 5),
    await create('Last one', 1),
  ]
  await create('Never sold', 7)
  await shop.request('products:disable', await create('Disabled', 9))
  await startShift(shop)
  // This takes the last one to zero, so it drops out of the report however long ago it was sold.
  const old = await sell(shop, [{ productId: tea }, { productId: salt }, { productId: last }])
  await closeUntil(shop, clock, '2027-01-02T12:00')
  await sell(shop, [{ productId: milk }])
  await closeUntil(shop, clock, '2027-04-01T12:00')
  // The return brings tea back to 9 but leaves its last sale in January, because only movements of
  // type 'sale' are looked at.
  await returnGoods(shop, old, { [tea]: 1 })

  // the milk was sold exactly 89 days ago, the rest a day before
  const { rows } = await shop.request('reports:dead-stock', { staleDays: 89 })
  expect(rows.map(row => [row.productName, row.quantityOnHand, row.lastSoldAt])).toEqual([
    ['Tea', 9, '2027-01-01T09:00:00.000Z'],
    ['Never sold', 7, null],
    ['Salt', 4, '2027-01-01T09:00:00.000Z'],
  ])
  // With the default of 90 days, tea and salt were sold exactly at the limit. The comparison is
  // strict, so they aren't dead stock yet.
  expect(await shop.request('reports:dead-stock')).toMatchObject({
    staleDays: 90,
    rows: [{ productName: 'Never sold' }],
  })
})

test('the summary counts disabled products that are left, and has no value while one is unknown', async () => {
  const shop = await openTestShop()
  const { db, request } = shop
  const tea = await createProduct(shop, { purchasePrice: 4, initialStock: 5, minStock: 5 })
  await createProduct(shop, { minStock: 5 })
  const old = await createProduct(shop, { purchasePrice: 2, initialStock: 3, minStock: 5 })
  for (const productId of [old, await createProduct(shop)]) await request('products:disable', productId)
  await startShift(shop)
  // Selling two of a product without stock leaves it at -2, which counts as out of stock and
  // lowers the total units.
  await sell(shop, [{ productId: await createProduct(shop, { sellingPrice: 1 }), quantity: 2 }])

  // Counted are tea with 5, the empty product, the disabled one with 3 and the oversold one with
  // -2: 4 items and 6 units. The disabled product with nothing left is skipped.
  const figures = { itemCount: 4, totalUnits: 6, lowStockCount: 2, outOfStockCount: 2 }
  // The value is 5 × 4 + 3 × 2 = 26.
  expect(await request('reports:inventory')).toEqual({ ...figures, totalValuation: 26, missingCostItems: 0 })
  expect((await request('reports:low-stock')).rows.map(row => row.productId)).toEqual([tea])
  // Now the cost is known for 4 of the 5 teas on hand. One such mismatch is enough to withhold the
  // whole valuation.
  db.transaction(tx =>
    tx.update(productCostStates).set({ quantity: 4 }).where(eq(productCostStates.productId, tea)).run(),
  )
  expect(await request('reports:inventory')).toEqual({
    ...figures,
    totalValuation: null,
    missingCostItems: 1,
  })
})

test('the summary outlives mistyped prices', async () => {
  const shop = await openTestShop()
  // Each product is worth 5,999,999,994,000,000 cents, which a JavaScript number still holds
  // exactly. Their sum is beyond the largest safe integer, about 9.007 × 10^15.
  for (const initialStock of [60_000, 60_000])
    await createProduct(shop, { purchasePrice: 999_999_999, initialStock })
  expect(await shop.request('reports:inventory')).toMatchObject({ totalValuation: 119_999_999_880_000 })
})

test('the dashboard warns of what expires within the warning days, the report lists every dated batch', async () => {
  using _ = testClock('2027-03-01T09:00:00.000Z')
  const shop = await openTestShop()
  const { request } = shop
  const receive = async (name: string, ...dates: readonly (string | undefined)[]) => {
    const productId = await createProduct(shop, { name })
    for (const expiresAt of dates) await request('inventory:receive', { productId, quantity: 2, expiresAt })
    return productId
  }
  await receive('Undated', undefined)
  // The warning ends 30 days after the clock's time, so this batch is one millisecond too late and
  // the next one just in time.
  await receive('Late', '2027-03-31T09:00:00.001Z')
  await receive('Last moment', '2027-03-31T09:00:00.000Z')
  await receive('Gone', '2027-03-01T08:59:59.999Z')
  await receive('Twice', '2027-03-01T09:00:00.000Z', '2027-03-02T09:00:00.000Z')
  const spoilt = await receive('Spoilt', '2027-03-03T09:00:00.000Z')
  shop.db.transaction(tx =>
    tx.update(productBatches).set({ condition: 'expired' }).where(eq(productBatches.productId, spoilt)).run(),
  )

  const { rows } = await request('reports:expiry')
  expect(rows.map(row => row.productName)).toEqual([
    'Gone',
    'Twice',
    'Twice',
    'Spoilt',
    'Last moment',
    'Late',
  ])
  const expiring = async () => (await request('dashboard:summary')).alerts.expiringProductCount
  // These are "Last moment" and "Twice", whose two batches count as one product. "Spoilt" has a
  // date within the range but is already marked as expired.
  expect(await expiring()).toBe(2)
  await request('settings:update-system', {
    currencyCode: 'SAR',
    currencySymbol: 'SAR',
    defaultTaxRate: 15,
    expiryWarningDays: 0,
  })
  // With zero warning days the range shrinks to the present moment, which only the first batch of
  // "Twice" meets.
  expect(await expiring()).toBe(1)
})

test('a page beyond the last has no movements, and an open stocktake no difference where nothing was counted', async () => {
  using _ = testClock('2027-03-01T09:00:00.000Z')
  const shop = await openTestShop()
  const { request } = shop
  const [tea, milk, salt] = [
    await createProduct(shop, { initialStock: 10 }),
    await createProduct(shop, { initialStock: 4 }),
    await createProduct(shop, { initialStock: 8 }),
  ]
  const moment = { from: '2027-03-01T09:00:00Z', to: '2027-03-01T09:00:00Z' }
  const { id: stocktakeId } = await request('inventory:stocktake:start', { label: 'Spring' })
  for (const [productId, countedQty] of [
    [tea, 7],
    [milk, 6],
  ] as const)
    await request('inventory:stocktake:update-line', { stocktakeId, productId, countedQty })
  // Tea is 3 short and milk 2 over. The differences add up without their signs, so they make 5
  // instead of cancelling out. Salt counts as a line but adds nothing.
  expect((await request('reports:stocktaking', moment)).rows).toMatchObject([
    { status: 'open', completedAt: null, lineCount: 3, varianceUnits: 5 },
  ])

  await request('inventory:issue', { productId: salt, quantity: 1 })
  expect(await request('reports:product-movement', { ...moment, page: 9 })).toEqual({
    ...moment,
    page: 9,
    pageSize: 50,
    total: 4,
    rows: [], // three first stocks and the issue
  })
})
