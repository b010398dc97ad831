/*
 * Drives the reports through the shop's requests and compares the figures that come back. Each
 * test opens a shop of its own, so nothing carries over from one to the next. Prices contain 15%
 * VAT while the expected revenue doesn't: 1.15 counts as 1.00 and 11.50 as 10.00.
 */
import { sql } from 'drizzle-orm'
import { expect, test, vi } from 'vitest'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, REGISTERED_PROFILE } from '#main/testing/test-purchase.ts'
import { returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

const ALWAYS = { from: '2000-01-01T00:00:00Z', to: '2100-01-01T00:00:00Z' }

test('goods that come back take their cost with them, to the halala', async () => {
  const shop = await openTestShop()
  const { request } = shop
  const tea = await createProduct(shop, { sku: 'TEA', sellingPrice: 1.15 })
  const supplier = await createSupplier(shop, { profile: REGISTERED_PROFILE })
  // three for 1.00: a cost of 0.33, 0.34 and 0.33
  const goods = { productId: tea, quantity: 3, unitPrice: 1, discount: 2, vatRecoveryBps: 10_000 }
  await buy(shop, supplier, [goods], { supplierInvoiceNumber: 'GV-1' })
  await startShift(shop)
  // Two lines of one product in one document, which `goodsCosts` folds into a single group.
  const sale = await sell(shop, [{ productId: tea }, { productId: tea, quantity: 2 }])
  const figures = async () => {
    const { totalRevenue, totalCost, totalProfit, rows } = await request('reports:profit', ALWAYS)
    return [totalRevenue, totalCost, totalProfit, rows[0]?.quantityNet]
  }
  expect(await figures()).toEqual([3, 1, 2, 3])
  await returnGoods(shop, sale, { [tea]: 1 })
  // The piece takes back 0.33 of the cost of 1.00, so 0.67 has to stay for the other two.
  expect(await figures()).toEqual([2, 0.67, 1.33, 2])
  await writeDebitNote(shop, sale, { [tea]: 0.23 })
  // 0.23 with VAT adds 0.20 of revenue; cost and quantity stay, since a debit note moves no goods.
  expect(await figures()).toEqual([2.2, 0.67, 1.53, 2])
  await returnGoods(shop, sale, { [tea]: 2 })
  // The cost ends at exactly 0, with no halala left over from rounding. What remains is the 0.20
  // of the debit note.
  expect(await figures()).toEqual([0.2, 0, 0.2, 0])
})

test('an unknown cost leaves the profit open, but nothing else', async () => {
  const shop = await openTestShop()
  const { request, db } = shop
  const [tea, cups] = [
    await createProduct(shop, { sku: 'TEA', purchasePrice: 4, sellingPrice: 11.5, initialStock: 9 }),
    await createProduct(shop, { sku: 'CUPS', purchasePrice: 1, sellingPrice: 2.3, initialStock: 9 }),
  ]
  await startShift(shop)
  // Two lines with three pieces, so that `missingCostLines` shows that it counts lines, neither
  // pieces nor products.
  const cupsTwice = [{ productId: cups }, { productId: cups, quantity: 2 }]
  await sell(shop, [{ productId: tea }, ...cupsTwice])
  // as in a shop whose sales are older than its stock values
  db.transaction(tx =>
    tx.run(sql`
    UPDATE "InventoryMovement" SET "valueCents" = NULL WHERE "productId" = ${cups} AND "type" = 'sale'`),
  )
  const { id: sessionId } = await request('cash:open', { openingBalance: 100 })
  await request('cash:transact', { sessionId, kind: 'income', amount: 7 })
  const report = await request('reports:profit', ALWAYS)
  // Revenue is still 10.00 + 6.00, and the 7.00 of other income needs no cost, but one unknown
  // cost empties every total built on it. The two ledger figures are null for another reason: this
  // shop never enabled its books.
  expect(report).toMatchObject({
    totalRevenue: 16,
    totalCost: null,
    totalProfit: null,
    netIncome: null,
    missingCostLines: 2,
    otherIncome: 7,
    operatingExpenses: 0,
    ledgerGrossProfit: null,
    reconciliationDifference: null,
  })
  expect(report.rows.map(row => [row.productSku, row.revenue, row.cost, row.profit])).toEqual([
    ['TEA', 10, 4, 6],
    ['CUPS', 6, null, null],
  ])
  expect((await request('dashboard:summary')).today).toMatchObject({
    netSales: 16,
    profit: null,
    grossProfit: null,
  })
})

test('a sale made while the report is being prepared is no difference to the books', async () => {
  const shop = await openTestShop()
  const productId = await createProduct(shop, { purchasePrice: 4, sellingPrice: 11.5, initialStock: 9 })
  await startShift(shop)
  await shop.request('accounting:enable', { openingCash: 0, openingBank: 0 })
  const { passes } = shop.accounting
  // Taken before the spy replaces the method, or the mock would call itself, and bound because a
  // detached method loses its `this`.
  const postPending = passes.postPending.bind(passes)
  // Only the first pass is followed by a sale, which the documents then hold and the books lack.
  // The report has to read again, and its second pass runs the real method and posts the sale.
  vi.spyOn(passes, 'postPending').mockImplementationOnce(async scope => {
    const outcome = await postPending(scope)
    await sell(shop, [{ productId }])
    return outcome
  })
  expect(await shop.request('reports:profit', ALWAYS)).toMatchObject({
    totalProfit: 6,
    netIncome: 6,
    ledgerGrossProfit: 6,
    reconciliationDifference: 0,
  })
})

test('a shop without books has no balance sheet', async () => {
  const { request } = await openTestShop()
  // The message tells the user to enable accounting and enter the opening balances first.
  await expect(request('reports:balance-sheet', ALWAYS)).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message: 'فعّل المحاسبة وأدخل الأرصدة الافتتاحية لإصدار ميزانية من دفتر الأستاذ.',
  })
})
