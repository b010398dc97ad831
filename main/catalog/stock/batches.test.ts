/*
 * Checks how units leave and enter a product's batches, and how batches that exceed the balance
 * are trimmed. The helper `stocked` sets up a fresh product with a balance and batches, `after`
 * lowers or raises that balance and runs one batch function in the same transaction, and
 * `batchesOf` reads back what is left. Most tests share one shop, which works because each case
 * has its own product. A balance above the sum of the batches means that some units are in no
 * batch.
 */
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import type { Tx } from '#main/runtime/index.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { changeBalance } from './balance.ts'
import { consumeAnyBatchesTx, consumeBatchesTx, consumeForSaleTx, restoreFromReturnTx } from './batches.ts'
import { reconcileBatchesOnce } from './reconcile-batches.ts'

/**
 * Passed as `now`, so results don't depend on the clock. Dates before it are expired; a batch
 * dated exactly 2027-02-01 is still fresh.
 */
const NOW = '2027-02-01T00:00:00.000Z'

const shop = await openTestShop()

/**
 * No expiry or null means undated, and a missing condition means 'good'.
 */
type Batch = [quantity: number, expiry?: string | null, condition?: string]

/** A product with batches in the order in which they came, all at the same moment. */
async function stocked(balance: number, batches: readonly Batch[], { db, request } = shop) {
  const productId = await createProduct({ request })
  db.transaction(tx => {
    changeBalance(tx, productId, balance)
    // `receivedAt` is the same for all, so between equal expiry dates only the order of insertion
    // decides.
    for (const [index, [quantity, expiry, condition]] of batches.entries())
      tx.run(sql`
        INSERT INTO "ProductBatch" ("id", "productId", "quantityOnHand", "expiresAt", "condition", "receivedAt")
        VALUES (${`${productId}-${index}`}, ${productId}, ${quantity}, ${expiry ? `${expiry}T00:00:00.000Z` : null},
          ${condition ?? 'good'}, ${NOW})`)
  })
  return productId
}

/**
 * Ordered by `seq`, so the quantities line up with the batches passed to `stocked`, and a batch
 * created later comes last.
 */
const batchesOf = (productId: string, { db } = shop) =>
  db
    .all<{ quantity: number }>(
      sql`SELECT "quantityOnHand" AS "quantity" FROM "ProductBatch" WHERE "productId" = ${productId} ORDER BY "seq"`,
    )
    .map(({ quantity }) => quantity)

async function after(
  balance: number,
  batches: readonly Batch[],
  delta: number,
  change: (tx: Tx, id: string) => void,
) {
  const productId = await stocked(balance, batches)
  shop.db.transaction(tx => {
    // The balance must change first: the batch functions add the lowered quantity back to it to
    // work out how many units were in no batch.
    changeBalance(tx, productId, delta)
    change(tx, productId)
  })
  return batchesOf(productId)
}

const MARCH: Batch = [5, '2027-03-01']
const APRIL: Batch = [10, '2027-04-01']
const STALE: Batch = [3, '2027-01-01']

// The numbers are the balance, the quantity sold and what each batch keeps. With a balance of 8
// and batches of 3 expired and 1 fresh, a sale of 5 takes the fresh unit, then counts 8 - 4 = 4
// loose ones, so the expired batch keeps its 3.
test.each<[string, number, Batch[], number, number[]]>([
  ['the earliest expiry first', 18, [APRIL, STALE, MARCH], 10, [5, 3, 0]],
  [
    'expired goods when the fresh ones are gone, and no more than there are',
    18,
    [APRIL, STALE, MARCH],
    20,
    [0, 0, 0],
  ],
  [
    'of equal dates the one that came first, and undated ones last',
    9,
    [[3], [3, '2027-03-01'], [3, '2027-03-01']],
    4,
    [3, 0, 2],
  ],
  ['units of no batch before expired ones', 8, [STALE, [1]], 5, [3, 0]],
  [
    'never damaged goods',
    6,
    [
      [2, null, 'damaged'],
      [2, '2028-01-01', 'expired'],
    ],
    6,
    [2, 0],
  ],
  ['a batch until its last moment as fresh', 4, [[2], [2, '2027-02-01']], 2, [2, 0]],
])('a sale takes %s', async (_, balance, batches, quantity, left) => {
  expect(
    await after(balance, batches, -quantity, (tx, id) => consumeForSaleTx(tx, id, quantity, NOW)),
  ).toEqual(left)
})

// Receipt times are equal here, so the newest batch is the one inserted last. The third case ends
// with one batch more than it began with.
test.each<[string, Batch[], number[]]>([
  ['the newest good batch, even an empty one', [[4, '2027-03-01'], [0], [2, null, 'damaged']], [4, 3, 2]],
  ['an older one where the newest is past its date', [[4, '2027-03-01'], STALE], [7, 3]],
  ['a new one where all are', [STALE, [1, null, 'expired']], [3, 1, 3]],
])('returned goods go to %s', async (_, batches, left) => {
  expect(await after(0, batches, 3, (tx, id) => restoreFromReturnTx(tx, id, 3, NOW))).toEqual(left)
})

const isGood = ({ condition }: { condition: string }) => condition === 'good'

// Null stands for a refusal. In the last case 3 units come from the good batch and 2 are missing,
// but only 5 - 4 = 1 is loose.
test.each<[string, number, Batch[], number, number[] | null]>([
  ['takes expired goods before fresh ones', 8, [MARCH, STALE], 4, [4, 0]],
  ['takes units of no batch last', 10, [MARCH], 9, [0]],
  ['refuses when only other kinds are left', 5, [[3], [2, null, 'damaged']], 5, null],
  ['refuses beyond units of no batch', 5, [[3], [1, null, 'damaged']], 5, null],
])('taking good units %s', async (_, balance, batches, quantity, left) => {
  // Not awaited yet, because the same promise is checked for a result or for a rejection below.
  const taken = after(balance, batches, -quantity, (tx, id) => consumeBatchesTx(tx, id, quantity, isGood))
  if (left) expect(await taken).toEqual(left)
  else await expect(taken).rejects.toThrow('Insufficient batch stock for this operation.')
})

test('lost units are taken from batches of any condition, until these are empty', async () => {
  const batches: Batch[] = [[2], [2, '2027-03-01', 'damaged'], [2, '2027-04-01']]
  expect(await after(6, batches, -3, (tx, id) => consumeAnyBatchesTx(tx, id, 3))).toEqual([2, 0, 1])
  // Only 6 units exist; the other 3 are dropped without a refusal.
  expect(await after(6, batches, -9, (tx, id) => consumeAnyBatchesTx(tx, id, 9))).toEqual([0, 0, 0])
})

test('batches that hold more than the stock are trimmed, once', async () => {
  // Needs a shop of its own: the reconciliation takes the whole database, so leftovers of other
  // tests would change its count.
  const old = await openTestShop()
  const tea = await stocked(
    4,
    [
      [3, '2027-01-01'],
      [5, '2027-02-01'],
      [2, '2026-12-01', 'damaged'],
    ],
    old,
  )
  const oversold = await stocked(-3, [[1], [2, null, 'damaged']], old)
  const fitting = await stocked(5, [[5]], old)
  const left = () => [tea, oversold, fitting].map(id => batchesOf(id, old))
  // Tea holds 10 units against a balance of 4 and loses 6; the oversold product loses all 3, even
  // the damaged ones. That makes 9.
  expect(reconcileBatchesOnce(old.db)).toBe(9)
  expect(left()).toEqual([[0, 2, 2], [0, 0], [5]])
  // The batch of 5 now exceeds the balance of 3, yet a second run must leave it alone.
  old.db.transaction(tx => changeBalance(tx, fitting, -2))
  expect(reconcileBatchesOnce(old.db)).toBe(0)
  expect(left()).toEqual([[0, 2, 2], [0, 0], [5]])
})
