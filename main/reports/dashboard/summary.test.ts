/*
 * Trades on both sides of the shop's midnight with several tenders, a return and a debit note, and
 * checks the dashboard against sums worked by hand. The order counts: the clock starts ten minutes
 * before midnight, so the first sale is yesterday's while its return is today's.
 */
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'

test('the day begins at midnight in the shop, and counts what was kept of each tender', async () => {
  // The summary takes its day from the local date, so the zone has to be set before it is asked
  // for.
  inRiyadh()
  using clock = testClock('2027-02-28T20:50:00.000Z') // 23:50
  const shop = await openTestShop()
  const { request } = shop
  const productId = await createProduct(shop, { purchasePrice: 4, sellingPrice: 11.5, initialStock: 99 })
  const { id: customerId } = await request('customers:create', { name: 'Noor' })
  await startShift(shop)
  // 4 × 11.50 with VAT, which is 40.00 net.
  const yesterdays = await sell(shop, [{ productId, quantity: 4 }])
  await clock.advance(30 * 60_000) // 00:20

  // 34.50 paid with 50.00; 23.00 by card and the rest in cash; 11.50 on the account, and 11.50 of which 5.00 is paid
  await sell(shop, [{ productId, quantity: 3 }], { payments: [{ method: 'cash', amount: 50 }] })
  const mixed = [
    { method: 'card', amount: 23 },
    { method: 'cash', amount: 20 },
  ] as const
  const sale = await sell(shop, [{ productId, quantity: 3 }], { payments: [...mixed] })
  await sell(shop, [{ productId }], onAccount(customerId, 11.5))
  await sell(shop, [{ productId }], onAccount(customerId, 6.5, 5))
  await returnGoods(shop, yesterdays, { [productId]: 1 })
  // 1.15 is 1.00 net and 0.15 VAT.
  await writeDebitNote(shop, sale, { [productId]: 1.15 }, { paymentMethod: 'card' })

  const { today, balances, topProducts, topCashiers, salesTrend, ...moments } = await request(
    'dashboard:summary',
    { trendDays: 2 },
  )
  expect(moments).toMatchObject({
    todayFrom: '2027-02-28T21:00:00.000Z',
    todayTo: '2027-02-28T21:20:00.000Z',
  })
  // 3 + 3 + 1 + 1 units were sold today and one came back; 7 units at a cost of 4.00 make 28, and
  // 71 − 28 = 43. Nothing else was spent or earned, so profit is the same.
  expect(today).toEqual({
    saleCount: 4,
    orderCount: 4,
    returnCount: 1,
    // 8 − 1 units at 10.00, and 1.00 of the debit note
    netSales: 71,
    grossProfit: 43,
    profit: 43,
    // 34.50 + 11.50 + 5.00 − 11.50, 23.00 + 1.15, 11.50 + 6.50
    cashSales: 39.5,
    cardSales: 24.15,
    creditSales: 18,
  })
  expect(balances).toEqual({ customerDebt: 18, supplierDebt: 0 })
  expect(topProducts).toMatchObject([{ productId, quantitySold: 7, netRevenue: 71 }])
  expect(topCashiers).toMatchObject([{ cashierName: 'owner', saleCount: 5, netSales: 71 }])
  // The return leaves yesterday's 40.00 as it was and lowers today's figure.
  expect(salesTrend).toEqual([
    { date: '2027-02-28', orderCount: 1, netSales: 40 },
    { date: '2027-03-01', orderCount: 4, netSales: 71 },
  ])
  expect((await request('dashboard:summary')).salesTrend).toHaveLength(7)
})
