/*
 * Runs long random sequences of shop operations and gives the standings before and after each step
 * to `stockFaults`. When a sequence ends, the costs, the accounts, the reports and the sums of
 * sales and purchases with their returns are compared. One seed drives the choice of steps and
 * products, and a trail of the latest entries becomes the failure message. The helpers below the
 * test reopen the shop on the same database, read new movements and tell refused steps from real
 * errors.
 */
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { fromCents, toCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { type Db, isoNow } from '#main/runtime/index.ts'
import { moneySteps } from '#main/testing/money-steps.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, returnToSupplier } from '#main/testing/test-purchase.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { buyingSteps } from './test-buying-steps.ts'
import { standingOf } from './test-stock.ts'
import { costFaults } from './test-stock-costs.ts'
import { type Move, stockFaults } from './test-stock-faults.ts'
import { type Step, stockSteps } from './test-stock-steps.ts'

const DAY_MS = 86_400_000

// a walk that fails shows its seed: put it here to repeat it
const seed = 1 + Math.trunc(Math.random() * 2 ** 30)

// The last entry of a row decides by step name which steps the shop takes. In the trading shop's
// pattern "receive" must be the whole name, while "supplier" may stand anywhere. The pattern
// thereby leaves out "close for the night", so that shop doesn't restart during its walk.
test.each([
  ['a shop that counts and corrects', 2000, () => true],
  ['a shop that only trades', 1000, (step: string) => /^(sell|take back|receive|buy)$|supplier/.test(step)],
  ['a shop that enters no purchases', 500, (step: string) => !/receive|buy|supplier/.test(step)],
])(
  `no order of changes breaks the stock, an account or the books in %s (%i steps, seed ${seed})`,
  async (_, stepCount, isTaken) => {
    const random = randomNumbers(seed)
    using clock = testClock(new Date().toISOString())
    const shop = await openRestartingShop(clock)
    const { db, request } = shop
    const products: string[] = []
    const { id: drinks } = await request('categories:create', { name: 'Drinks' })
    // One product is priced at 0 and has no category, so the walk and the reports meet those cases
    // too.
    for (const [purchasePrice, categoryId] of [
      [2.5, drinks],
      [0, null],
      [9.99, drinks],
    ] as const)
      products.push(await createProduct(shop, { purchasePrice, categoryId }))
    await request('accounting:enable', { openingCash: 500, openingBank: 9000 })
    // entries by hand are up to 40 days old, and the reports leave out those from before the books
    await shop.closeFor(40)
    const allSteps: Step[] = [
      ...stockSteps(shop, products, random),
      ...(await buyingSteps(shop, products, random)),
      ...(await moneySteps(shop, random)),
      ['close for the night', () => shop.closeFor(1 + random(9))],
    ]
    const steps = allSteps.filter(([name]) => isTaken(name))

    const stocks = products.map(id => ({ id, standing: standingOf(db, id) }))
    const trail: string[] = []
    const enteredPrices = new Map<number, number>()
    let seen = 0
    for (let number = 1; number <= stepCount; number++) {
      const [name, step] = pick(random, steps)
      // A refused step still counts towards `stepCount`. It must leave the standings as they were,
      // which is checked below.
      const refusal = await refusalOf(() => step(pick(random, products)))
      const moves = movesAfter(db, seen)
      seen = moves.at(-1)?.seq ?? seen
      // The price is kept as it is after this step, since `movesAfter` reads the product's present
      // price and a later change would hide the one that applied here.
      for (const { seq, enteredPrice } of moves) enteredPrices.set(seq, enteredPrice)
      trail.push(`${number} ${name}: ${refusal ?? moves.map(move => move.delta)}`)
      for (const stock of stocks) {
        // Products the step didn't pick are checked too, with an empty list of moves, so a change
        // that reaches the wrong product shows.
        const now = standingOf(db, stock.id)
        const own = moves.filter(move => move.productId === stock.id)
        if (own.length > 0) trail.push(JSON.stringify(now))
        const story = trail.slice(-20).join('\n')
        expect(stockFaults(stock.standing, now, own), story).toEqual([])
        if (refusal) expect(now, story).toEqual(stock.standing)
        stock.standing = now
      }
      // A move needs exactly one sync event, except an import, which needs none.
      expect(moves.filter(move => move.events !== Number(move.type !== 'import'))).toEqual([])
    }

    // an oversold shop may never have sent a whole purchase back
    const [productId = ''] = products
    await request('inventory:receive', { productId, quantity: 5000, unitCost: 2 })
    // The whole purchase goes back, so `sentBackInFull` has at least this one case.
    const purchase = await buy(shop, await createSupplier(shop), [{ productId, quantity: 3 }])
    await returnToSupplier(shop, purchase, { [productId]: 3 })

    expect(costFaults(db, enteredPrices)).toEqual([])
    expect(await request('accounting:reconcile')).toMatchObject({ failed: 0 })
    expect(await request('accounting:integrity')).toMatchObject({
      healthy: true,
      checks: Array(6).fill({ ok: true }),
    })
    await expectReportsToAgree(shop)

    // A row nets one product of one sale with its returns: 3 sold and 1 returned give a quantity
    // of 2 and movements of -3 + 1 = -2, so `moved` must be the negative of the quantity.
    const sold = soldAndReturned(db)
    expect(sold.filter(({ quantity, moved }) => quantity < 0 || moved !== -quantity)).toEqual([])
    const returnedInFull = sold.filter(({ quantity }) => quantity === 0)
    // Without a full return in the walk the next check would pass on an empty list.
    expect(returnedInFull).not.toEqual([])
    // Refunds must add up to the price to the cent. A line of 1000 cents for 3 units, returned one
    // by one, could come back as 333, 333 and 334.
    expect(returnedInFull.filter(({ totalCents }) => totalCents !== 0)).toEqual([])

    // A purchase adds stock, so here `moved` has the same sign as the quantity kept.
    const bought = boughtAndReturned(db)
    expect(bought.filter(({ quantity, moved }) => quantity < 0 || moved !== quantity)).toEqual([])
    const sentBackInFull = bought.filter(({ quantity }) => quantity === 0)
    expect(sentBackInFull).not.toEqual([])
    expect(
      sentBackInFull.filter(({ totalCents, recoverableCents }) => totalCents || recoverableCents),
    ).toEqual([])
  },
)

/** A shop that can be closed for some days, and then goes on in a new process. */
async function openRestartingShop(clock: ReturnType<typeof testClock>) {
  const first = await openTestShop()
  let open = first
  async function closeFor(days: number): Promise<void> {
    // The jobs of the old process stop before the clock moves, so that they don't work through the
    // days that pass.
    await open.jobs.stop()
    await clock.advance(days * DAY_MS)
    open = await openTestShop({ db: first.db, userDataFolder: first.userDataFolder })
  }
  // Looks up `open` at each call, so a `request` taken out of the shop before a restart reaches
  // the shop opened after it.
  const request: typeof first.request = (channel, payload) => open.request(channel, payload)
  return { ...first, request, closeFor }
}

/** However the sales are sorted, they come to what the books say; so do profit and tax. */
async function expectReportsToAgree({ request }: Pick<Awaited<ReturnType<typeof openTestShop>>, 'request'>) {
  const always = { from: '2000-01-01T00:00:00Z', to: isoNow() }
  const days = await request('reports:daily-sales', always)
  const profit = await request('reports:profit', always)
  const books = await request('accounting:income-statement', {})
  const netSales = (row: { netSales: number }) => toCents(row.netSales)
  const netRevenue = (row: { netRevenue: number }) => toCents(row.netRevenue)
  // The sums are taken in whole cents, because adding decimal amounts could miss by a rounding
  // error. Six ways of grouping must give one revenue.
  expect([
    sumOf(days.rows, netSales),
    sumOf((await request('reports:monthly-sales', always)).rows, netSales),
    sumOf((await request('reports:sales-by-cashier', always)).rows, netSales),
    sumOf((await request('reports:sales-by-product', always)).rows, netRevenue),
    sumOf((await request('reports:sales-by-category', always)).rows, netRevenue),
    sumOf(profit.rows, row => toCents(row.revenue)),
  ]).toEqual(Array(6).fill(books.salesRevenueCents))
  expect(profit).toMatchObject({
    missingCostLines: 0,
    reconciliationDifference: 0,
    totalCost: fromCents(books.cogsCents),
    netIncome: fromCents(books.netProfitCents),
  })
  expect((await request('reports:tax', always)).salesTax).toBe(days.totals.tax)
}

/** What the customer has kept of each product of each sale, and what its documents did to the stock. */
const soldAndReturned = (db: Db) =>
  db.all<{ quantity: number; totalCents: number; moved: number }>(sql`
    SELECT sum("quantity") AS "quantity", sum("cents") AS "totalCents", sum("moved") AS "moved"
    FROM "Sale" JOIN (
      SELECT "saleId", "productId", iif("kind" = 'return', -1, 1) * "quantity" AS "quantity",
        iif("kind" = 'return', -1, 1) * "lineTotalCents" AS "cents", 0 AS "moved"
      FROM "SaleLineItem" JOIN "Sale" ON "Sale"."id" = "saleId"
      UNION ALL
      SELECT "referenceId", "productId", 0, 0, "quantityDelta" FROM "InventoryMovement"
    ) ON "Sale"."id" = "saleId"
    WHERE "kind" <> 'debit'
    GROUP BY ifnull("originalSaleId", "saleId"), "productId"`)

/** The same for purchases: what the shop has kept of each product. */
const boughtAndReturned = (db: Db) =>
  db.all<{ quantity: number; totalCents: number; recoverableCents: number; moved: number }>(sql`
    SELECT sum("sign" * "quantity") AS "quantity", sum("sign" * "lineTotalCents") AS "totalCents",
      sum("sign" * "recoverableTaxCents") AS "recoverableCents", sum("moved") AS "moved"
    FROM (
      SELECT "id", ifnull("originalPurchaseId", "id") AS "originalId", iif("kind" = 'return', -1, 1) AS "sign"
      FROM "Purchase"
    ) JOIN (
      SELECT "purchaseId", "productId", "quantity", "lineTotalCents", "recoverableTaxCents", 0 AS "moved"
      FROM "PurchaseLineItem"
      UNION ALL
      SELECT "referenceId", "productId", 0, 0, 0, "quantityDelta" FROM "InventoryMovement"
    ) ON "id" = "purchaseId"
    GROUP BY "originalId", "productId"`)

interface RecordedMove extends Move {
  readonly seq: number
  readonly productId: string
  readonly events: number
  /** The product's purchase price; 0 where none was entered. */
  readonly enteredPrice: number
}

/**
 * Sorted by `seq`, as the caller takes the last row for the newest. The event count and the price
 * are read now, not as they were at the move.
 */
const movesAfter = (db: Db, seq: number): RecordedMove[] =>
  db.all(sql`
    SELECT "seq", "productId", "quantityDelta" AS "delta",
      iif("referenceType" IS 'ProductStockImport', 'import', "type") AS "type",
      (SELECT count(*) FROM "SyncEvent" WHERE "entityId" = "InventoryMovement"."id") AS "events",
      (SELECT "hasPurchasePrice" * "purchasePriceCents" FROM "Product" WHERE "id" = "productId") AS "enteredPrice"
    FROM "InventoryMovement" WHERE "seq" > ${seq} ORDER BY "seq"`)

async function refusalOf(step: () => unknown): Promise<string | undefined> {
  try {
    await step()
  } catch (failure) {
    // Only a failed validation is an expected answer to a random step. Anything else, such as a
    // broken constraint, goes on to fail the test.
    if (failure instanceof AuthDomainError && failure.code === 'VALIDATION_FAILED') return failure.message
    throw failure
  }
}
