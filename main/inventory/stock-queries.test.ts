/*
 * Checks what the stock queries report about one shop whose seven products each stand for a
 * different situation. `openStockedShop` builds it anew for each test: through receipts, one
 * direct update for damage and one sale below zero. The tests then ask for the list, the alerts,
 * the valuation, the movements and the expired goods, and some change a row in between to see the
 * answer follow.
 */
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { sell } from './test-stock.ts'

const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString()

async function openStockedShop() {
  const shop = await openTestShop()
  const { db, request } = shop
  const create = (name: string) =>
    createProduct(shop, { name, sku: `${name}-1`, minStock: 5, purchasePrice: 2 })
  const ids = {
    apples: await create('apples'),
    Bread: await create('Bread'),
    cake: await create('cake'),
    Dates: await create('Dates'),
    eggs: await create('eggs'),
    Figs: await create('Figs'),
    ghee: await create('ghee'),
  }
  // Left out, `days` sends no expiry date; a negative number gives goods that are already past
  // theirs.
  const receive = (productId: string, quantity: number, days?: number) =>
    request('inventory:receive', { productId, quantity, expiresAt: days && inDays(days) })
  await receive(ids.apples, 5)
  await receive(ids.Bread, 6)
  await receive(ids.Dates, 3, -1)
  // The two batches lie on either side of the warning period: only the 4 pieces due in 29 days
  // count as expiring soon.
  await receive(ids.eggs, 4, 29)
  await receive(ids.eggs, 4, 31)
  await receive(ids.Figs, 2, -1)
  await receive(ids.Figs, 7, 5)
  // Damages both batches of figs, 9 pieces, of which 2 are past their date as well.
  db.transaction(tx => {
    tx.run(sql`UPDATE "ProductBatch" SET "condition" = 'damaged' WHERE "productId" = ${ids.Figs}`)
  })
  sell(db, ids.ghee, 2)
  return { ...shop, ids }
}

test('the stock status of a product follows from its balance and its batches', async () => {
  const { db, ids, request } = await openStockedShop()
  const found = async (query: object) => {
    const { items, total } = await request('inventory:list', query)
    return [total, ...items.map(({ name, status }) => `${name} ${status}`)]
  }
  // With a minimum of 5, the 5 apples are low and the 6 of bread are ok. The order by name ignores
  // case.
  const everything = [
    'apples low',
    'Bread ok',
    'cake out',
    'Dates expired',
    'eggs ok',
    'Figs expired',
    'ghee out',
  ]
  expect(await found({})).toEqual([7, ...everything])
  expect(await found({ status: 'low' })).toEqual([1, 'apples low'])
  expect(await found({ status: 'out' })).toEqual([2, 'cake out', 'ghee out'])
  expect(await found({ status: 'expired' })).toEqual([2, 'Dates expired', 'Figs expired'])
  // A product can match a filter without having it as its status: eggs are ok but partly expiring,
  // and figs show as expired, which outranks damaged.
  expect(await found({ status: 'expiring' })).toEqual([2, 'eggs ok', 'Figs expired'])
  expect(await found({ status: 'damaged' })).toEqual([1, 'Figs expired'])
  // The search ignores case and the spaces around it, and finds "ea" inside Bread.
  expect(await found({ search: ' EA ', pageSize: 1 })).toEqual([1, 'Bread ok'])
  // The last page holds the seventh product alone, while the total still counts all seven.
  expect(await found({ page: 4, pageSize: 2 })).toEqual([7, 'ghee out'])
  expect(await found({ productId: ids.apples })).toEqual([1, 'apples low'])

  // Figs have no nearest expiry, because only good batches are considered and both of theirs are
  // damaged.
  const { items } = await request('inventory:list', { status: 'expiring' })
  expect(items).toMatchObject([
    {
      quantityOnHand: 8,
      purchasePrice: 2,
      valuation: 16,
      category: null,
      damagedQuantity: 0,
      expiringSoonQuantity: 4,
    },
    { nearestExpiry: null, damagedQuantity: 9, expiredQuantity: 2, expiringSoonQuantity: 7 },
  ])
  // Only the day is compared, as the clock has moved on since the receipt.
  expect(items[0]?.nearestExpiry?.slice(0, 10)).toBe(inDays(29).slice(0, 10))

  const counts = {
    lowStockCount: 1,
    outOfStockCount: 2,
    expiredCount: 2,
    damagedCount: 1,
    expiringSoonCount: 2,
  }
  // The balances add up to 5 + 6 + 0 + 3 + 8 + 9 - 2 = 29 pieces, at 2.00 each.
  expect(await request('inventory:alerts')).toEqual({ ...counts, totalValuation: 58, missingCostItems: 0 })
  // The apples' cost now covers 4 pieces against a balance of 5, so their value is unknown. One
  // unknown value makes the total null rather than too low. Bread, no longer active, drops out of
  // the count.
  db.transaction(tx => {
    tx.run(sql`UPDATE "ProductCostState" SET "quantity" = 4 WHERE "productId" = ${ids.apples}`)
    tx.run(sql`UPDATE "Product" SET "isActive" = 0 WHERE "id" = ${ids.Bread}`)
  })
  expect(await request('inventory:valuation')).toEqual({
    totalValuation: null,
    missingCostItems: 1,
    itemCount: 6,
  })
})

test('movements are listed newest first with who made them', async () => {
  const { ids, request } = await openStockedShop()
  const listed = async (query: object) => {
    const { items, total } = await request('inventory:movements:list', query)
    return [total, ...items.map(({ productName, quantityDelta }) => `${productName} ${quantityDelta}`)]
  }
  // Seven receipts and one sale make 8 movements; the page size limits the rows, not the total.
  expect(await listed({ pageSize: 3 })).toEqual([8, 'ghee -2', 'Figs 7', 'Figs 2'])
  expect(await listed({ search: ' fig' })).toEqual([2, 'Figs 7', 'Figs 2'])
  expect(await listed({ type: 'sale' })).toEqual([1, 'ghee -2'])
  expect(await listed({ type: 'sold' })).toEqual([0])
  const { items } = await request('inventory:movements:list', { productId: ids.apples })
  expect(items).toMatchObject([
    {
      productSku: 'apples-1',
      type: 'receive',
      unitCost: 2,
      condition: 'good',
      actor: { displayName: 'owner' },
    },
  ])
})

test('goods are all expired when no sellable unit is fresh', async () => {
  const { db, ids, request } = await openStockedShop()
  const all = Object.values(ids)
  // All 3 dates are past their day. Figs are not reported, though none of them is good, and
  // neither are products without stock.
  expect(await request('inventory:expired-only', all)).toEqual([ids.Dates])
  expect(await request('inventory:expired-only', [])).toEqual([])
  // a unit in no batch counts as good
  db.transaction(tx => {
    // The batch holds 3 pieces, so a balance of 4 leaves one outside it, which is enough to clear
    // the product.
    tx.run(sql`UPDATE "StockBalance" SET "quantityOnHand" = 4 WHERE "productId" = ${ids.Dates}`)
  })
  expect(await request('inventory:expired-only', all)).toEqual([])
})
