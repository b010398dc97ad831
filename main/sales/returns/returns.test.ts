import { expect, test } from 'vitest'
import { openTestShop } from '#main/testing/test-shop.ts'

test('a shop without returns has an empty history and four zeros', async () => {
  const { request } = await openTestShop()
  expect(await request('returns:list', {})).toEqual({ items: [], total: 0, page: 1, pageSize: 25 })
  expect(await request('returns:search-purchases', { search: 'x' })).toEqual([])
  expect(await request('returns:report')).toEqual({
    saleReturnCount: 0,
    purchaseReturnCount: 0,
    totalSaleReturns: 0,
    totalPurchaseReturns: 0,
  })
})
