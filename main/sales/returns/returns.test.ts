/*
 * Runs the returns requests against a whole test shop, first empty and then with two sales, two
 * purchases and two returns of each kind. The helpers write the documents, and the clock is moved
 * by hand so that their order is known. The list, the report and both searches are then compared
 * with those documents. The expectations build on the amounts, names and order of the setup, so a
 * change there affects most of them.
 */
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, returnToSupplier } from '#main/testing/test-purchase.ts'
import { returnGoods, sell, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

test('a shop without returns has an empty history and four zeros', async () => {
  const { request } = await openTestShop()
  // An empty query gets the defaults: page 1, with 25 rows to a page.
  expect(await request('returns:list', {})).toEqual({ items: [], total: 0, page: 1, pageSize: 25 })
  expect(await request('returns:search-purchases', { search: 'x' })).toEqual([])
  expect(await request('returns:report')).toEqual({
    saleReturnCount: 0,
    purchaseReturnCount: 0,
    totalSaleReturns: 0,
    totalPurchaseReturns: 0,
  })
})

test('the returns of customers and to suppliers are one history, with its search, pages and figures', async () => {
  // `using` disposes of the clock when the test ends, even if an expectation fails.
  using clock = testClock()
  const shop = await openTestShop()
  const { request } = shop
  const tea = await createProduct(shop, { sellingPrice: 11.5, initialStock: 100 })
  const teas = [{ productId: tea, quantity: 4 }]
  const customerId = (await request('customers:create', { name: 'Layla' })).id
  const [walkIn, laylas] = [await sell(shop, teas), await sell(shop, teas, { customerId })]
  const dairy = await createSupplier(shop, { name: 'Green Valley' })
  // The percent sign is there for the search for "%" below. It must match as a plain character: as
  // a wildcard it would find all four returns.
  const farm = await createSupplier(shop, { name: 'Farm 100%' })
  // Array elements are evaluated in order, so the dairy's purchase becomes PUR-000001 and the
  // farm's comes second. The first return to a supplier then expects number 000003, one after the
  // two purchases.
  const [fromDairy, fromFarm] = [await buy(shop, dairy, teas), await buy(shop, farm, teas)]

  const oldest = await returnGoods(shop, walkIn, { [tea]: 4 }, { reason: 'Damp' })
  await clock.advance(1000)
  const toDairy = await returnToSupplier(shop, fromDairy, { [tea]: 2 }, { notes: 'Damp too' })
  await clock.advance(1000)
  // at the same moment: the customer's comes first, though it was written first
  const newest = await returnGoods(shop, laylas, { [tea]: 1 })
  // The clock hasn't moved since `newest`. The list shows a purchase return's notes as its reason,
  // so "Sour" isn't seen there and null is expected.
  const toFarm = await returnToSupplier(shop, fromFarm, { [tea]: 1 }, { reason: 'Sour' })
  // A debit note is no return: the list still expects four items, and the report two of each kind.
  await writeDebitNote(shop, laylas, { [tea]: 5 })

  const { items } = await request('returns:list', {})
  const actorName = 'owner'
  expect(items).toMatchObject([
    { id: newest.id, kind: 'sale', partyName: 'Layla', originalInvoiceNumber: laylas.invoiceNumber },
    { id: toFarm.id, kind: 'purchase', partyName: 'Farm 100%', reason: null },
    {
      id: toDairy.id,
      kind: 'purchase',
      invoiceNumber: 'PUR-RET-000003',
      originalInvoiceNumber: 'PUR-000001',
      partyName: 'Green Valley',
      total: 23,
      reason: 'Damp too',
      actorName,
      completedAt: toDairy.completedAt,
    },
    {
      id: oldest.id,
      invoiceNumber: oldest.invoiceNumber,
      partyName: 'Walk-in customer',
      total: 46,
      reason: 'Damp',
      actorName,
      completedAt: oldest.completedAt,
    },
  ])
  // The third value is the total over all pages, needed only where the page holds fewer. Page 2 at
  // 3 rows a page has one of the four returns, so 4 is given.
  const cases: [query: object, found: { id: string }[], total?: number][] = [
    [{ page: 2, pageSize: 3 }, [oldest], 4],
    [{ kind: 'sale' }, [newest, oldest]],
    [{ kind: 'purchase', page: 2, pageSize: 1 }, [toDairy], 2],
    [{ search: 'damp' }, [oldest]],
    [{ search: 'damp', kind: 'purchase' }, [toDairy]],
    [{ search: 'layl' }, [newest]],
    [{ search: '%' }, [toFarm]],
    [{ search: 'PUR-RET' }, [toFarm, toDairy]],
    [{ search: oldest.invoiceNumber, kind: 'sale' }, [oldest]],
  ]
  for (const [query, found, total = found.length] of cases)
    expect(await request('returns:list', query), JSON.stringify(query)).toMatchObject({
      items: found.map(({ id }) => ({ id })),
      total,
    })
  // Sales: 4 and 1 teas at 11.50 make 46 + 11.50 = 57.50. Purchases: 2 and 1 teas make 23 + 11.50
  // = 34.50.
  expect(await request('returns:report')).toEqual({
    saleReturnCount: 2,
    purchaseReturnCount: 2,
    totalSaleReturns: 57.5,
    totalPurchaseReturns: 34.5,
  })

  expect(await request('returns:search-sales', {})).toMatchObject([{ id: laylas.id }, { id: walkIn.id }])
  // The total stays that of the purchase, 46, though two of its four teas went back.
  expect(await request('returns:search-purchases', { search: 'valley' })).toEqual([
    {
      id: fromDairy.id,
      invoiceNumber: 'PUR-000001',
      total: 46,
      completedAt: fromDairy.completedAt,
      supplier: { id: dairy, name: 'Green Valley' },
    },
  ])
  for (const query of [{ limit: 1 }, { search: '000002' }])
    expect(await request('returns:search-purchases', query)).toMatchObject([{ id: fromFarm.id }])
})
