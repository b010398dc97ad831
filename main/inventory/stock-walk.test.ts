import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { AuthDomainError } from '#contract/domain-error.ts'
import type { Db } from '#main/runtime/index.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { buyingSteps } from './test-buying-steps.ts'
import { standingOf } from './test-stock.ts'
import { type Move, stockFaults } from './test-stock-faults.ts'
import { stockSteps } from './test-stock-steps.ts'

// a walk that fails shows its seed: put it here to repeat it
const seed = 1 + Math.trunc(Math.random() * 2 ** 30)

test.each([
  ['a shop that counts and corrects', 2000, () => true],
  ['a shop that only trades', 1000, (step: string) => /^(sell|take back|receive|buy)$|supplier/.test(step)],
])(
  `no order of changes breaks the stock or a supplier's account in %s (%i steps, seed ${seed})`,
  async (_, stepCount, isTaken) => {
    const random = randomNumbers(seed)
    const shop = await openTestShop()
    const { db } = shop
    const products: string[] = []
    for (const purchasePrice of [2.5, 0, 9.99]) products.push(await createProduct(shop, { purchasePrice }))
    const allSteps = [...stockSteps(shop, products, random), ...(await buyingSteps(shop, products, random))]
    const steps = allSteps.filter(([name]) => isTaken(name))

    const stocks = products.map(id => ({ id, standing: standingOf(db, id) }))
    const trail: string[] = []
    let seen = 0
    for (let number = 1; number <= stepCount; number++) {
      const [name, step] = pick(random, steps)
      const refusal = await refusalOf(() => step(pick(random, products)))
      const moves = movesAfter(db, seen)
      seen = moves.at(-1)?.seq ?? seen
      trail.push(`${number} ${name}: ${refusal ?? moves.map(move => move.delta)}`)
      for (const stock of stocks) {
        const now = standingOf(db, stock.id)
        const own = moves.filter(move => move.productId === stock.id)
        if (own.length > 0) trail.push(JSON.stringify(now))
        const story = trail.slice(-20).join('\n')
        expect(stockFaults(stock.standing, now, own), story).toEqual([])
        if (refusal) expect(now, story).toEqual(stock.standing)
        stock.standing = now
      }
      expect(moves.filter(move => move.events !== Number(move.type !== 'import'))).toEqual([])
    }

    const sold = soldAndReturned(db)
    expect(sold.filter(({ quantity, moved }) => quantity < 0 || moved !== -quantity)).toEqual([])
    const returnedInFull = sold.filter(({ quantity }) => quantity === 0)
    expect(returnedInFull).not.toEqual([])
    expect(returnedInFull.filter(({ totalCents }) => totalCents !== 0)).toEqual([])

    const bought = boughtAndReturned(db)
    expect(bought.filter(({ quantity, moved }) => quantity < 0 || moved !== quantity)).toEqual([])
    const sentBackInFull = bought.filter(({ quantity }) => quantity === 0)
    expect(sentBackInFull).not.toEqual([])
    expect(
      sentBackInFull.filter(({ totalCents, recoverableCents }) => totalCents || recoverableCents),
    ).toEqual([])
  },
)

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
}

const movesAfter = (db: Db, seq: number): RecordedMove[] =>
  db.all(sql`
    SELECT "seq", "productId", "quantityDelta" AS "delta",
      iif("referenceType" IS 'ProductStockImport', 'import', "type") AS "type",
      (SELECT count(*) FROM "SyncEvent" WHERE "entityId" = "InventoryMovement"."id") AS "events"
    FROM "InventoryMovement" WHERE "seq" > ${seq} ORDER BY "seq"`)

async function refusalOf(step: () => unknown): Promise<string | undefined> {
  try {
    await step()
  } catch (failure) {
    if (failure instanceof AuthDomainError && failure.code === 'VALIDATION_FAILED') return failure.message
    throw failure
  }
}
