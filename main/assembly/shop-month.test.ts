/*
 * Follows a shop's accounting through weeks of simulated trade and compares the ledger with
 * independent sums. The first test turns accounting on in the middle of a month, the second takes
 * a full month through its statements, the year end and the VAT payment, and the last two look for
 * cash that went missing from tills. What happened before `accounting:enable` reaches the books as
 * opening balances, and later trade as entries. The requests must keep their order, since the
 * clock only moves forward and each balance builds on the one before. `riyals` and `balances`
 * reduce the answers to plain numbers for comparison.
 */
import { expect, test } from 'vitest'
import { fromCents } from '#common/decimal.ts'
import type { TrialBalance } from '#contract/accounting-statements.ts'
import { closeUntil } from '#main/testing/close-until.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, REGISTERED_PROFILE, returnToSupplier } from '#main/testing/test-purchase.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'

// Every expected figure was worked out by hand, in riyals. Prices include 15 % VAT, but aspirin is zero-rated.

test('books that begin in mid-life leave the earlier months as they were, and the month of their start whole', async () => {
  inRiyadh()
  using clock = testClock('2027-11-20T06:00:00.000Z')
  const shop = await openTestShop()
  const { request } = shop
  // Both periods are calendar months in Riyadh, where midnight is 21:00Z.
  const november = { from: '2027-10-31T21:00:00.000Z', to: '2027-11-30T20:59:59.999Z' }
  const december = { from: '2027-11-30T21:00:00.000Z', to: '2027-12-31T20:59:59.999Z' }
  // Profit and tax are fetched together, so that a later answer can be compared whole with an
  // earlier one.
  const reported = async (period: object) => [
    await request('reports:profit', period),
    await request('reports:tax', period),
  ]

  // November: 5 × (20.00 − 10.00) + 7.00 − 20.00
  const tea = await createProduct(shop, { purchasePrice: 10, sellingPrice: 23, initialStock: 80 })
  const valley = await createSupplier(shop, { profile: REGISTERED_PROFILE })
  const recoverable = { vatRecoveryBps: 10_000 }
  // Brings 15.00 of input VAT, which with the 3.00 of the expense makes November's 18.00. The cost
  // of a tea stays at 10.00.
  await buy(shop, valley, [{ productId: tea, quantity: 10, unitPrice: 10, ...recoverable }], {
    supplierInvoiceNumber: 'GV-1',
  })
  await sell(shop, [{ productId: tea, quantity: 5 }])
  const { id: sessionId } = await request('cash:open', { openingBalance: 0 })
  // The amount includes its tax: `spend(23, 3)` is an expense of 20.00 and 3.00 of recoverable
  // VAT.
  const spend = (amount: number, taxAmount: number) =>
    request('cash:transact', { sessionId, kind: 'expense', amount, taxAmount, ...recoverable })
  await request('cash:transact', { sessionId, kind: 'income', amount: 7 })
  await spend(23, 3)
  // Taken while the shop has no books, and compared again once they have begun and once an entry
  // is backdated into November.
  const novembers = await reported(november)
  expect(novembers).toMatchObject([
    { totalRevenue: 100, totalProfit: 50, operatingExpenses: 20, otherIncome: 7, netIncome: 37 },
    { salesTax: 15, purchaseTax: 18, netTax: -3 },
  ])

  // the day on which the books begin: two teas before; then one, one that comes back, bulbs for 10.00 and a rent of 30.00
  await closeUntil(shop, clock, '2027-12-10T09:00')
  // Sold five hours before the books begin, so these 40.00 and their 6.00 of VAT are known only
  // from the shop's own records.
  const morning = await sell(shop, [{ productId: tea, quantity: 2 }])
  await closeUntil(shop, clock, '2027-12-10T14:00')
  await request('accounting:enable', { openingCash: 100, openingBank: 100 })
  await closeUntil(shop, clock, '2027-12-10T16:00')
  await sell(shop, [{ productId: tea }])
  // Sold before the books began but taken back after it, so the ledger has this return without its
  // sale. Together with the tea sold at 16:00 it comes to zero there.
  await returnGoods(shop, morning, { [tea]: 1 })
  await spend(11.5, 1.5)
  const accounts = await request('accounting:accounts')
  const account = (key: string) => accounts.find(({ systemKey }) => systemKey === key)?.id ?? ''
  await request('accounting:post-manual', {
    date: '2027-12-10',
    description: 'Rent',
    lines: [
      { accountId: account('general_expense'), debit: 30, credit: 0 },
      { accountId: account('bank'), debit: 0, credit: 30 },
    ],
  })

  // Enabling accounting must not alter a month that was over before, and a balance sheet can't be
  // had for it at all.
  expect(await reported(november)).toEqual(novembers)
  await expect(request('reports:balance-sheet', november)).rejects.toThrow('Accounting began later')
  const booksBeganAt = '2027-12-10T11:00:00.000Z'
  // Two sources make up this month: 40.00 of revenue and 20.00 of cost from the morning's records,
  // and the expenses of 10.00 and 30.00 from the ledger. So the total profit is 20.00 while the
  // ledger's own gross profit is 0, and the two still reconcile.
  expect(await reported(december)).toMatchObject([
    {
      booksBeganAt,
      ...{ totalRevenue: 40, totalProfit: 20, operatingExpenses: 40, otherIncome: 0, netIncome: -20 },
      ...{ ledgerGrossProfit: 0, reconciliationDifference: 0 },
    },
    { booksBeganAt, salesTax: 6, purchaseTax: 1.5, netTax: 4.5 },
  ])
  // A period across the start adds both parts: 37.00 − 20.00 = 17.00 of net income, and −3.00 +
  // 4.50 = 1.50 of tax.
  expect(await reported({ ...december, from: november.from })).toMatchObject([
    { totalRevenue: 140, totalProfit: 70, operatingExpenses: 60, otherIncome: 7, netIncome: 17 },
    { salesTax: 21, purchaseTax: 19.5, netTax: 1.5 },
  ])
  expect(await request('dashboard:summary')).toMatchObject({
    booksBeganAt,
    today: { netSales: 40, grossProfit: 20, profit: -20 },
  })

  // the VAT return is the ledger's, with the two teas of the morning beside it
  const vatReturn = await request('accounting:vat-return', { from: '2027-12-01', to: '2027-12-31' })
  // `riyals` is a constant from the end of the module. That works because the test bodies run only
  // after the module has been evaluated.
  expect(riyals(vatReturn)).toMatchObject({ netTaxableSales: 0, outputVat: 0, inputVat: 1.5 })
  // `riyals` drops the fields that aren't amounts, so this pins down the amounts completely and
  // leaves flags unchecked.
  expect(riyals(vatReturn.beforeBooks ?? {})).toEqual({
    ...{ taxableSales: 40, salesReturns: 0, netTaxableSales: 40 },
    ...{ outputVat: 6, inputVat: 0, netVatPayable: 6 },
  })

  // an accountant enters November's sales by hand, and takes that back
  const decembers = await reported(december)
  // Dated before the books began. The profit and tax reports for November keep to the shop's
  // records and don't change. The VAT return shows both sides: 15.00 from the ledger, and 15.00
  // from before the books with `isInBooksToo` as the sign that they overlap.
  const { id: entryId } = await request('accounting:post-manual', {
    date: '2027-11-30',
    description: 'Sales of November',
    lines: [
      { accountId: account('bank'), debit: 115, credit: 0 },
      { accountId: account('sales_revenue'), debit: 0, credit: 100 },
      { accountId: account('vat_output'), debit: 0, credit: 15 },
    ],
  })
  expect(await reported(november)).toEqual(novembers)
  expect(await request('accounting:vat-return', { to: '2027-11-30' })).toMatchObject({
    outputVatCents: 1500,
    beforeBooks: { outputVatCents: 1500, isInBooksToo: true },
  })
  // The reversal must not leave anything in December, which has to read exactly as it did before
  // the entry.
  await request('accounting:reverse', { entryId, reason: '' })
  expect(await reported(december)).toEqual(decembers)

  // from the next day on, nothing comes from before
  await closeUntil(shop, clock, '2027-12-11T10:00')
  // The 11th begins after the books did, so neither this day nor a period from it on needs the
  // older records.
  expect((await request('dashboard:summary')).booksBeganAt).toBeUndefined()
  expect((await request('accounting:vat-return', { from: '2027-12-11' })).beforeBooks).toBeUndefined()
})

test('after a month of trade the books hold what an accountant would write, and the year closes', async () => {
  inRiyadh()
  using clock = testClock('2027-11-30T06:00:00.000Z')
  const shop = await openTestShop()
  const { request } = shop

  // before the books: 75 teas, 40 aspirins and 4 coffees are left; Noor owes 115.00, and Green Valley is owed 92.00
  const tea = await createProduct(shop, { purchasePrice: 10, sellingPrice: 23, initialStock: 80 })
  const aspirinFields = { name: 'Aspirin', taxCategory: 'Z', purchasePrice: 5, sellingPrice: 8 } as const
  const aspirin = await createProduct(shop, { ...aspirinFields, initialStock: 40 })
  // Coffee starts without stock. The four pieces come with the delivery below, for 80.00 and 12.00
  // of VAT, and that is the 92.00 owed.
  const coffee = await createProduct(shop, { name: 'Coffee', purchasePrice: 20, sellingPrice: 46 })
  const { id: noor } = await request('customers:create', { name: 'Noor' })
  const valley = await createSupplier(shop, { profile: REGISTERED_PROFILE })
  const recoverable = { vatRecoveryBps: 10_000 }
  await sell(shop, [{ productId: tea, quantity: 5 }], onAccount(noor, 115))
  await buy(shop, valley, [{ productId: coffee, quantity: 4, unitPrice: 20, ...recoverable }], {
    supplierInvoiceNumber: 'GV-1',
  })

  // the first of the month: the opening entry, cost centres, a budget, a fridge that has lost 11 times 100.00, and a
  // scale from two years before, which has lost 24 times 10.00 and wasn't paid out of today's drawer
  await closeUntil(shop, clock, '2027-12-01T09:00')
  // The opening equity follows from what is there: 21,000 of money, stock of 750 + 200 + 80, and
  // 115 receivable less 92 payable. The two old assets add their book values of 1,300 and 240
  // later.
  await request('accounting:enable', { openingCash: 1000, openingBank: 20_000 })
  const costCenter = async (code: string) =>
    (await request('accounting:create-cost-center', { code, name: code })).id
  const [store, office] = [await costCenter('STORE'), await costCenter('OFFICE')]
  // Trade that names no cost centre then counts for STORE. Depreciation and the gain on the fridge
  // still end up without one, as the cost centre report shows.
  await request('accounting:set-default-cost-center', { id: store })
  const accounts = await request('accounting:accounts')
  const account = (key: string) => accounts.find(({ systemKey }) => systemKey === key)?.id ?? ''
  await request('accounting:set-budget', {
    year: 2027,
    month: 12,
    lines: [
      { accountId: account('sales_revenue'), amount: 600 },
      { accountId: account('general_expense'), amount: 250 },
    ],
  })
  // 2,400 over 24 months is 100.00 a month, so 1,300.00 of value are left when the books begin.
  const { id: fridge } = await request('accounting:create-asset', {
    name: 'Fridge',
    cost: 2400,
    salvage: 0,
    usefulLifeMonths: 24,
    purchaseDate: '2027-01-15',
    fundedFrom: 'opening',
  })
  const scale = {
    name: 'Scale',
    cost: 480,
    salvage: 0,
    usefulLifeMonths: 48,
    purchaseDate: '2025-12-15',
  }
  // The refused attempt must leave no asset behind, or the fixed assets below would be 480.00 too
  // high.
  await expect(request('accounting:create-asset', { ...scale, fundedFrom: 'cash' })).rejects.toThrow(
    'before accounting started',
  )
  await request('accounting:create-asset', { ...scale, fundedFrom: 'opening' })

  // the middle of the month, at the till
  await closeUntil(shop, clock, '2027-12-15T10:00')
  // These 300.00 are part of the cash that is already in the books, so the trial balance doesn't
  // add them.
  const shiftId = await startShift(shop, 300)
  // 4 × 23.00 + 5 × 8.00, and 18.00 of change
  const cashSale = await sell(
    shop,
    [
      { productId: tea, quantity: 4 },
      { productId: aspirin, quantity: 5 },
    ],
    { payments: [{ method: 'cash', amount: 150 }] },
  )
  // two more than there are
  const cardSale = await sell(shop, [{ productId: coffee, quantity: 6 }], {
    payments: [{ method: 'card', amount: 276 }],
  })
  // Sold while a tea still costs 10.00. That matters when one of them comes back after the
  // delivery has raised the average.
  const noorsTeas = await sell(shop, [{ productId: tea, quantity: 6 }], onAccount(noor, 138))
  // 138.00 − 23.00 = 115.00 in cash, which is 100.00 of revenue and 15.00 of VAT.
  await sell(shop, [{ productId: tea, quantity: 6 }], { saleDiscount: 23 })
  await returnGoods(shop, cashSale, { [tea]: 1 })
  // 10.00 of revenue and 1.50 of VAT on the card, without any goods or cost.
  await writeDebitNote(shop, cardSale, { [coffee]: 11.5 }, { paymentMethod: 'card' })
  // 300.00 + 132.00 + 115.00 − 23.00 were expected
  expect(await request('shifts:end', { shiftId, actualCash: 519 })).toMatchObject({ difference: -5 })
  // The session is opened after the shift was counted. Its movements, 500 − 200 − 115 + 50 + 2 =
  // 237.00, change the cash in the books but not the shift's difference.
  const { id: sessionId } = await request('cash:open', { openingBalance: 0 })
  for (const movement of [
    { kind: 'deposit', amount: 500 },
    { kind: 'withdrawal', amount: 200 },
    { kind: 'expense', amount: 115, taxAmount: 15, ...recoverable },
    { kind: 'income', amount: 50 },
    { kind: 'adjustment', amount: 2 },
  ])
    await request('cash:transact', { sessionId, ...movement })

  // In the office. The freight of 30.00 goes 20 to 10 onto the goods: a tea costs 10.50, and a coffee 22.50 with its
  // lost VAT. There are 100 teas now, at 10.20 on average.
  const delivery = await buy(
    shop,
    valley,
    [
      { productId: tea, quantity: 40, unitPrice: 10, ...recoverable },
      { productId: coffee, quantity: 10, unitPrice: 20, vatRecoveryBps: 5000 },
    ],
    {
      supplierInvoiceNumber: 'GV-2',
      additionalCost: 30,
      additionalTax: 4.5,
      additionalVatRecoveryBps: 10_000,
      payments: [{ method: 'transfer', amount: 224.5 }],
    },
  )
  // The supplier credits the purchase price, 4 × 10.00 and 6.00 of VAT, while the stock loses 4 ×
  // 10.20. The 0.80 between them goes to the inventory adjustments.
  await returnToSupplier(shop, delivery, { [tea]: 4 })
  // The sale's cost of 10.00 is taken back, but the tea enters the stock at the average of 10.20,
  // so 0.20 are a gain in the inventory adjustments. The refund lowers Noor's debt by 23.00 and
  // leaves the cash alone.
  await returnGoods(shop, noorsTeas, { [tea]: 1 }, { refundMethod: 'credit' })
  await request('inventory:write-off', { productId: tea, quantity: 2, type: 'damage' })
  await request('customers:record-payment', { customerId: noor, method: 'transfer', amount: 50 })
  // The bank pays 4,140.00, but the recoverable VAT isn't part of the asset: 3,600 over 36 months
  // is 100.00 a month, and December bears the first of them.
  await request('accounting:create-asset', {
    name: 'Oven',
    cost: 3600,
    vat: 540,
    salvage: 0,
    usefulLifeMonths: 36,
    purchaseDate: '2027-12-15',
    fundedFrom: 'bank',
  })
  // 200.00 more than its book value
  await request('accounting:dispose-asset', {
    assetId: fridge,
    proceeds: 1500,
    receivedIn: 'bank',
    date: '2027-12-15',
  })

  // the last evening
  await closeUntil(shop, clock, '2027-12-31T22:00')
  const payRent = () =>
    request('accounting:post-manual', {
      date: '2027-12-31',
      description: 'Rent',
      lines: [
        { accountId: account('general_expense'), debit: 200, credit: 0, costCenterId: office },
        { accountId: account('bank'), debit: 0, credit: 200 },
      ],
    })
  await payRent()
  const { id: secondRent } = await payRent()
  // One rent of 200.00 must remain. Neither rent nor the reversal may show up in the bank's open
  // lines, because the statement there ends on 30 December.
  await request('accounting:reverse', { entryId: secondRent, reason: 'Entered twice' })
  // Books 100.00 for the oven and 10.00 for the scale. The fridge was sold this month and gets
  // none, which fits the gain of 200.00 over a book value of 1,300.00.
  await request('accounting:run-depreciation', { upTo: '2027-12-31' })
  // the card sale stands in the shop's records, so the reversal of its entry is a mistake, and is undone
  const cardSaleEntry = (await request('accounting:journal', { sourceType: 'sale' })).items.find(
    ({ description }) => description === `Sale ${cardSale.invoiceNumber}`,
  )
  // Reversing the reversal brings the sale back. The trial balance below holds only if the two
  // cancel out on each account.
  const reversal = await request('accounting:reverse', { entryId: cardSaleEntry?.id, reason: 'By mistake' })
  await request('accounting:reverse', { entryId: reversal.id, reason: 'The sale stands' })

  // the bank's statement doesn't show the rent yet
  const statement = { account: 'bank', statementDate: '2027-12-30' } as const
  const { open } = await request('accounting:recon-view', statement)
  // The descriptions become keys, so two open lines with the same text would collapse into one;
  // here they all differ.
  expect(
    Object.fromEntries(open.map(({ description, amountCents }) => [description, fromCents(amountCents)])),
  ).toEqual({
    'Opening balances': 20_000,
    'Supplier payment': -224.5,
    'Customer payment': 50,
    'Asset acquisition: Oven': -4140,
    'Asset disposal: Fridge': 1500,
  })
  const lineIds = open.map(({ lineId }) => lineId)
  // 20,000 − 224.50 + 50 − 4,140 + 1,500 = 17,185.50, so clearing all the open lines explains the
  // statement's balance completely.
  await request('accounting:reconcile-bank', { ...statement, statementBalance: 17_185.5, lineIds })
  const reconciled = await request('accounting:recon-view', statement)
  expect(reconciled.open).toEqual([])
  // The book balance includes the rent of 31 December although the statement ends a day earlier.
  // That payment is the whole gap of 200.00.
  expect(riyals(reconciled)).toEqual({ bookBalance: 16_985.5, clearedBalance: 17_185.5 })

  // the month's statements
  const december = { from: '2027-12-01', to: '2027-12-31' }
  const trialBalance = await request('accounting:trial-balance', december)
  // The comparison is exact, so an account that appears in the trial balance without being named
  // here fails the test.
  expect(balances(trialBalance)).toEqual({
    'Cash on hand': 1456, // 1,000 + 132 + 115 − 23; the drawer's 500 − 200 − 115 + 50 + 2; 5 short
    Bank: 16_985.5, // the statement's 17,185.50 less the rent
    'Card settlements clearing': 287.5, // 276 + 11.50
    'Accounts receivable': 180, // 115 + 138 − 23 − 50
    Inventory: 1324, // 95 teas at 10.20, 35 aspirins at 5 and 8 coffees at 22.50
    'VAT input': 628.5, // goods 60 + 15, freight 4.50, sent back −6; expense 15; oven 540
    'Fixed assets': 4080, // the oven's 3,600 and the scale's 480
    'Accumulated depreciation': -350, // 100 and 250
    'Accounts payable': -546, // 92 + 724.50 − 224.50 − 46
    'VAT output': -76.5, // 12 + 36 + 18 + 15 + 1.50 − 2 × 3
    'Owner capital': -500,
    'Owner drawings': 200,
    'Opening balance equity': -23_593, // 21,000 + stock 1,030 + 115 − 92, the fridge's 1,300 and the scale's 240
    'Sales revenue': -590, // 120 + 240 + 120 + 100 + 10
    'Sales returns': 40,
    'Other income': -250, // the drawer's 50, and 200 for the fridge
    'Cash over': -2,
    'Cost of goods sold': 285, // 65 + 120 + 60 + 60 − 2 × 10
    // two coffees sold ahead cost 5 more than was booked; 4 teas were sent back for 0.80 less than their cost, one
    // was taken back for 0.20 more; two damaged ones cost 20.40
    'Inventory adjustments': 26,
    'Cash short': 5,
    'General expenses': 300,
    'Depreciation expense': 110,
  })
  expect(trialBalance.balanced).toBe(true)
  expect(riyals(trialBalance)).toEqual({ totalDebit: 25_907.5, totalCredit: 25_907.5 })

  // `expense` contains the cost of goods: 285 + 26 + 5 + 300 + 110 = 726. Gross profit is net
  // sales less that cost, 550 − 285, without the other income.
  expect(riyals(await request('accounting:income-statement', december))).toEqual({
    salesRevenue: 550,
    otherIncome: 252,
    revenue: 802,
    cogs: 285,
    grossProfit: 265,
    expense: 726,
    netProfit: 76,
  })
  const balanceSheet = await request('accounting:balance-sheet', { asOf: '2027-12-31' })
  expect(balanceSheet.balanced).toBe(true)
  // 622.50 + 23,969.00 give the 24,591.50 of assets. The year is still open, so its profit stands
  // apart as `currentEarnings`.
  expect(riyals(balanceSheet)).toEqual({
    totalAssets: 24_591.5,
    totalLiabilities: 622.5, // payables and VAT output
    totalEquity: 23_969, // 500 − 200 + 23,593, and the profit
    currentEarnings: 76,
  })
  // The oven's 540.00 of input VAT turn the month into a claim: 76.50 − 628.50 = −552.00.
  expect(riyals(await request('accounting:vat-return', december))).toEqual({
    taxableSales: 590,
    salesReturns: 40,
    netTaxableSales: 550,
    outputVat: 76.5,
    inputVat: 628.5,
    netVatPayable: -552,
  })
  // Card settlements count as money here: 1,456.00 + 16,985.50 + 287.50 make the closing
  // 18,729.00.
  const cashFlow = await request('accounting:cash-flow', december)
  expect(cashFlow.reconciles).toBe(true)
  expect(riyals(cashFlow)).toEqual({
    opening: 21_000,
    operating: 69, // customers 534.50 − 23 + 50, supplier −224.50, the drawer's 52 − 115, 5 short, rent −200
    investing: -2640, // 1,500 − 4,140
    financing: 300, // 500 − 200
    netChange: -2271,
    closing: 18_729,
  })

  // On 10 January the opening entry is 40 days old. Noor's 73.00 went against it. What Green
  // Valley was paid and took back belongs to the delivery, so the 92.00 from before are open still.
  const aging = async (kind: 'customer' | 'supplier') => {
    // Items of 15 December are 26 days old on that date and stand under `current`. Of Noor's
    // opening 115.00, the payment of 50.00 and the 23.00 for the returned tea leave 42.00 under
    // `d30`.
    const { parties } = await request('accounting:aging', { kind, asOf: '2028-01-10' })
    return parties.map(party => [party.name, riyals(party)])
  }
  const nothingOlder = { d60: 0, d90: 0, over90: 0 }
  expect(await aging('customer')).toEqual([['Noor', { current: 138, d30: 42, ...nothingOlder, total: 180 }]])
  expect(await aging('supplier')).toEqual([
    ['Green Valley', { current: 454, d30: 92, ...nothingOlder, total: 546 }],
  ])

  // STORE has 550 of net sales and 52 from the drawer, against 285 + 26 + 5 + 100 of expenses. The
  // three rows together give the month's profit: −200 + 186 + 90 = 76.
  const byCostCenter = await request('accounting:cost-center-report', december)
  expect(byCostCenter.rows.map(row => [row.code, riyals(row)])).toEqual([
    ['OFFICE', { revenue: 0, expense: 200, profit: -200 }],
    ['STORE', { revenue: 602, expense: 416, profit: 186 }],
    ['', { revenue: 200, expense: 110, profit: 90 }], // the fridge's gain and the depreciation
  ])
  const budget = await request('accounting:budget-vs-actual', { year: 2027, month: 12 })
  expect(riyals(budget)).toEqual({ budgetProfit: 350, actualProfit: 76 })
  // Only accounts with a budget are compared. The variance is actual less budget, so +50.00 on an
  // expense means overspending. Sales stand at 590.00 because the returns have an account of their
  // own.
  expect(budget.rows.filter(row => row.budgetCents > 0).map(row => [row.nameEn, riyals(row)])).toEqual([
    ['Sales revenue', { budget: 600, actual: 590, variance: -10 }],
    ['General expenses', { budget: 250, actual: 300, variance: 50 }],
  ])
  const health = await request('accounting:integrity')
  expect(health).toMatchObject({ healthy: true, pendingFailures: 0 })
  expect(Object.fromEntries(health.checks.map(check => [check.id, riyals(check)]))).toEqual({
    trial_balance: { ledger: 25_907.5, expected: 25_907.5 },
    inventory: { ledger: 1324, expected: 1324 },
    receivables: { ledger: 180, expected: 180 },
    payables: { ledger: 546, expected: 546 },
    fixed_assets: { ledger: 4080, expected: 4080 },
    depreciation: { ledger: 350, expected: 350 },
  })

  // A last sale of 100.00 and its VAT, of goods for 51.00, is posted only when the year is closed.
  await closeUntil(shop, clock, '2027-12-31T23:59')
  // Sold a minute before the year ends. 5 × 10.20 = 51.00 of cost, so the profit grows by 49.00,
  // from 76.00 to 125.00.
  await sell(shop, [{ productId: tea, quantity: 5 }])
  await closeUntil(shop, clock, '2028-01-10T09:00')
  expect(await request('accounting:close-year', { year: 2027 })).toEqual({
    year: 2027,
    profitCents: 125_00,
    entryPosted: true,
  })
  const [closing] = (await request('accounting:journal', { sourceType: 'year_close' })).items
  // The last millisecond of the year in Riyadh, not in UTC.
  expect(closing?.entryDate).toBe('2027-12-31T20:59:59.999Z')
  // Each income and expense account gets the opposite of its balance and so ends at zero. What is
  // left goes to retained earnings: 690 − 40 + 250 + 2 − 336 − 26 − 5 − 300 − 110 = 125.
  expect(
    closing?.lines.map(line => [line.accountNameEn, fromCents(line.debitCents - line.creditCents)]),
  ).toEqual([
    ['Sales revenue', 690],
    ['Sales returns', -40],
    ['Other income', 250],
    ['Cash over', 2],
    ['Cost of goods sold', -336],
    ['Inventory adjustments', -26],
    ['Cash short', -5],
    ['General expenses', -300],
    ['Depreciation expense', -110],
    ['Retained earnings', -125],
  ])
  // The statement has to leave the closing entry out, or the closed year would show no profit at
  // all.
  expect(riyals(await request('accounting:income-statement', december))).toMatchObject({ netProfit: 125 })

  const closedSheet = await request('accounting:balance-sheet', { asOf: '2028-01-01' })
  expect(closedSheet.balanced).toBe(true)
  expect(riyals(closedSheet)).toEqual({
    totalAssets: 24_655.5, // 115 of cash for 51 of goods
    totalLiabilities: 637.5,
    totalEquity: 24_018,
    currentEarnings: 0,
  })
  // The profit has only changed its place: it was in `currentEarnings` and now stands on this
  // account.
  expect(closedSheet.equity).toContainEqual(
    expect.objectContaining({ nameEn: 'Retained earnings', amountCents: 125_00 }),
  )

  // the new year has nothing yet
  const january = { from: '2028-01-01', to: '2028-01-31' }
  const vatReturn = async (period: object) => riyals(await request('accounting:vat-return', period))
  // Kept whole, so that January's return below needs to override just the fields its sale touches.
  const noVat = {
    taxableSales: 0,
    salesReturns: 0,
    netTaxableSales: 0,
    outputVat: 0,
    inputVat: 0,
    netVatPayable: 0,
  }
  expect(await request('accounting:income-statement', january)).toMatchObject({ rows: [], netProfitCents: 0 })
  expect(await vatReturn(january)).toEqual(noVat)

  // January sells for 4,000.00 and its VAT. In February the shop pays what it took in both months, 76.50 + 15 + 600,
  // less the 628.50 that it had paid itself. No return changes by that, and nothing is owed but Green Valley's 546.00.
  await closeUntil(shop, clock, '2028-01-15T10:00')
  // The unit price includes VAT: 40 × 115.00 = 4,600.00, of which 600.00 are VAT.
  await sell(shop, [{ productId: tea, quantity: 40, unitPrice: 115 }])
  await closeUntil(shop, clock, '2028-02-10T10:00')
  // The payment posts to both VAT accounts. A return that merely added up their movements would
  // take it for February's tax, and the empty return for that month guards against this.
  await request('accounting:post-manual', {
    date: '2028-02-10',
    description: 'VAT of December and January',
    lines: [
      { accountId: account('vat_output'), debit: 691.5, credit: 0 },
      { accountId: account('vat_input'), debit: 0, credit: 628.5 },
      { accountId: account('bank'), debit: 0, credit: 63 },
    ],
  })
  expect(await vatReturn(december)).toMatchObject({ outputVat: 91.5, inputVat: 628.5, netVatPayable: -537 })
  expect(await vatReturn(january)).toEqual({
    ...noVat,
    taxableSales: 4000,
    netTaxableSales: 4000,
    outputVat: 600,
    netVatPayable: 600,
  })
  expect(await vatReturn({ from: '2028-02-01', to: '2028-02-29' })).toEqual(noVat)
  const paidSheet = await request('accounting:balance-sheet', { asOf: '2028-02-10' })
  expect(riyals(paidSheet)).toMatchObject({ totalLiabilities: 546, currentEarnings: 3592 }) // 40 teas cost 408
})

test('with two tills and a safe, the month is short only of what was lost', async () => {
  inRiyadh()
  using clock = testClock('2027-11-30T06:00:00.000Z')
  const shop = await openTestShop({ staff: { owner: 'administrator', huda: 'cashier', omar: 'cashier' } })
  const { request } = shop
  await shop.signIn('owner')
  const tea = await createProduct(shop, { sellingPrice: 23, initialStock: 50 })
  const { id: noor } = await request('customers:create', { name: 'Noor' })
  // Sold on credit before the books begin, so the 920.00 are an opening balance, and each payment
  // later on settles a debt and isn't revenue.
  const noorsTeas = await sell(shop, [{ productId: tea, quantity: 40 }], onAccount(noor, 920))
  await closeUntil(shop, clock, '2027-12-01T08:00')
  await request('accounting:enable', { openingCash: 1000, openingBank: 0 })

  async function openTill(cashier: string) {
    // Each cashier gets a browser of their own, so the owner stays signed in on `shop`, which
    // takes Noor's payments and ends the shifts.
    const till = shop.openBrowser()
    await till.signIn(cashier)
    return startShift(till, 200)
  }
  /** Both tills start with 200.00. Each is counted with so much more or less, the first one first. */
  async function day(date: string, counted: readonly [number, number], meanwhile?: () => Promise<unknown>) {
    await closeUntil(shop, clock, `2027-12-${date}T09:00`)
    // The array is filled in order, so Huda's till is index 0 and Omar's is index 1 in `counted`.
    const shiftIds = [await openTill('huda'), await openTill('omar')]
    await closeUntil(shop, clock, `2027-12-${date}T12:00`)
    await meanwhile?.()
    for (const [till, shiftId] of shiftIds.entries()) {
      // A minute between the counts gives them different times in a fixed order. The first till is
      // closed while the second is still open.
      await clock.advance(60_000)
      await request('shifts:end', { shiftId, actualCash: 200 + (counted[till] ?? 0) })
    }
  }
  // Taken at the owner's login, for whom no shift is started here, so the request doesn't say
  // which drawer got the money. Only the counts can tell.
  const noorPays = (amount: number) =>
    request('customers:record-payment', { customerId: noor, method: 'cash', amount })
  // Neither till has more than its 200.00, so the payment counts as lying in the safe, and no till
  // is short.
  await day('05', [0, 0], () => noorPays(200)) // into the safe
  // The 300.00 too many in the second till match Noor's payment, so they are no surplus.
  await day('12', [0, 300], () => noorPays(300)) // at the second till
  // The first till's extra 100.00 are Noor's payment. The second lacks 28.00, of which the refund
  // explains 23.00, so only 5.00 are booked as short.
  await day('19', [100, -28], async () => {
    await noorPays(100) // at the first till
    await returnGoods(shop, noorsTeas, { [tea]: 1 }) // 23.00 out of the second till, which has lost 5.00 more
  })
  // Nothing explains these 7.00, so they are booked as cash over.
  await day('26', [7, 0])

  const december = balances(
    await request('accounting:trial-balance', { from: '2027-12-01', to: '2027-12-31' }),
  )
  // Receivables are 920 − 200 − 300 − 100 = 320.00. The returned tea was refunded in cash and
  // leaves the debt as it is.
  expect(december).toMatchObject({
    'Cash on hand': 1579, // 1,000 + 200 + 300 + 100 − 23 − 5 + 7
    'Cash short': 5,
    'Cash over': -7,
    'Accounts receivable': 320,
  })
})

test('with one till that takes debts and loses 20.00 a day, the books show each loss and have the cash that is there', async () => {
  inRiyadh()
  using clock = testClock('2027-11-30T06:00:00.000Z')
  const shop = await openTestShop()
  const { request } = shop
  const tea = await createProduct(shop, { sellingPrice: 23 })
  const { id: noor } = await request('customers:create', { name: 'Noor' })
  // The price of 9,000.00 gives Noor a debt large enough for thirty payments of 200.00, with
  // 3,000.00 left over.
  await sell(shop, [{ productId: tea, unitPrice: 9000 }], onAccount(noor, 9000))
  await closeUntil(shop, clock, '2027-12-01T08:00')
  await request('accounting:enable', { openingCash: 1000, openingBank: 0 })

  let cash = 1000
  for (let day = 1; day <= 30; day++) {
    const date = `2027-12-${String(day).padStart(2, '0')}`
    await closeUntil(shop, clock, `${date}T09:00`)
    // The till starts with all the cash there is, so each morning's opening amount is what was
    // counted the evening before.
    const shiftId = await startShift(shop, cash)
    await closeUntil(shop, clock, `${date}T16:00`)
    await request('customers:record-payment', { customerId: noor, method: 'cash', amount: 200 })
    await closeUntil(shop, clock, `${date}T22:00`)
    // The count is 180.00 above the start of the day. The books must read that as 200.00 received
    // and 20.00 lost, and not as a surplus.
    cash += 200 - 20
    await request('shifts:end', { shiftId, actualCash: cash })
  }

  const december = balances(
    await request('accounting:trial-balance', { from: '2027-12-01', to: '2027-12-31' }),
  )
  // 1,000 + 30 × 180 = 6,400.00 of cash, and 30 × 20 = 600.00 short. A loss missed on a single day
  // would change both.
  expect(december).toMatchObject({ 'Cash on hand': cash, 'Cash short': 600, 'Accounts receivable': 3000 })
})

/** The amounts of a statement or one of its rows in riyals: `{ netProfitCents: 8600 }` becomes `{ netProfit: 86 }`. */
const riyals = (statement: object): Record<string, number> =>
  Object.fromEntries(
    Object.entries(statement)
      .filter(([field]) => field.endsWith('Cents'))
      .map(([field, cents]) => [field.replace('Cents', ''), fromCents(cents)]),
  )

/** What stands on each account, credits below zero. */
const balances = ({ rows }: TrialBalance): Record<string, number> =>
  Object.fromEntries(rows.map(row => [row.nameEn, fromCents(row.balanceDebitCents - row.balanceCreditCents)]))
