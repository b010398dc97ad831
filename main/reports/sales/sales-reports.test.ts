/*
 * Runs the sales report channels against a test shop whose clock stands just before a local
 * midnight, then across it. One sale falls in January, while a sale, a return and a debit note
 * fall in February, so a single fixture covers spans, signs and counts. A second test covers who
 * may read reports.
 */
import { expect, test } from 'vitest'
import { nowMs } from '#main/runtime/index.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'

/**
 * The shop's year 2027 in UTC: Riyadh is three hours ahead, so its midnight is 21:00 the day
 * before.
 */
const YEAR = { from: '2026-12-31T21:00:00Z', to: '2027-12-31T20:59:59Z' }

test('sales after midnight belong to the new day and month, as the shop counts them', async () => {
  inRiyadh()
  using clock = testClock('2027-01-31T20:59:00.000Z') // 23:59
  const shop = await openTestShop()
  const productId = await createProduct(shop, { sellingPrice: 11.5, initialStock: 9 })
  await startShift(shop)
  const last = await sell(shop, [{ productId }])
  await clock.advance(90 * 60_000) // 01:29
  await sell(shop, [{ productId, quantity: 2 }])
  await returnGoods(shop, last, { [productId]: 1 })
  await writeDebitNote(shop, last, { [productId]: 2.3 })

  const january = { saleCount: 1, returnCount: 0, grossSales: 11.5, netSales: 10, tax: 1.5 }
  // The sale of two gives 23, the return takes 11.5 and the debit note adds 2.3, which makes 13.8.
  // The debit note counts as a sale, hence 2.
  const february = { saleCount: 2, returnCount: 1, grossSales: 13.8, netSales: 12, tax: 1.8 }
  const totals = { saleCount: 3, returnCount: 1, grossSales: 25.3, netSales: 22, tax: 3.3 }
  expect(await shop.request('reports:daily-sales', YEAR)).toEqual({
    ...YEAR,
    rows: [
      { period: '2027-01-31', ...january },
      { period: '2027-02-01', ...february },
    ],
    totals,
  })
  expect((await shop.request('reports:monthly-sales', YEAR)).rows).toEqual([
    { period: '2027-01', ...january },
    { period: '2027-02', ...february },
  ])

  // a period without sales, however long, and one moment
  const past = { from: '0001-01-01T00:00:00Z', to: '2027-01-01T00:00:00Z' }
  expect(await shop.request('reports:daily-sales', past)).toMatchObject({
    rows: [],
    totals: { saleCount: 0 },
  })
  // The clock hasn't moved since the February documents, and both ends of a range belong to it, so
  // a range of one moment finds all three.
  const moment = new Date(nowMs()).toISOString()
  const now = await shop.request('reports:daily-sales', { from: moment, to: moment })
  expect(now.rows).toEqual([{ period: '2027-02-01', ...february }])
  await expect(
    shop.request('reports:daily-sales', { from: moment, to: '2027-01-01T00:00:00Z' }),
  ).rejects.toThrow('From date must be before to date')
})

test('reports and the dashboard are for those who may read them', async () => {
  const shop = await openTestShop({ staff: { owner: 'administrator', sami: 'cashier' } })
  await shop.signIn('sami')
  for (const channel of ['reports:profit', 'reports:inventory'] as const)
    await expect(shop.request(channel, YEAR)).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
  await expect(shop.request('dashboard:summary')).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
})
