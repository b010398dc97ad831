/*
 * Takes one product through receipts, issues, adjustments, a write-off, a stocktake, an
 * overselling, a purchase and a return, and checks its figures after each change. The steps build
 * on one another, so an expected figure depends on the order of those above it. At the end the
 * stock events are compared as one list.
 */
import { expect, test } from 'vitest'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier } from '#main/testing/test-purchase.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { sell, standingOf, stockEvents, takeBack } from './test-stock.ts'

test('balance, batches, movements and value stay in step from the first unit to the last', async () => {
  const shop = await openTestShop()
  const { db, request } = shop
  const productId = await createProduct(shop, { purchasePrice: 2.5, initialStock: 10 })
  const stands = (balance: number, batches: number[], valueCents: number) =>
    expect(standingOf(db, productId)).toMatchObject({
      balance,
      moved: balance,
      costed: balance,
      batches,
      valueCents,
      movedCents: valueCents,
    })
  const count = async (countedQty: number) => {
    const { id: stocktakeId } = await request('inventory:stocktake:start', { label: 'Spring' })
    await request('inventory:stocktake:update-line', { stocktakeId, productId, countedQty })
    await request('inventory:stocktake:complete', stocktakeId)
  }

  stands(10, [], 2500)
  await request('inventory:receive', { productId, quantity: 10, unitCost: 3.5, expiresAt: '2999-01-01' })
  stands(20, [10], 6000)
  // Without a unit cost the 5 units come in at the purchase price: 6000 + 5 × 250 = 7250.
  await request('inventory:receive', { productId, quantity: 5 })
  stands(25, [10, 5], 7250)
  // Units go out at the average cost: 7250 / 25 = 290, and 13 × 290 = 3770. The first batch is
  // used up and the second gives 2.
  await request('inventory:issue', { productId, quantity: 12 })
  stands(13, [3], 3770)
  await request('inventory:adjust', { productId, quantity: 15 })
  stands(15, [3, 2], 4350)
  await request('inventory:write-off', { productId, quantity: 9, type: 'damage' })
  stands(6, [], 1740)
  await count(7)
  stands(7, [1], 2030)
  sell(db, productId, 9)
  stands(-2, [], -580)
  await request('inventory:receive', { productId, quantity: 1, expiresAt: '2999-01-01' })
  stands(-1, [], -290)
  // One of the 4 units covers the deficit, so 3 stay in the batch, at the new cost of 400 each.
  await buy(shop, await createSupplier(shop), [{ productId, quantity: 4, unitPrice: 4, taxCategory: 'Z' }])
  stands(3, [3], 1200)
  takeBack(db, productId, 1)
  stands(4, [4], 1600)
  await request('inventory:adjust', { productId, quantity: 0 })
  stands(0, [], 0)

  // the opening stock has no event of its own: the product's event carries it
  expect(stockEvents(db).join(', ')).toBe(
    'received 20, received 25, issued 13, adjusted 15, written_off 6, adjusted 7, ' +
      'issued -2, received -1, received 3, received 4, adjusted 0',
  )
})
