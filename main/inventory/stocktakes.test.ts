/*
 * Checks stocktakes through the same requests a client sends, from the start to completion or
 * cancellation. Most tests begin with `openShopToCount`, which prepares three products and an open
 * stocktake, then trade and count in a chosen order and compare lines, balances and movements.
 * Further tests cover late and simultaneous counts, two stocktakes at once, answers without all
 * lines, the limit on lines and the permissions.
 */
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { employ } from '#main/testing/test-staff.ts'
import { sell, standingOf } from './test-stock.ts'

const refused = (message: string, code = 'VALIDATION_FAILED') => ({ code, message })

/**
 * Sets up three different cases: 10 apples in no batch, 4 bread received as a batch, and cake
 * oversold to -3. The mixed case of the names shows that lines sort without regard to it: in plain
 * byte order 'Bread' would come before 'apples'.
 */
async function openShopToCount() {
  const shop = await openTestShop()
  const { db, request } = shop
  const apples = await createProduct(shop, { name: 'apples', description: 'AR: تفاح', initialStock: 10 }) // in no batch
  const bread = await createProduct(shop, { name: 'Bread' })
  const cake = await createProduct(shop, { name: 'cake' })
  await request('inventory:receive', { productId: bread, quantity: 4 })
  sell(db, cake, 3)
  const stocktake = await request('inventory:stocktake:start', { label: ' Spring ', notes: 'all shelves' })
  // Passing undefined for the last parameter selects the stocktake opened here, which the test
  // with two stocktakes relies on.
  const count = (productId: string, countedQty: number | null, stocktakeId = stocktake.id) =>
    request('inventory:stocktake:update-line', { stocktakeId, productId, countedQty })
  const complete = () => request('inventory:stocktake:complete', stocktake.id)
  return { ...shop, apples, bread, cake, stocktake, count, complete }
}

test('a completed count brings the stock to what was found', async () => {
  const { apples, bread, cake, complete, count, db, request, stocktake } = await openShopToCount()
  expect(stocktake).toMatchObject({
    label: 'Spring',
    status: 'open',
    notes: 'all shelves',
    actor: { displayName: 'owner' },
    lineCount: 3,
    completedAt: null,
    lines: [
      { productName: 'apples', productNameAr: 'تفاح', expectedQty: 10, countedQty: null, variance: null },
      { productName: 'Bread', expectedQty: 4 },
      { productName: 'cake', expectedQty: -3 },
    ],
  })
  // Created after the start, so it has no line.
  const late = await createProduct({ request })
  await expect(count(late, 1)).rejects.toMatchObject(
    refused('Product is not part of this stocktake.', 'AUTH_NOT_FOUND'),
  )
  await count(apples, 9)
  // The second count replaces the first: 8 - 10 = -2, not -1.
  await count(apples, 8)
  await count(bread, 4)
  await expect(complete()).rejects.toMatchObject(
    refused('All stocktake lines must be counted before completion.'),
  )
  // Zero is a count, and differs from null: 0 - (-3) = 3.
  await count(cake, 0)
  const completed = await complete()
  expect(completed).toMatchObject({ status: 'completed', completedAt: completed.updatedAt })
  expect(completed.lines.map(line => line.variance)).toEqual([-2, 0, 3])
  expect([apples, bread, cake].map(id => standingOf(db, id))).toMatchObject([
    { balance: 8, batches: [] },
    { balance: 4, batches: [4] },
    { balance: 0, batches: [3] },
  ])
  // Apples are corrected before cake, and the list shows the newest first. Bread has no difference
  // and so no movement.
  const { items } = await request('inventory:movements:list', { type: 'stocktake' })
  expect(items).toMatchObject([
    {
      quantityDelta: 3,
      notes: 'Stocktake Spring',
      referenceType: 'StocktakeSession',
      referenceId: stocktake.id,
    },
    { quantityDelta: -2 },
  ])
  await expect(complete()).rejects.toMatchObject(refused('Only open stocktakes can be completed.'))
  await expect(count(cake, 1)).rejects.toMatchObject(refused('Only open stocktakes can be updated.'))
})

const sold = (quantity: number) => ({ sold: quantity })
const received = (quantity: number) => ({ received: quantity })
const adjustedTo = (quantity: number) => ({ adjustedTo: quantity })
/**
 * Plain data instead of functions, so that the test title can print `$before` and `$after`.
 */
type Trade = Partial<Record<'sold' | 'received' | 'adjustedTo', number>>

/** A count of null confirms the proposed quantity. There are 10 apples at the start. */
test.each<{ before?: Trade; count: number | null; after?: Trade; line: number[]; left: number }>([
  { before: sold(2), count: null, line: [8, 8, 0], left: 8 },
  { before: received(24), count: null, line: [34, 34, 0], left: 34 },
  { count: null, after: sold(5), line: [10, 10, 0], left: 5 },
  { count: null, after: sold(12), line: [10, 10, 0], left: -2 },
  { count: null, after: adjustedTo(7), line: [7, 7, 0], left: 7 },
  { before: sold(13), count: null, line: [-3, 0, 3], left: 0 },
  { before: sold(13), count: null, after: adjustedTo(4), line: [4, 4, 0], left: 4 },
  { before: sold(2), count: 10, line: [8, 10, 2], left: 10 },
  { count: 9, after: sold(2), line: [10, 9, -1], left: 7 },
  { count: 2, after: sold(3), line: [10, 2, -8], left: -1 },
  { count: 11, after: received(5), line: [10, 11, 1], left: 16 },
  { count: 8, after: adjustedTo(8), line: [8, 8, 0], left: 8 },
])(
  'a shop that trades: $before, counted $count, $after',
  async ({ before, count: counted, after, line, left }) => {
    // `line` holds the expected quantity, the count and the variance, `left` the balance at the
    // end. Counting 2 of 10 and then selling 3 gives a line of 10, 2, -8 and a balance of 7 - 8 =
    // -1. After 13 sales the proposal is -3, but confirming it counts 0, so 3 are added.
    const { apples, bread, cake, complete, count, db, request, stocktake } = await openShopToCount()
    async function trade({ sold, received, adjustedTo }: Trade = {}) {
      if (sold) sell(db, apples, sold)
      if (received) await request('inventory:receive', { productId: apples, quantity: received })
      if (adjustedTo) await request('inventory:adjust', { productId: apples, quantity: adjustedTo })
    }
    await trade(before)
    const { lines } = await request('inventory:stocktake:get', stocktake.id)
    // Before it is counted, an open line proposes the stock of this moment and not that of the
    // start.
    expect(lines[0]).toMatchObject({ expectedQty: standingOf(db, apples).balance, countedQty: null })
    await count(apples, counted)
    // An adjustment after the count moves the line along, unlike a sale or a receipt: with 8
    // counted of 10 and the stock then adjusted to 8, the line reads 8, 8, 0 and nothing more is
    // taken off.
    await trade(after)
    await count(bread, null)
    await count(cake, null)
    const completed = await complete()
    const [{ expectedQty, countedQty, variance } = {}] = completed.lines
    expect([expectedQty, countedQty, variance]).toEqual(line)
    expect(standingOf(db, apples).balance).toBe(left)

    // what the stocktake and its report say is what was booked
    const { items } = await request('inventory:movements:list', { type: 'stocktake', productId: apples })
    // A variance of 0 books no movement, so the list is then empty.
    expect(items.map(({ quantityDelta }) => quantityDelta)).toEqual(variance ? [variance] : [])
    const day = { from: '2000-01-01T00:00:00Z', to: '2100-01-01T00:00:00Z' }
    const { rows } = await request('reports:stocktaking', day)
    // Units are added without their sign, so -8 apples and 3 cakes make 11.
    expect(rows[0]?.varianceUnits).toBe(Math.abs(variance ?? 0) + 3) // the cake was sold beyond its stock
  },
)

test('a count that is saved late is compared with the stock of the moment when it was made', async () => {
  using clock = testClock()
  const { apples, db, request, stocktake } = await openShopToCount()
  sell(db, apples, 1)
  await clock.advance(60_000)
  sell(db, apples, 2)
  await request('inventory:adjust', { productId: apples, quantity: 6 })
  // The count falls between the two sales, when 10 - 1 = 9 stood in the books. The adjustment from
  // 7 to 6 has already taken off the missing one, so the count is compared with 6 + 2 = 8 and
  // nothing is left to correct.
  const { lines } = await request('inventory:stocktake:update-line', {
    stocktakeId: stocktake.id,
    productId: apples,
    countedQty: 8, // one of nine was missing, as the adjustment has found since
    countedMsAgo: 30_000,
  })
  expect(lines[0]).toMatchObject({ expectedQty: 8, countedQty: 8, variance: 0 })
})

test('of two people who count at once, one who only passes a line leaves the count of the other', async () => {
  const { apples, count, db } = await openShopToCount()
  await count(apples, 7)
  sell(db, apples, 1)
  // Null finds the line already counted and changes nothing; the sale after the count doesn't
  // alter it either.
  const { lines } = await count(apples, null)
  expect(lines[0]).toMatchObject({ expectedQty: 10, countedQty: 7, variance: -3 })
})

test('a difference found by two stocktakes is corrected once', async () => {
  const { apples, bread, cake, complete, count, db, request } = await openShopToCount()
  const other = await request('inventory:stocktake:start', { label: 'Other' })
  for (const id of [undefined, other.id]) {
    await count(apples, 8, id)
    await count(bread, 3, id)
    await count(cake, 0, id)
  }
  // Settles the bread for both open stocktakes, so neither takes off another one.
  await request('inventory:adjust', { productId: bread, quantity: 3 })
  sell(db, apples, 1)
  // Takes 2 apples from the 9 left after the sale, which gives 7, and has to shift the count of
  // the stocktake still open. Completing that one then finds no difference; without the shift it
  // would end at 5.
  await request('inventory:stocktake:complete', other.id)
  await complete()
  expect([apples, bread, cake].map(id => standingOf(db, id).balance)).toEqual([7, 3, 0])
})

test('a cancelled count keeps what was counted, and leaves the stock alone', async () => {
  const { apples, count, db, request, stocktake } = await openShopToCount()
  await count(apples, 1)
  const cancelled = await request('inventory:stocktake:cancel', stocktake.id)
  expect(cancelled).toMatchObject({
    status: 'cancelled',
    completedAt: null,
    lines: [{ countedQty: 1 }, {}, {}],
  })
  expect(standingOf(db, apples).balance).toBe(10)
  await expect(request('inventory:stocktake:cancel', stocktake.id)).rejects.toMatchObject(
    refused('Only open stocktakes can be cancelled.'),
  )
  const next = await request('inventory:stocktake:start', { label: 'Next' })
  // The newest comes first, and the cancelled one equals the answer that cancelling gave.
  expect(await request('inventory:stocktake:list')).toEqual([next, cancelled])
  await expect(request('inventory:stocktake:get', 'none')).rejects.toMatchObject(
    refused('The requested stocktake was not found.', 'AUTH_NOT_FOUND'),
  )
  // Counting leaves no entry of its own; the start and the cancellation do.
  const { items } = await request('audit:list', { search: 'stocktake' })
  expect(items.map(item => [item.action, item.newValue])).toEqual([
    ['inventory.stocktake.start', { label: 'Next', lineCount: 3 }],
    ['inventory.stocktake.cancel', { label: 'Spring' }],
    ['inventory.stocktake.start', { label: 'Spring', lineCount: 3 }],
  ])
})

test('a count and the list can be answered without all the lines', async () => {
  const { bread, request, stocktake } = await openShopToCount()
  // One line comes back, though `lineCount` still gives 3. The variance is 6 - 4 = 2.
  const count = { stocktakeId: stocktake.id, productId: bread, countedQty: 6, onlyThisLine: true }
  expect(await request('inventory:stocktake:update-line', count)).toMatchObject({
    lineCount: 3,
    lines: [{ productId: bread, countedQty: 6, variance: 2 }],
  })
  expect(await request('inventory:stocktake:list', { withoutLines: true })).toEqual([
    { ...stocktake, lines: [] },
  ])
})

test('in a shop with more products than a stocktake holds, it says how many are left out', async () => {
  const { db, request } = await openTestShop()
  const first = await createProduct({ request }, { name: 'apples' })
  // Adds 10,003 copies in one statement, the first of them inactive, which makes 10,003 active
  // products with the apples. The names run backwards against the order of insertion, so lines
  // sorted by insertion would fail the check below.
  db.transaction(tx =>
    tx.run(sql`
      WITH RECURSIVE "copy" ("n") AS (SELECT 1 UNION ALL SELECT "n" + 1 FROM "copy" WHERE "n" < 10003)
      INSERT INTO "Product" ("id", "sku", "name", "unitId", "purchasePriceCents", "sellingPriceCents", "taxRateBps",
        "isActive", "createdAt", "updatedAt")
      SELECT 'p' || "n", 'P' || "n", printf('tea %05d', 10004 - "n"), "unitId", 1, 1, 0, "n" > 1, "createdAt", "updatedAt"
      FROM "copy", "Product" WHERE "id" = ${first}`),
  )
  const { id, lines } = await request('inventory:stocktake:start', { label: 'All' })
  // Apples and 'tea 00001' to 'tea 09999' fill the 10,000 lines; 'tea 10000' to 'tea 10002' are
  // left out.
  expect([lines.length, lines.at(-1)?.productName]).toEqual([10_000, 'tea 09999'])
  await createProduct({ request }, { name: 'zest' })
  // The product made since changes neither number, as the lines and the left-out count were stored
  // at the start.
  expect(await request('inventory:stocktake:get', id)).toMatchObject({ lineCount: 10_000, leftOutCount: 3 })

  // the stock list and the alerts have no such limit, and read these products in several slices
  expect(await request('inventory:alerts')).toMatchObject({ outOfStockCount: 10_004 })
  // Page 5002 with 2 a page skips 10,002 products, which leaves the last two of 10,004.
  expect(await request('inventory:list', { status: 'out', page: 5002, pageSize: 2 })).toMatchObject({
    total: 10_004,
    items: [{ name: 'tea 10002' }, { name: 'zest' }],
  })
})

test('changing a stocktake needs the permission to read stock', async () => {
  const { apples, count, db, request, signIn, stocktake } = await openShopToCount()
  const { id: roleId } = await request('roles:create', {
    key: 'counter',
    name: 'Counter',
    description: 'Counts',
  })
  // The role may do stocktakes but is not given the permission to read stock, which is what the
  // two refusals come from.
  await request('roles:permissions:update', { roleId, permissionKeys: ['auth.login', 'inventory.stocktake'] })
  await employ(db, { helper: 'counter' })
  await signIn('helper')
  const forbidden = { code: 'AUTH_FORBIDDEN' }
  await expect(count(apples, 1)).rejects.toMatchObject(forbidden)
  await expect(request('inventory:stocktake:cancel', stocktake.id)).rejects.toMatchObject(forbidden)
  await signIn('owner')
  // Equal to the answer from the start, so neither refused request has changed the stocktake.
  expect(await request('inventory:stocktake:get', stocktake.id)).toEqual(stocktake)
})
