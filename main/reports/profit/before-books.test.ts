/*
 * Checks the profit and tax reports around the moment when the books are switched on. The first
 * test trades the same goods before and after it and looks at the whole day, then at the time
 * since. The second slips a sale in between posting and reading, where records and books briefly
 * disagree.
 */
import { expect, test, vi } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, REGISTERED_PROFILE } from '#main/testing/test-purchase.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

const DAY = { from: '2027-03-01T00:00:00Z', to: '2027-03-01T23:59:59Z' }
/**
 * 10,000 basis points are 100 %, so all of the VAT is recoverable.
 */
const recoverable = { vatRecoveryBps: 10_000 }

test('what happened before the books were switched on still counts', async () => {
  using clock = testClock('2027-03-01T09:00:00.000Z')
  const shop = await openTestShop()
  const { request } = shop
  const productId = await createProduct(shop, { purchasePrice: 4, sellingPrice: 11.5, initialStock: 9 })
  const valley = await createSupplier(shop, { profile: REGISTERED_PROFILE })
  await startShift(shop)
  const { id: sessionId } = await request('cash:open', { openingBalance: 100 })
  /** Sells for 10.00 what had cost 4.00, buys for 4.00, and spends 2.00 and earns 1.00 otherwise. */
  async function trade(supplierInvoiceNumber: string): Promise<void> {
    await sell(shop, [{ productId }])
    await buy(shop, valley, [{ productId, unitPrice: 4, ...recoverable }], { supplierInvoiceNumber })
    await request('cash:transact', {
      sessionId,
      kind: 'expense',
      amount: 2.3,
      taxAmount: 0.3,
      ...recoverable,
    })
    await request('cash:transact', { sessionId, kind: 'income', amount: 1 })
  }
  const figures = async (period: typeof DAY) => {
    const { operatingExpenses, otherIncome, netIncome, ledgerGrossProfit, reconciliationDifference } =
      await request('reports:profit', period)
    const { salesTax, purchaseTax } = await request('reports:tax', period)
    return [
      [operatingExpenses, otherIncome, netIncome],
      [ledgerGrossProfit, reconciliationDifference],
      [salesTax, purchaseTax],
    ]
  }
  await trade('GV-1')
  // Net income is 10 − 4 − 2 + 1 = 5. The sale carries 1.50 of VAT; 0.60 on the purchase and 0.30
  // on the expense make 0.90. Without books there is no ledger figure to compare.
  const before = [
    [2, 1, 5],
    [null, null],
    [1.5, 0.9],
  ]
  expect(await figures(DAY)).toEqual(before)

  // Puts the switch at 09:01, apart from the first trades, so that a later period can begin right
  // at it.
  await clock.advance(60_000)
  await request('accounting:enable', { openingCash: 0, openingBank: 0 })
  expect(await figures(DAY)).toEqual(before)
  await trade('GV-2')
  // Both trades count once each. The ledger figures stay null, because the day begins before the
  // books do.
  expect(await figures(DAY)).toEqual([
    [4, 2, 10],
    [null, null],
    [3, 1.8],
  ])
  expect((await request('dashboard:summary')).today.profit).toBe(10)
  // the books alone know what has happened since
  const since = { ...DAY, from: '2027-03-01T09:01:00Z' }
  // The books cover this whole period, so their gross profit, 10 − 4 = 6, appears and matches the
  // records.
  expect(await figures(since)).toEqual([
    [2, 1, 5],
    [6, 0],
    [1.5, 0.9],
  ])
})

test('a sale made while a report is being prepared is no difference to the books', async () => {
  using _ = testClock('2027-03-01T09:00:00.000Z')
  const shop = await openTestShop()
  const productId = await createProduct(shop, { purchasePrice: 4, sellingPrice: 11.5, initialStock: 9 })
  await startShift(shop)
  await shop.request('accounting:enable', { openingCash: 0, openingBank: 0 })
  const { passes } = shop.accounting
  // Kept before the spy takes its place, so that the mock can still do the real posting.
  const postPending = passes.postPending.bind(passes)
  // Replaces the first call alone. The sale comes after the posting and before the report reads,
  // so the records have it and the books do not.
  vi.spyOn(passes, 'postPending').mockImplementationOnce(async scope => {
    const outcome = await postPending(scope)
    await sell(shop, [{ productId }])
    return outcome
  })
  const prepared = { totalProfit: 6, netIncome: 6 }
  // The sale's 6 is in the profit already, and the comparison is withheld instead of showing a
  // difference of 6. The second report posts the sale first and finds 0.
  expect(await shop.request('reports:profit', DAY)).toMatchObject({
    ...prepared,
    reconciliationDifference: null,
  })
  expect(await shop.request('reports:profit', DAY)).toMatchObject({
    ...prepared,
    reconciliationDifference: 0,
  })
})
