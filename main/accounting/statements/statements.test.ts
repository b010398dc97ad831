/*
 * Checks the statements through the same requests that the app answers, with figures that can be
 * followed by hand. Some tests write entries straight into the journal with openLedger, others let
 * a test shop buy, sell and pay so that the entries come from its documents. Amounts given to
 * requests are in riyals, while the statements and `write` use halalas. The test clock decides
 * what is today, and with it the ages of debts.
 */
import { expect, test } from 'vitest'
import { fromCents } from '#common/decimal.ts'
import type { NamedAccount } from '#contract/accounting-statements.ts'
import { closeUntil } from '#main/testing/close-until.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, returnToSupplier } from '#main/testing/test-purchase.ts'
import { onAccount, sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { openLedger } from './test-ledger.ts'

/** The rows of a statement without names and ids: `1110 7210 615`. */
const shown = (rows: readonly NamedAccount[]) =>
  rows.map(({ accountId: _, nameAr: __, nameEn: ___, ...figures }) => Object.values(figures).join(' '))

test('a few months of a shop, worked out by hand', async () => {
  // These become 1000 in cash and 500 in the bank, with 1500 on account 3900 against them.
  const { request, write } = await openLedger('2026-01-01', { openingCash: 10, openingBank: 5 })
  const { id: noor } = await request('customers:create', { name: 'Noor', creditLimit: 100 })
  const [olaya, airport] = [
    await request('accounting:create-cost-center', { code: 'OLAYA', name: 'Olaya' }),
    await request('accounting:create-cost-center', { code: 'AIRPORT', name: 'Airport' }),
  ]
  const inOlaya = { costCenterId: olaya.id }
  const ofNoor = { partyType: 'customer', partyId: noor } as const
  // Debits are positive and credits negative, so the amounts of an entry must add up to zero: 1150
  // - 1000 - 150 + 600 - 600 = 0.
  const sale = { cash: 1150, sales_revenue: -1000, vat_output: -150, cogs: 600, inventory: -600 }
  write('sale', '2026-02-01', sale, inOlaya)
  write('sale', '2026-02-10', { receivables: 230, sales_revenue: -200, vat_output: -30 }, ofNoor)
  write('purchase', '2026-03-01', { inventory: 2000, vat_input: 300, payables: -2300 })
  write('supplier_payment', '2026-03-02', { payables: 300, bank: -300 })
  // Money only moves from the cash to the bank here, so the cash flow further down has no row for
  // it.
  write('manual', '2026-03-03', { bank: 300, cash: -300 })
  write('cash_tx', '2026-03-04', { cash: 5000, owner_capital: -5000 })
  write('asset_acquisition', '2026-03-05', { fixed_assets: 3000, vat_input: 450, bank: -3450 })
  write('cash_tx', '2026-03-06', { general_expense: 200, cash: -200 }, { costCenterId: airport.id })
  // One entry with both an asset and owner's capital, to see which of them decides its section in
  // the cash flow.
  write('manual', '2026-03-07', { fixed_assets: 100, cash: 50, owner_capital: -150 })
  // No cash moves and no cost centre is named, so this must show up in the profit and in the row
  // without a centre, but not in the cash flow.
  write('depreciation', '2026-03-31', { depreciation_expense: 50, accumulated_depreciation: -50 })
  write('cash_tx', '2026-04-01', { cash: 10, other_income: -10 })
  // written last, but dated before most others
  write('sale_return', '2026-02-15', { sales_returns: 100, vat_output: 15, cash: -115 }, inOlaya)

  const trial = await request('accounting:trial-balance')
  // The totals add up the balances, which are the last two figures of a row, and not the turnovers
  // before them. On the debit side that is 6595 + 230 + 1400 + 750 + 3100 + 100 + 600 + 200 + 50 =
  // 13,025.
  expect(trial).toMatchObject({ totalDebitCents: 13_025, totalCreditCents: 13_025, balanced: true })
  expect(shown(trial.rows)).toEqual([
    '1110 asset 7210 615 6595 0',
    '1120 asset 800 3750 0 2950',
    '1200 asset 230 0 230 0',
    '1300 asset 2000 600 1400 0',
    '1400 asset 750 0 750 0',
    '1500 asset 3100 0 3100 0',
    '1590 asset 0 50 0 50',
    '2100 liability 300 2300 0 2000',
    '2200 liability 15 180 0 165',
    '3100 equity 0 5150 0 5150',
    '3900 equity 0 1500 0 1500',
    '4100 revenue 0 1200 0 1200',
    '4200 revenue 100 0 100 0',
    '4300 revenue 0 10 0 10',
    '5100 expense 600 0 600 0',
    '5400 expense 200 0 200 0',
    '5500 expense 50 0 50 0',
  ])
  // the bank gets as much as it pays
  const twoDays = await request('accounting:trial-balance', { from: '2026-03-02', to: '2026-03-03' })
  // The bank's row stays although its balance is zero, because something was booked on it in these
  // days.
  expect(shown(twoDays.rows)).toEqual([
    '1110 asset 0 300 0 300',
    '1120 asset 300 300 0 0',
    '2100 liability 300 0 300 0',
  ])
  expect(twoDays).toMatchObject({ totalDebitCents: 300, balanced: true })

  // Rows are sorted by code, so the first one is the cash account, 1110.
  const accountId = trial.rows[0]?.accountId ?? ''
  const ledger = await request('accounting:ledger', { accountId, from: '2026-02-15', to: '2026-03-04' })
  // Before 15 February the cash held 1000 + 1150 = 2150. Then -115, -300 and +5000 lead to 6735.
  expect(ledger).toMatchObject({ openingCents: 2150, closingCents: 6735 })
  expect(ledger.account).toEqual({
    id: accountId,
    code: '1110',
    nameAr: 'الصندوق',
    nameEn: 'Cash on hand',
    normalSide: 'debit',
  })
  // Entry 13 comes first: rows follow the date and not the number, and the running balance in the
  // last column depends on that order.
  expect(ledger.rows.map(row => Object.values(row).map(String).join(' '))).toEqual([
    '13 2026-02-15T09:00:00.000Z sale_return sale_return null 0 115 2035',
    '6 2026-03-03T09:00:00.000Z manual manual null 0 300 1735',
    '7 2026-03-04T09:00:00.000Z cash_tx cash_tx null 5000 0 6735',
  ])
  // Nothing is booked on the account after 1 April, so the opening balance is carried to the end
  // unchanged.
  const later = await request('accounting:ledger', { accountId, from: '2026-04-02' })
  expect(later).toMatchObject({ openingCents: 6595, closingCents: 6595, rows: [] })
  // Without a first day nothing comes before the period, so even the opening entry counts as a
  // movement.
  expect(await request('accounting:ledger', { accountId })).toMatchObject({
    openingCents: 0,
    closingCents: 6595,
  })
  await expect(request('accounting:ledger', { accountId: 'unknown' })).rejects.toMatchObject({
    code: 'AUTH_NOT_FOUND',
    message: 'Account not found.',
  })

  const income = await request('accounting:income-statement')
  expect(shown(income.rows)).toEqual([
    '4100 revenue sales_revenue 1200',
    '4200 revenue sales_returns -100',
    '4300 revenue other_income 10',
    '5100 expense cogs 600',
    '5400 expense general_expense 200',
    '5500 expense depreciation_expense 50',
  ])
  // Revenue is 1200 - 100 + 10 = 1110 and expenses are 600 + 200 + 50 = 850, which leaves 260. The
  // gross profit leaves out the other income: 1100 - 600 = 500.
  expect(income).toMatchObject({
    revenueCents: 1110,
    expenseCents: 850,
    cogsCents: 600,
    salesRevenueCents: 1100,
    otherIncomeCents: 10,
    grossProfitCents: 500,
    netProfitCents: 260,
  })

  const sheet = await request('accounting:balance-sheet')
  // Balances against the usual side of their group are negative and not moved to the other group:
  // the overdrawn bank and the accumulated depreciation both stay among the assets.
  expect([sheet.assets, sheet.liabilities, sheet.equity].map(shown)).toEqual([
    ['1110 6595', '1120 -2950', '1200 230', '1300 1400', '1400 750', '1500 3100', '1590 -50'],
    ['2100 2000', '2200 165'],
    ['3100 5150', '3900 1500'],
  ])
  // Profit that no closing has moved to equity yet is shown as current earnings and counts in the
  // equity: 5150 + 1500 + 260 = 6910, and with 2165 of liabilities that makes 9075.
  expect(sheet).toMatchObject({
    currentEarningsCents: 260,
    totalAssetsCents: 9075,
    totalLiabilitiesCents: 2165,
    totalEquityCents: 6910,
    balanced: true,
  })
  // the sale of the day is in it
  expect(await request('accounting:balance-sheet', { asOf: '2026-02-01' })).toMatchObject({
    currentEarningsCents: 400,
    totalAssetsCents: 2050,
    balanced: true,
  })

  // Output VAT is 150 + 30 - 15 = 165 and input VAT 300 + 450 = 750, so the shop gets 585 back and
  // the net figure is negative.
  expect(await request('accounting:vat-return', { from: '2026-02-01', to: '2026-03-31' })).toEqual({
    taxableSalesCents: 1200,
    salesReturnsCents: 100,
    netTaxableSalesCents: 1100,
    outputVatCents: 165,
    inputVatCents: 750,
    netVatPayableCents: -585,
  })

  const flow = await request('accounting:cash-flow')
  // A row is a section and a source, with what came in and what went out. The source alone doesn't
  // decide the section: the owner's 5000 is financing, while the other cash transactions are
  // operating.
  expect(flow.rows.map(row => Object.values(row).join(' '))).toEqual([
    'financing cash_tx 5000 0',
    // it also buys an asset
    'financing manual 50 0',
    'investing asset_acquisition 0 3450',
    'operating cash_tx 10 200',
    'operating sale 1150 0',
    'operating sale_return 0 115',
    'operating supplier_payment 0 300',
  ])
  // Cash and bank count together: 1500 + 545 - 3450 + 5050 = 3645, which is also 6595 - 2950 from
  // the trial balance.
  expect(flow).toMatchObject({
    openingCents: 1500,
    operatingCents: 545,
    investingCents: -3450,
    financingCents: 5050,
    netChangeCents: 2145,
    closingCents: 3645,
    reconciles: true,
  })
  // Within a period the opening figure has to include what came before it: 1735 in cash and 500 in
  // the bank.
  expect(await request('accounting:cash-flow', { from: '2026-03-04', to: '2026-03-05' })).toMatchObject({
    openingCents: 2235,
    netChangeCents: 1550,
    closingCents: 3785,
    reconciles: true,
  })

  const centers = await request('accounting:cost-center-report')
  // Sorted by code, with what has no centre last. The profits add up to the 260 of the income
  // statement: -200 + 300 + 160.
  expect(centers.rows.map(row => Object.values(row))).toEqual([
    [airport.id, 'AIRPORT', 'Airport', 0, 200, -200],
    [olaya.id, 'OLAYA', 'Olaya', 900, 600, 300],
    [null, '', '', 210, 50, 160],
  ])

  // 37 days after the sale
  using _clock = testClock('2026-03-19T09:00:00.000Z')
  expect((await request('accounting:aging', { kind: 'customer' })).parties).toEqual([
    {
      partyId: noor,
      name: 'Noor',
      totalCents: 230,
      currentCents: 0,
      d30Cents: 230,
      d60Cents: 0,
      d90Cents: 0,
      over90Cents: 0,
    },
  ])
})

const DAY_MS = 86_400_000
const AS_OF = '2026-12-31T09:00:00.000Z'

// The same cases run for both kinds of party, since the rules for settling are meant to be the
// same and only the sides differ.
test.each(['customer', 'supplier'] as const)('what a %s owes or is owed, by age', async kind => {
  const { request, write } = await openLedger('2026-01-01')
  // items and payments by their age in days, and what is left in each bucket
  const cases: [party: string, items: Record<string, number>, left?: number[]][] = [
    ['owes 30 as well', { 3: 30 }, [30, 0, 0, 0, 0]],
    ['paid a part yesterday', { 45: 1000, 1: -300 }, [0, 700, 0, 0, 0]],
    ['at the edges', { 30: 1, 30.9999: 2, 31: 4, 61: 8, 91: 16, 120: 32, 121: 64 }, [3, 4, 8, 48, 64]],
    ['paid before buying', { 100: -50, 40: 80 }, [0, 30, 0, 0, 0]],
    ['paid the oldest', { 130: 100, 95: 100, 10: 100, 5: -150 }, [100, 0, 0, 50, 0]],
    ['has paid all', { 10: 50, 5: -50 }],
    ['has paid too much', { 100: 50, 5: -60 }],
    ['buys tomorrow', { '-1': 10 }],
  ]
  // What a customer owes is a debit on receivables and what is owed to a supplier a credit on
  // payables, so the sign turns one table of cases into both.
  const sign = kind === 'customer' ? 1 : -1
  const control = kind === 'customer' ? 'receivables' : 'payables'
  // Whole-number keys of an object come in ascending order, however they are written above. The
  // payment of one day ago is thus written before the debt of 45 days ago, and the ages must come
  // from the dates.
  for (const [partyId, items] of cases)
    for (const [days, cents] of Object.entries(items)) {
      const date = new Date(Date.parse(AS_OF) - Number(days) * DAY_MS).toISOString()
      // The name of the case serves as the party's id. No such party is created, and the report
      // shows the id as its name, by which the results are looked up below.
      write('manual', date, { [control]: sign * cents, cash: -sign * cents }, { partyType: kind, partyId })
    }
  const { parties, totals } = await request('accounting:aging', { kind, asOf: AS_OF })
  const buckets = ({ currentCents, d30Cents, d60Cents, d90Cents, over90Cents }: typeof totals) => [
    ...[currentCents, d30Cents, d60Cents, d90Cents, over90Cents],
  ]
  const byParty = new Map(parties.map(party => [party.name, buckets(party)]))
  // A case without expected buckets compares undefined with undefined, which proves that a party
  // with nothing left to pay isn't listed, nor one that has paid too much or has only an item
  // dated tomorrow.
  expect(cases.map(([party]) => [party, byParty.get(party)])).toEqual(
    cases.map(([party, , left]) => [party, left]),
  )
  // the largest first; of equals, whoever came first
  expect(parties.map(party => party.totalCents)).toEqual([700, 150, 127, 30, 30])
  // Both have 30 left, but one first appears 100 days ago and the other 3 days ago. The order of
  // writing would have put them the other way round.
  expect(parties.slice(3).map(({ partyId }) => partyId)).toEqual(['paid before buying', 'owes 30 as well'])
  // The overpayment of 10 doesn't lower the totals: 700 + 150 + 127 + 30 + 30 = 1037.
  expect([...buckets(totals), totals.totalCents]).toEqual([133, 734, 8, 98, 64, 1037])
})

test('a payment or return settles the purchase that it names, and what it leaves over the oldest one', async () => {
  using clock = testClock('2027-01-01T09:00:00.000Z')
  const shop = await openTestShop()
  const { request } = shop
  const tea = await createProduct(shop)
  // Without VAT from the supplier a purchase is just quantity times price: 200, 400 and 800.
  const supplierId = await createSupplier(shop, { profile: { vatStatus: 'unregistered' } })
  await request('accounting:enable', { openingCash: 0, openingBank: 0 })
  const purchases = []
  // The days are 40 apart, so on the last of them the purchases are 80, 40 and 0 days old and each
  // falls into a bucket of its own.
  for (const [day, unitPrice] of [
    ['2027-01-02', 100],
    ['2027-02-11', 200],
    ['2027-03-23', 400],
  ] as const) {
    await closeUntil(shop, clock, `${day}T12:00`)
    purchases.push(await buy(shop, supplierId, [{ productId: tea, quantity: 2, unitPrice }]))
  }
  const [, second, third] = purchases
  /** What is open of each, oldest first, which the purchases list shows as well. */
  async function open() {
    const { totals } = await request('accounting:aging', { kind: 'supplier' })
    const byAge = [totals.d60Cents, totals.d30Cents, totals.currentCents].map(fromCents)
    const { items } = await request('purchases:list', { kind: 'purchase' })
    // The list has the newest purchase first and is reversed to match the buckets. Comparing on
    // each call makes sure that both places settle payments alike.
    expect(items.map(({ balanceDue }) => balanceDue).reverse()).toEqual(byAge)
    return byAge
  }
  expect(await open()).toEqual([200, 400, 800])
  const payment = { supplierId, method: 'transfer', amount: 500 }
  // It names the newest purchase, so 800 falls to 300 although older ones are still open.
  await request('suppliers:record-payment', { ...payment, purchaseId: third?.id })
  expect(await open()).toEqual([200, 400, 300])
  // One of the two pieces goes back at 200, which comes off the second purchase and not the
  // oldest.
  await returnToSupplier(shop, { id: second?.id ?? '' }, { [tea]: 1 })
  expect(await open()).toEqual([200, 200, 300])
  // This payment names no purchase: 200 of it closes the oldest one and the other 50 takes the
  // second from 200 to 150.
  await request('suppliers:record-payment', { ...payment, amount: 250 })
  expect(await open()).toEqual([0, 150, 300])

  // a payment that is taken out of the books leaves its purchase open, and as old as it was
  const [paid] = (await request('accounting:journal', { sourceType: 'supplier_payment' })).items.slice(-1)
  // The last item of the list is the earlier payment, the 500 for the third purchase. Without it
  // that purchase is back at 800, still in the bucket for the newest.
  await request('accounting:reverse', { entryId: paid?.id, reason: 'The bank sent it back' })
  const { totals } = await request('accounting:aging', { kind: 'supplier' })
  expect(totals).toMatchObject({ d30Cents: 150_00, currentCents: 800_00 })
})

test('neither closing a year nor taking that back changes what was earned in any period', async () => {
  const { request, write } = await openLedger('2026-12-01')
  const { id: costCenterId } = await request('accounting:create-cost-center', { code: 'A', name: 'A' })
  write('sale', '2026-12-02', { cash: 1150, sales_revenue: -1000, vat_output: -150 }, { costCenterId })
  write('sale_return', '2026-12-03', { sales_returns: 100, vat_output: 15, cash: -115 })
  write('cash_tx', '2026-12-04', { general_expense: 200, cash: -200 })
  write('sale', '2027-01-02', { cash: 23, sales_revenue: -20, vat_output: -3 })
  // From here on it is January, so 2026 is over and can be closed.
  using _clock = testClock('2027-01-10T09:00:00.000Z')

  // The closed year, the month after it and all time: a closing that was counted would show in the
  // first and the last.
  const periods = [{ from: '2026-12-01', to: '2026-12-31' }, { from: '2027-01-01', to: '2027-01-31' }, {}]
  // Called before the closing, after it and after its reversal, so that whole reports are compared
  // and not just the profit.
  const earned = () =>
    Promise.all(
      periods.map(async period => [
        await request('accounting:income-statement', period),
        await request('accounting:vat-return', period),
        await request('accounting:cost-center-report', period),
        await request('accounting:budget-vs-actual', { year: Number(period.to?.slice(0, 4) ?? 2026) }),
      ]),
    )
  const equity = async () => {
    const { equity, currentEarningsCents, balanced } = await request('accounting:balance-sheet')
    return [shown(equity), currentEarningsCents, balanced]
  }
  const before = await earned()
  // December earns 1000 - 100 - 200 = 700 and January 20.
  expect(before.map(([income]) => income)).toMatchObject([
    { netProfitCents: 700 },
    { netProfitCents: 20 },
    { netProfitCents: 720 },
  ])
  expect(await equity()).toEqual([[], 720, true])

  await request('accounting:close-year', { year: 2026 })
  expect(await earned()).toEqual(before)
  // The closing moves 700 of the earnings to account 3300 and leaves the 20 of the new year.
  expect(await equity()).toEqual([['3300 700'], 20, true])
  const december = await request('accounting:trial-balance', periods[0])
  // Unlike the reports on profit, the trial balance does show the closing: the 1000 of sales is
  // debited again, which brings the account to zero.
  expect(shown(december.rows)).toContain('4100 revenue 1000 1000 0 0')

  const { items } = await request('accounting:journal', { sourceType: 'year_close' })
  await request('accounting:reverse', { entryId: items[0]?.id, reason: 'Too early' })
  // The reversal is left out of the sums like the closing itself. If only one of the two were,
  // December would be off by what was closed.
  expect(await earned()).toEqual(before)
  expect(await equity()).toEqual([[], 720, true])
})

test('a budget is compared before there are books', async () => {
  const { request } = await openTestShop()
  const account = (code: string, type: string) =>
    request('accounting:create-account', { code, nameAr: code, nameEn: code, type })
  const [sales, rent, tea] = [
    await account('410', 'revenue'),
    await account('510', 'expense'),
    await account('520', 'expense'),
  ]
  // Month 0 holds the budget for the whole year, 1 to 12 those of single months.
  const set = (month: number, amounts: [{ id: string }, number][]) =>
    request('accounting:set-budget', {
      year: 2026,
      month,
      lines: amounts.map(([{ id }, amount]) => ({ accountId: id, amount })),
    })
  await set(0, [
    [sales, 12.06],
    [rent, 10],
  ])
  await set(3, [
    [sales, 5],
    [tea, 2],
  ])
  // Tea has budgets for single months only, so its year is their sum: 200 + 150 = 350.
  await set(4, [[tea, 1.5]])
  // Nothing is booked, so each variance is the budget with its sign turned. The budgeted profit
  // comes last.
  const budgetOf = async (month?: number) => {
    const { rows, budgetProfitCents } = await request('accounting:budget-vs-actual', { year: 2026, month })
    return [...rows.map(row => `${row.code} ${row.budgetCents} ${row.varianceCents}`), budgetProfitCents]
  }
  // the annual budget goes before the sum of the months
  expect(await budgetOf()).toEqual(['410 1206 -1206', '510 1000 -1000', '520 350 -350', -144])
  // A budget of the month itself goes before a share of the annual one: sales have 500, while rent
  // gets 1000 / 12, rounded to 83. The profit is 500 - 83 - 200 = 217.
  expect(await budgetOf(3)).toEqual(['410 500 -500', '510 83 -83', '520 200 -200', 217])
  // a twelfth of 1206 is 100.5
  expect(await budgetOf(5)).toEqual(['410 101 -101', '510 83 -83', 18])
  expect(await request('accounting:cost-center-report')).toEqual({ rows: [] })
  expect(await request('accounting:integrity')).toMatchObject({ enabled: false, healthy: false })
})

test('what was sold a moment ago is in the books, and records that differ from them are named', async () => {
  using _clock = testClock('2027-03-01T09:00:00.000Z')
  const shop = await openTestShop()
  const { db, request } = shop
  const tea = await createProduct(shop, { purchasePrice: 6, sellingPrice: 11.5, initialStock: 10 })
  const { id: noor } = await request('customers:create', { name: 'Noor', creditLimit: 100 })
  await startShift(shop)
  await request('accounting:enable', { openingCash: 0, openingBank: 0 })
  await sell(shop, [{ productId: tea }], onAccount(noor, 11.5))
  // Nothing here waits for the sale to be posted, as the request does that itself. The price
  // includes VAT: 1000 net less a cost of 600 leaves 400.
  expect(await request('accounting:income-statement')).toMatchObject({ netProfitCents: 400 })

  await buy(shop, await createSupplier(shop), [{ productId: tea }])
  // Two of these are made and the one paid in cash is disposed of, so both the books and the
  // records should count a single oven of 900.
  const oven = { name: 'Oven', cost: 9, salvage: 0, usefulLifeMonths: 9, purchaseDate: '2027-03-01' }
  const { id: assetId } = await request('accounting:create-asset', { ...oven, fundedFrom: 'cash' })
  await request('accounting:create-asset', { ...oven, fundedFrom: 'opening' })
  await request('accounting:dispose-asset', { assetId, proceeds: 0, receivedIn: 'cash', date: '2027-03-01' })
  const checked = async () => {
    const { checks, healthy } = await request('accounting:integrity')
    // A line reads: id, whether it agrees, the ledger's figure, the records' figure.
    return [healthy, ...checks.map(({ id, ok, ...cents }) => [id, ok, ...Object.values(cents)].join(' '))]
  }
  // The backreference asks for two equal amounts without saying which, since the total isn't what
  // this test is about.
  const balanced = expect.stringMatching(/^trial_balance true (\d+) \1$/)
  // Stock is 6000 at first, less 600 sold, plus 1150 bought.
  expect(await checked()).toEqual([
    ...[true, balanced, 'inventory true 6550 6550', 'receivables true 1150 1150'],
    ...['payables true 1150 1150', 'fixed_assets true 900 900', 'depreciation true 0 0'],
  ])
  // Changing the records directly leaves the journal as it is. Each figure is off by a different
  // amount, so a mix-up between checks would show. The disposed oven is changed too but isn't
  // counted, so the assets come to 904 and not 908.
  db.execute(`
    UPDATE "ProductCostState" SET "valueCents" = "valueCents" + 1;
    UPDATE "Customer" SET "balanceCents" = "balanceCents" + 2;
    UPDATE "Supplier" SET "balanceCents" = "balanceCents" + 3;
    UPDATE "FixedAsset" SET "costCents" = "costCents" + 4, "accumulatedCents" = 5`)
  expect(await checked()).toEqual([
    ...[false, balanced, 'inventory false 6550 6551', 'receivables false 1150 1152'],
    ...['payables false 1150 1153', 'fixed_assets false 900 904', 'depreciation false 0 5'],
  ])
})
