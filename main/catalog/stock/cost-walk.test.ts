/*
 * Checks on a real database where the valuation of stock movements starts and what it writes.
 * Movements are made through `changeStock`, `recordInitialStockTx` or plain SQL, and the tests
 * then compare the movement values and the cost state per product. Each test opens its own shop,
 * because the valuation cursor is a setting shared by all products.
 */
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { SettingsRepository } from '#main/runtime/index.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { changeBalance } from './balance.ts'
import { changeStock } from './change-stock.ts'
import { writeCostState } from './cost-state.ts'
import { syncInventoryCostsTx } from './cost-walk.ts'
import { recordInitialStockTx } from './initial-stock.ts'
import type { NewMovement } from './record-movement.ts'

type Shop = Awaited<ReturnType<typeof openTestShop>>

/**
 * The callback is empty because these products have no batches.
 */
const change = ({ db }: Shop, movement: Pick<NewMovement, 'productId' | 'type' | 'quantityDelta'>) =>
  db.transaction(tx => changeStock(tx, { actorUserId: null, ...movement }, () => {}))

/**
 * Gives undefined while the product has no cost state.
 */
const costOf = ({ db }: Shop, productId: string) =>
  db.get(sql`SELECT "quantity", "valueCents" FROM "ProductCostState" WHERE "productId" = ${productId}`)

const valuesOf = ({ db }: Shop) =>
  db
    .all<{ value: number | null }>(
      sql`SELECT "valueCents" AS "value" FROM "InventoryMovement" ORDER BY "seq"`,
    )
    .map(({ value }) => value)

/** A movement without a value, as in databases from before stock valuation. */
const insertOldMovement = ({ db }: Shop, productId: string, quantityDelta: number) =>
  db.transaction(tx => {
    // The id is built from the delta, so use each delta only once per shop. Plain SQL bypasses the
    // valuation, which leaves the value null.
    tx.run(sql`
      INSERT INTO "InventoryMovement" ("id", "productId", "type", "quantityDelta", "createdAt")
      VALUES (${`old${quantityDelta}`}, ${productId}, 'sale', ${quantityDelta}, '2026-01-01T00:00:00.000Z')`)
  })

test('the first change of stock values all that is there at its purchase price, once', async () => {
  const shop = await openTestShop()
  const tea = await createProduct(shop, { purchasePrice: 2.5 })
  const rice = await createProduct(shop, { purchasePrice: 4 })
  const soap = await createProduct(shop, { purchasePrice: 1 })
  shop.db.transaction(tx => {
    changeBalance(tx, tea, 10)
    changeBalance(tx, rice, -3)
    changeBalance(tx, soap, 5)
    // The state has the same quantity as the balance, so the baseline keeps its 333 instead of 5 ×
    // 100.
    writeCostState(tx, soap, { quantity: 5, valueCents: 333 })
  })
  insertOldMovement(shop, tea, -1)

  // The balance is already 6 when the baseline is written. It adds the pending 4 back and values
  // 10 units at 250, which gives 2500; the movement then takes out 1000.
  change(shop, { productId: tea, type: 'issue', quantityDelta: -4 })
  change(shop, { productId: tea, type: 'issue', quantityDelta: -1 })
  // The old movement lies at the cursor, so it is never valued.
  expect(valuesOf(shop)).toEqual([null, -1000, -250])
  expect([tea, rice, soap].map(id => costOf(shop, id))).toEqual([
    { quantity: 5, valueCents: 1250 },
    { quantity: -3, valueCents: -1200 },
    { quantity: 5, valueCents: 333 },
  ])
  const trail = shop.db.all(
    sql`SELECT "newValueJson" FROM "AuditLog" WHERE "action" = 'inventory.cost-baseline'`,
  )
  // One entry shows that the second change wrote no new baseline.
  expect(trail).toEqual([
    { newValueJson: expect.stringContaining('"cursor":1,"products":3,"basis":"existing-book-cost"') },
  ])
})

test('where the ledger has valued the stock, valuation continues from its cursor', async () => {
  const shop = await openTestShop()
  const tea = await createProduct(shop, { purchasePrice: 9 })
  insertOldMovement(shop, tea, 10)
  insertOldMovement(shop, tea, -2)
  shop.db.transaction(tx => {
    changeBalance(tx, tea, 8)
    writeCostState(tx, tea, { quantity: 10, valueCents: 1000 })
    // The cursor says that the first movement is already in the state of 10 units for 1000. Only
    // the second is valued, at the average of 100 and not at the purchase price of 900.
    new SettingsRepository(tx).set(tx, 'accounting.movementCursor', '1')
  })
  shop.db.transaction(tx => syncInventoryCostsTx(tx))
  expect(valuesOf(shop)).toEqual([null, -200])
  expect(costOf(shop, tea)).toEqual({ quantity: 8, valueCents: 800 })
})

test('opening stock is valued, and writes no stock event beside the product event', async () => {
  const shop = await openTestShop()
  const tea = await createProduct(shop)
  const set = (before: number, after: number) =>
    shop.db.transaction(tx => {
      // The balance goes first, as the baseline subtracts the new movement from it.
      changeBalance(tx, tea, after - before)
      recordInitialStockTx(tx, { productId: tea, before, after, unitCostCents: 150, actorUserId: null })
    })
  set(0, 0)
  // A delta of 0 writes no movement, so no valuation runs either.
  expect(costOf(shop, tea)).toBeUndefined()
  set(0, 4)
  set(4, 1)
  // 4 units at 150 come in; the 3 that leave have no unit cost and take the average.
  expect(valuesOf(shop)).toEqual([600, -450])
  expect(shop.db.all(sql`SELECT "id" FROM "SyncEvent" WHERE "entityType" = 'stock'`)).toEqual([])
})
