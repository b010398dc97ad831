/*
 * Builds a small shop by the same recipe as the big one, then checks it with a single query.
 * Counts show that each part of the recipe ran, and two differences must come out as zero.
 */
import { join } from 'node:path'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { openDatabase } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { buildShop } from './build-shop.ts'

test('the recipe of the big shop still runs, and its stock and debts add up', async () => {
  const file = join(temporaryFolder(), 'shop.db')
  await buildShop(file, { products: 60, customers: 40, days: 7, sales: 600 })
  const db = openDatabase(file)
  // Seven days with two shifts each give the 14 closed shifts. The debts add up when balances plus
  // payments equal the credit sales less their returns: 1000 cents sold, 200 returned and 300 paid
  // leave a balance of 500, and 500 + 300 - 800 is 0.
  const facts = db.get(sql`SELECT
    (SELECT count(*) FROM "Sale" WHERE "kind" = 'sale') AS "sales",
    (SELECT count(DISTINCT date("completedAt", 'localtime')) FROM "Sale") AS "days",
    (SELECT count(*) FROM "Shift" WHERE "status" = 'closed') AS "closedShifts",
    (SELECT count(*) > 0 FROM "Sale" WHERE "kind" = 'return') AS "hasReturns",
    (SELECT count(*) > 0 FROM "CustomerPayment") AS "hasPayments",
    (SELECT total("quantityOnHand") FROM "StockBalance")
      - (SELECT total("quantityDelta") FROM "InventoryMovement") AS "unexplainedUnits",
    (SELECT total("balanceCents") FROM "Customer") + (SELECT total("amountCents") FROM "CustomerPayment") - (
      SELECT total(iif("kind" = 'return', -"amountCents", "amountCents"))
      FROM "Payment" JOIN "Sale" ON "Sale"."id" = "saleId" WHERE "method" = 'credit'
    ) AS "unexplainedDebtCents"`)
  // Closed before the check, so that a failed expectation leaves no open connection.
  db.close()
  expect(facts).toEqual({
    sales: 600,
    days: 7,
    closedShifts: 14,
    hasReturns: 1,
    hasPayments: 1,
    unexplainedUnits: 0,
    unexplainedDebtCents: 0,
  })
})
