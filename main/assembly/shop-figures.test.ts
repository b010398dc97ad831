/*
 * Trades on four calendar days, of which the reports cover the last three, and checks each report
 * against the same small set of transactions. The test runs twice, because profit and the balance
 * sheet depend on whether accounting is enabled, while the other figures must come out the same.
 * The first day puts a sale, a debt and a delivery outside the period, to show which reports look
 * back beyond it. Stock, costs and debts carry over from step to step, and the clock only moves
 * forward, so the order of the requests is part of the expected figures.
 */
import { expect, test } from 'vitest'
import { closeUntil } from '#main/testing/close-until.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, REGISTERED_PROFILE, returnToSupplier } from '#main/testing/test-purchase.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'

// Every expected figure was worked out by hand, in riyals. Prices include 15 % VAT: 11.50 are 10.00 and 1.50.

test.each([
  ['without books', false],
  ['with books', true],
])('every report and the dashboard show what three days of trade came to, %s', async (_, hasBooks) => {
  // Riyadh is three hours ahead of UTC. The times given to `closeUntil` are local, and the results
  // show them in UTC: a sale at 20:00 has the time 17:00Z.
  inRiyadh()
  using clock = testClock('2028-01-30T06:00:00.000Z')
  const shop = await openTestShop({ staff: { huda: 'administrator', sami: 'cashier' } })
  const { request } = shop
  const sami = shop.openBrowser()
  await shop.signIn('huda')

  // The day before, which no report counts. Fahd owes 23.00 for a honey and Old Farm is owed 40.00; both are disabled.
  if (hasBooks) await request('accounting:enable', { openingCash: 1000, openingBank: 500 })
  const { id: categoryId } = await request('categories:create', { name: 'Drinks' })
  // The returned fields are named like those of a report row, so one object serves as an order
  // line here and as part of an expected row later.
  const create = async (name: string, fields: object) => {
    const sku = name.toUpperCase()
    const productId = await createProduct(shop, { sku, name, ...fields })
    return { productId, productSku: sku, productName: name }
  }
  const tea = await create('Tea', { categoryId, purchasePrice: 4, sellingPrice: 11.5, initialStock: 20 })
  const coffee = await create('Coffee', { categoryId, purchasePrice: 8, sellingPrice: 23, initialStock: 2 })
  const cake = await create('Cake', { sellingPrice: 5.75, minStock: 5 })
  const honey = await create('Honey', { sellingPrice: 23 })
  const oldFarm = await createSupplier(shop, { name: 'Old Farm', profile: { vatStatus: 'unregistered' } })
  // An unregistered supplier charges no VAT, so Old Farm is owed exactly 4 × 10.00.
  await buy(shop, oldFarm, [{ ...honey, quantity: 4, unitPrice: 10, expiresAt: '2028-01-31' }])
  await request('suppliers:disable', oldFarm)
  const { id: fahd } = await request('customers:create', { name: 'Fahd' })
  await closeUntil(shop, clock, '2028-01-30T20:00')
  // 20.00 without VAT for goods that cost 10.00: this reappears as earlier earnings in the balance
  // sheet and as the first day of the dashboard's trend.
  await sell(shop, [honey], onAccount(fahd, 23))
  await request('customers:disable', fahd)

  // 31 January: with their delivery, three cakes cost 10.00, and two of them 6.67
  await closeUntil(shop, clock, '2028-01-31T10:00')
  const valley = await createSupplier(shop, { profile: REGISTERED_PROFILE })
  const recoverable = { vatRecoveryBps: 10_000 }
  // 9.00 of goods and 1.00 of delivery, with 1.35 and 0.15 of VAT, make 11.50; after 5.00 in cash,
  // 6.50 are owed. The VAT is fully recoverable, so none of it enters the cost of the cakes.
  await buy(shop, valley, [{ ...cake, quantity: 3, unitPrice: 3, expiresAt: '2028-02-10', ...recoverable }], {
    supplierInvoiceNumber: 'GV-1',
    additionalCost: 1,
    additionalTax: 0.15,
    additionalVatRecoveryBps: 10_000,
    payments: [{ method: 'cash', amount: 5 }],
  })
  await closeUntil(shop, clock, '2028-01-31T17:00')
  await sami.signIn('sami')
  await startShift(sami)
  const cakes = await sell(sami, [{ ...cake, quantity: 2 }], { payments: [{ method: 'card', amount: 11.5 }] })

  // 1 February: at this hour, it is still 31 January by UTC
  await closeUntil(shop, clock, '2028-02-01T01:00')
  // A line without a quantity sells one piece.
  await sell(shop, [coffee])
  await closeUntil(shop, clock, '2028-02-01T11:00')
  // 46.00 with VAT. The teas sent back take off 9.20 and the transfer 13.30, which leaves 6.50 +
  // 46.00 − 9.20 − 13.30 = 30.00 owed to this supplier.
  const teas = await buy(shop, valley, [{ ...tea, quantity: 10, unitPrice: 4, ...recoverable }], {
    supplierInvoiceNumber: 'GV-2',
  })
  await returnToSupplier(shop, teas, { [tea.productId]: 2 })
  await request('suppliers:record-payment', { supplierId: valley, method: 'transfer', amount: 13.3 })

  // 2 February, today
  await closeUntil(shop, clock, '2028-02-02T00:30')
  await sami.signIn('sami')
  await sell(sami, [{ ...tea, quantity: 3 }], { payments: [{ method: 'cash', amount: 50 }] })
  await closeUntil(shop, clock, '2028-02-02T10:00')
  // 10.00 by card, and of the cash 13.00 are kept
  const lastCoffee = await sell(shop, [coffee], {
    payments: [
      { method: 'card', amount: 10 },
      { method: 'cash', amount: 20 },
    ],
  })
  const { id: noor } = await request('customers:create', { name: 'Noor' })
  // Noor owes 36.00 after this and 20.00 after her payment of 16.00. The customer report counts
  // only that later payment as one; the 10.00 paid at the till belong to the sale.
  await sell(sami, [{ ...tea, quantity: 4 }], {
    saleType: 'credit',
    customerId: noor,
    payments: [{ method: 'cash', amount: 10 }],
  })
  await request('customers:record-payment', { customerId: noor, method: 'cash', amount: 16 })
  // Half of the 6.67 is taken back, so 3.34. In the stock it is worth 3.33, like the cake that was left.
  await returnGoods(shop, cakes, { [cake.productId]: 1 })
  // Adds 2.00 of revenue and 0.30 of VAT to the coffee, with no further piece sold and no cost.
  await writeDebitNote(shop, lastCoffee, { [coffee.productId]: 2.3 }, { paymentMethod: 'card' })

  // The session starts with its own 100.00 and is opened after the day's sales: 100 + 50 − 30 − 23
  // + 5 − 1 gives the 101.00 expected at its close.
  const { id: sessionId } = await request('cash:open', { openingBalance: 100 })
  for (const movement of [
    { kind: 'deposit', amount: 50 },
    { kind: 'withdrawal', amount: 30 },
    { kind: 'expense', amount: 23, taxAmount: 3, ...recoverable, reference: 'R-7', notes: 'Light bulbs' },
    { kind: 'income', amount: 5 },
    { kind: 'adjustment', amount: -1 },
  ])
    await request('cash:transact', { sessionId, ...movement })
  await request('cash:close', { sessionId, actualBalance: 99 }) // 101.00 were expected

  // two teas are missing, and there is one honey more
  const { id: stocktakeId } = await request('inventory:stocktake:start', { label: 'February' })
  // By the records there are 21 teas (20 + 10 − 2 − 3 − 4), no coffee, two cakes and three honeys,
  // so only tea and honey differ from the count.
  for (const [{ productId }, countedQty] of [
    [tea, 19],
    [coffee, 0],
    [cake, 2],
    [honey, 4],
  ] as const)
    await request('inventory:stocktake:update-line', { stocktakeId, productId, countedQty })
  await request('inventory:stocktake:complete', stocktakeId)

  // The dashboard's day runs from midnight to this moment, 15:00Z. The hour matters for the dead
  // stock too: the cakes were sold at 17:00 on 31 January, 49 hours ago, and so just pass the
  // limit of two days.
  await closeUntil(shop, clock, '2028-02-02T18:00')
  // Whole days in Riyadh, from 31 January to 2 February, so the honey sold at 20:00 on 30 January
  // stays out.
  const period = { from: '2028-01-30T21:00:00Z', to: '2028-02-02T20:59:59.999Z' }

  // sales
  const totals = { saleCount: 6, returnCount: 1, grossSales: 134.55, netSales: 117, tax: 17.55 }
  // Days are cut in local time: the coffee sold at 22:00Z on 31 January belongs to 1 February. The
  // debit note counts as a sale, which makes four on the last day.
  expect(await request('reports:daily-sales', period)).toEqual({
    ...period,
    rows: [
      { period: '2028-01-31', saleCount: 1, returnCount: 0, grossSales: 11.5, netSales: 10, tax: 1.5 },
      { period: '2028-02-01', saleCount: 1, returnCount: 0, grossSales: 23, netSales: 20, tax: 3 },
      // 34.50 + 23.00 + 46.00 − 5.75 + 2.30
      { period: '2028-02-02', saleCount: 4, returnCount: 1, grossSales: 100.05, netSales: 87, tax: 13.05 },
    ],
    totals,
  })
  // The same coffee decides the months: cut by UTC, January would have 34.50 instead of 11.50.
  expect(await request('reports:monthly-sales', period)).toEqual({
    ...period,
    rows: [
      { period: '2028-01', saleCount: 1, returnCount: 0, grossSales: 11.5, netSales: 10, tax: 1.5 },
      { period: '2028-02', saleCount: 5, returnCount: 1, grossSales: 123.05, netSales: 107, tax: 16.05 },
    ],
    totals,
  })
  // The returned cake counts against Huda, who took it back, although Sami had sold it.
  expect((await request('reports:sales-by-cashier', period)).rows).toMatchObject([
    { cashierName: 'sami', saleCount: 3, returnCount: 0, netSales: 80, tax: 12 },
    { cashierName: 'huda', saleCount: 3, returnCount: 1, netSales: 37, tax: 5.55 }, // 20 + 20 − 5 + 2
  ])
  // Coffee brings 20.00 + 20.00 + 2.00, since a debit note changes the revenue and not the
  // quantity.
  expect((await request('reports:sales-by-product', period)).rows).toEqual([
    { ...tea, quantitySold: 7, quantityReturned: 0, netRevenue: 70 },
    { ...coffee, quantitySold: 2, quantityReturned: 0, netRevenue: 42 },
    { ...cake, quantitySold: 2, quantityReturned: 1, netRevenue: 5 },
  ])
  expect((await request('reports:sales-by-category', period)).rows).toEqual([
    { categoryId, categoryName: 'Drinks', quantitySold: 9, quantityReturned: 0, netRevenue: 112 },
    { categoryId: null, categoryName: 'Uncategorized', quantitySold: 2, quantityReturned: 1, netRevenue: 5 },
  ])

  // Profit and tax. The books also know of the adjustment of 1.00, of 8.00 for lost teas less 10.00 for the honey, and
  // of the halala that the returned cake is worth less.
  expect(await request('reports:profit', period)).toEqual({
    ...period,
    rows: [
      { ...tea, quantityNet: 7, revenue: 70, cost: 28, profit: 42 },
      { ...coffee, quantityNet: 2, revenue: 42, cost: 16, profit: 26 },
      { ...cake, quantityNet: 1, revenue: 5, cost: 3.33, profit: 1.67 },
    ],
    totalRevenue: 117,
    totalCost: 47.33,
    totalProfit: 69.67,
    missingCostLines: 0,
    otherIncome: 5,
    ...(hasBooks
      ? { operatingExpenses: 19.01, netIncome: 55.66, ledgerGrossProfit: 69.67, reconciliationDifference: 0 }
      : { operatingExpenses: 20, netIncome: 54.67, ledgerGrossProfit: null, reconciliationDifference: null }),
  })
  // 1.50 + 6.00 − 1.20 for the goods, and 3.00 for the light bulbs
  expect(await request('reports:tax', period)).toEqual({
    ...period,
    salesTax: 17.55,
    purchaseTax: 9.3,
    netTax: 8.25,
  })
  // Balances reach back to the start of the books and not just to `period.from`, so the debts and
  // earnings of 30 January are in here. Without books the request is refused with a message that
  // asks to enable accounting.
  if (hasBooks)
    expect(await request('reports:balance-sheet', period)).toEqual({
      ...period,
      asOf: period.to,
      assets: {
        inventory: 122.66,
        receivables: 43, // Fahd's too
        // drawer 1,086.75: 1,000 + 23 + 34.50 + 13 + 10 + 16 − 5.75 − 5, and 1 by the session's movements;
        // bank 500 − 13.30; cards 11.50 + 10 + 2.30
        cash: 1597.25,
        other: 9.3, // VAT to recover
        total: 1772.21,
      },
      liabilities: { payables: 70, other: 20.55, total: 90.55 }, // Old Farm's 40 too; VAT 17.55, and 3 for the honey
      equity: {
        retainedEarnings: 65.66, // with 10 for the honey of the day before
        other: 1616, // opening 1,500; first stock 96; deposit 50; withdrawal −30
        total: 1681.66,
      },
      totalLiabilitiesAndEquity: 1772.21,
      isBalanced: true,
    })
  else await expect(request('reports:balance-sheet', period)).rejects.toThrow('فعّل المحاسبة')

  // stock: 19 teas at 4.00, two cakes for 6.66 and four honeys at 10.00
  expect(await request('reports:inventory')).toEqual({
    itemCount: 4,
    totalUnits: 25,
    totalValuation: 122.66,
    missingCostItems: 0,
    lowStockCount: 1,
    outOfStockCount: 1,
  })
  // Coffee, at zero, counts as out of stock and isn't listed as low.
  expect(await request('reports:low-stock')).toEqual({ rows: [{ ...cake, quantityOnHand: 2, minStock: 5 }] })
  // both were last sold more than 48 hours ago
  expect(await request('reports:dead-stock', { staleDays: 2 })).toEqual({
    staleDays: 2,
    rows: [
      { ...honey, quantityOnHand: 4, lastSoldAt: '2028-01-30T17:00:00.000Z' },
      { ...cake, quantityOnHand: 2, lastSoldAt: '2028-01-31T14:00:00.000Z' },
    ],
  })
  // the honey that was found has no date
  expect((await request('reports:expiry')).rows).toMatchObject([
    { ...honey, expiresAt: '2028-01-31T20:59:59.999Z', quantity: 3 },
    { ...cake, expiresAt: '2028-02-10T20:59:59.999Z', quantity: 2 },
  ])
  // the last page holds the oldest of them
  const page = { page: 3, pageSize: 4 }
  // Eleven movements: two deliveries, one return to the supplier, five sales, one return by a
  // customer and two stocktake corrections. The debit note and the two lines that were counted
  // right make none. Pages of four leave three rows for the third.
  expect(await request('reports:product-movement', { ...period, ...page })).toMatchObject({
    ...period,
    ...page,
    total: 11,
    rows: [
      { productSku: 'COFFEE', productName: 'Coffee', type: 'sale', quantityDelta: -1, actorName: 'huda' },
      { productSku: 'CAKE', productName: 'Cake', type: 'sale', quantityDelta: -2, actorName: 'sami' },
      {
        productSku: 'CAKE',
        type: 'purchase_receive',
        quantityDelta: 3,
        createdAt: '2028-01-31T07:00:00.000Z',
      },
    ],
  })
  // Two teas missing and one honey too many make 3 and not −1, because the variance adds up the
  // differences without their signs.
  expect((await request('reports:stocktaking', period)).rows).toMatchObject([
    { label: 'February', status: 'completed', actorName: 'huda', lineCount: 4, varianceUnits: 3 },
  ])

  // customers, suppliers and the drawer
  expect(await request('reports:purchases', period)).toEqual({
    ...period,
    purchaseCount: 2,
    returnCount: 1,
    totalPurchases: 57.5,
    totalReturns: 9.2,
    totalPaid: 18.3, // 13.30 of it on account
  })
  // Fahd is counted as a customer, but being disabled he is neither active nor part of the
  // outstanding total, although the balance sheet has his 23.00.
  expect(await request('reports:customers', period)).toEqual({
    ...period,
    customerCount: 2,
    activeCount: 1,
    customersWithBalance: 1,
    totalOutstanding: 20,
    creditSalesTotal: 46,
    paymentsTotal: 16,
  })
  // The same holds for suppliers: the 40.00 owed to disabled Old Farm are left out of these 30.00.
  expect(await request('reports:suppliers', period)).toEqual({
    ...period,
    supplierCount: 2,
    activeCount: 1,
    suppliersWithBalance: 1,
    totalOutstanding: 30,
    purchaseTotal: 57.5,
    paymentTotal: 18.3,
  })
  // The expense is 23.00 here, as it left the drawer, and 20.00 in the expense report, without its
  // recoverable VAT. The shortage of 2.00 is shown here and isn't part of either profit above.
  expect(await request('reports:cash', period)).toEqual({
    ...period,
    sessionCount: 1,
    totalDifference: -2,
    totalAdjustments: -1,
    totalDeposits: 50,
    totalWithdrawals: 30,
    totalExpenses: 23,
    totalIncome: 5,
  })
  expect(await request('reports:expenses', period)).toMatchObject({
    ...period,
    totalExpenses: 20,
    rows: [{ amount: 20, reference: 'R-7', notes: 'Light bulbs', actorName: 'huda' }],
  })

  // the goods of today's sales cost 12 + 8 + 16 − 3.34
  expect(await request('dashboard:summary', { trendDays: 4 })).toMatchObject({
    generatedAt: '2028-02-02T15:00:00.000Z',
    todayFrom: '2028-02-01T21:00:00.000Z',
    todayTo: '2028-02-02T15:00:00.000Z',
    today: {
      saleCount: 3,
      orderCount: 3,
      returnCount: 1,
      netSales: 87,
      grossProfit: 54.34,
      profit: hasBooks ? 40.33 : 39.34,
      cashSales: 51.75, // 34.50 + 13.00 + 10.00 − 5.75
      cardSales: 12.3,
      creditSales: 36,
    },
    balances: { customerDebt: 20, supplierDebt: 30 },
    alerts: { lowStockCount: 1, expiringProductCount: 1 },
    topProducts: [
      { ...tea, quantitySold: 7, netRevenue: 70 },
      { ...coffee, quantitySold: 1, netRevenue: 22 },
      { ...cake, quantitySold: -1, netRevenue: -5 },
    ],
    topCashiers: [
      { cashierName: 'sami', saleCount: 2, netSales: 70 },
      { cashierName: 'huda', saleCount: 2, netSales: 17 },
    ],
    salesTrend: [
      { date: '2028-01-30', orderCount: 1, netSales: 20 },
      { date: '2028-01-31', orderCount: 1, netSales: 10 },
      { date: '2028-02-01', orderCount: 1, netSales: 20 },
      { date: '2028-02-02', orderCount: 3, netSales: 87 },
    ],
  })
})
