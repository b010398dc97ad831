/*
 * Runs the live views against a real test shop and compares them with figures that were worked out
 * by hand. The first test trades across midnight in Riyadh and reads every view of that one store,
 * so its figures depend on each other: a changed sale in tradeOverMidnight moves stock, money,
 * alerts and the statement alike. The later tests each open a shop of their own for the café, the
 * product search, the ranges of sales, the limit of alerts and an empty store. The clock is set by
 * hand wherever a boundary in time matters.
 */
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { productBatches } from '#main/catalog/stock/tables.ts'
import { findRow } from '#main/runtime/index.ts'
import { customerPayments, customers } from '#main/sales/tables.ts'
import { branchProfiles } from '#main/settings/tables.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { insertDevice, insertEInvoice } from '#main/testing/test-e-invoice.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'
import { liveViews } from './live-views.ts'

const MINUTE = 60_000

/** As it arrives at the phone, without the fields that have no value. */
const received = async <View>(view: Promise<View>): Promise<View> => JSON.parse(JSON.stringify(await view))

// Every expected figure was worked out by hand. Prices include 15 % VAT: 11.50 are 10.00 and 1.50.

/** Ends at 00:20 on 5 March 2027, in a store that has sold since 23:50. */
async function tradeOverMidnight(clock: ReturnType<typeof testClock>) {
  const shop = await openTestShop()
  const { db, request } = shop
  await request('settings:update-branch', { name: 'Old Town', code: 'OT', templateLayout: 'retail' })
  const { id: categoryId } = await request('categories:create', { name: 'Drinks' })
  // Of the 20, 4 are sold yesterday, then 3 and 2 today, and 1 comes back: 12 remain. The barcodes
  // are given out of order, to show that the first one given is reported, not the lowest.
  const tea = await createProduct(shop, {
    sku: 'TEA',
    name: 'Tea',
    nameAr: 'شاي',
    categoryId,
    barcodes: [{ barcode: '6281' }, { barcode: '6280' }],
    purchasePrice: 4,
    sellingPrice: 11.5,
    initialStock: 20,
  })
  const honeyPrices = { purchasePrice: 10, sellingPrice: 23 }
  // One of the five is sold later. The 4 left equal the minimum, which already counts as low.
  const honey = await createProduct(shop, { name: 'Honey', ...honeyPrices, initialStock: 5, minStock: 4 })
  // Has no stock at all, so it must be reported as out of stock and not also as low.
  const cake = await createProduct(shop, { name: 'Cake', minStock: 2 })
  const milk = await createProduct(shop, { name: 'Milk', purchasePrice: 3, trackExpiry: true })
  // A supply isn't in the list of products, but it can be read by its id and raises an alert.
  const napkins = await createProduct(shop, { name: 'Napkins', itemKind: 'supply' })
  // Disabled, so it must be missing from the list and from the alerts, although it has no stock.
  await request('products:disable', await createProduct(shop, { name: 'Old tea' }))
  const { id: noor } = await request('customers:create', { name: 'Noor', phone: '0501234567' })
  // Must not appear in the list of customers either.
  await request('customers:disable', (await request('customers:create', { name: 'Fahd' })).id)
  await startShift(shop)
  // Sold at 23:50, before midnight: 46.00 that belong to 4 March in the trend and not to today's
  // figures.
  const yesterdays = await sell(shop, [{ productId: tea, quantity: 4 }])
  await clock.advance(30 * MINUTE)

  // in exactly seven days, at this moment, and a moment ago
  for (const [quantity, expiresAt] of [
    [2, '2027-03-11T21:20:00.000Z'],
    [4, '2027-03-04T21:20:00.000Z'],
    [8, '2027-03-04T21:19:59.999Z'],
  ] as const)
    await request('inventory:receive', { productId: milk, quantity, expiresAt })
  // The batch is found by its quantity, so no other may hold 4 at this point. The honey gets down
  // to 4 only with the sale below, which must therefore come later.
  db.transaction(tx =>
    tx.update(productBatches).set({ condition: 'damaged' }).where(eq(productBatches.quantityOnHand, 4)).run(),
  )

  // 34.50 paid with 50.00
  const cash = [{ method: 'cash', amount: 50 }] as const
  const inCash = await sell(shop, [{ productId: tea, quantity: 3 }], { payments: [...cash] })
  const byCard = await sell(shop, [{ productId: honey }], { payments: [{ method: 'card', amount: 23 }] })
  // Nothing is paid yet: 23.00 become Noor's debt.
  const owed = await sell(shop, [{ productId: tea, quantity: 2 }], onAccount(noor, 23))
  // The goods were sold yesterday, but their return counts today, at 11.50.
  await returnGoods(shop, yesterdays, { [tea]: 1 })
  // Charges 2.30 more for the honey, which are 2.00 and 0.30 VAT. The quantity sold stays 1.
  await writeDebitNote(shop, byCard, { [honey]: 2.3 }, { paymentMethod: 'card' })
  // Leaves 18.00 of the 23.00 owed.
  await request('customers:record-payment', { customerId: noor, method: 'cash', amount: 5 })
  const deviceId = insertDevice(db)
  // Two are submitted, which the views count as pending. The return and the debit note get no
  // e-invoice.
  for (const [{ id: saleId }, status] of [
    [yesterdays, 'accepted'],
    [inCash, 'submitted'],
    [byCard, 'submitted'],
    [owed, 'rejected'],
  ] as const)
    insertEInvoice(db, { saleId, deviceId, status })
  return { db, categoryId, tea, honey, cake, milk, napkins, noor, owed }
}

test("every view shows a store's day", async () => {
  inRiyadh()
  // This is 23:50 on 4 March in Riyadh. The helper moves the clock on by thirty minutes, past
  // midnight.
  using clock = testClock('2027-03-04T20:50:00.000Z')
  const { db, categoryId, tea, honey, cake, milk, napkins, noor, owed } = await tradeOverMidnight(clock)
  const now = '2027-03-04T21:20:00.000Z'
  const views = liveViews(db)

  expect(await received(views.branches())).toEqual([
    { id: 'default', name: 'Old Town', code: 'OT', templateLayout: 'retail', isCurrent: true },
  ])

  // Tea: 3 + 2 − 1 = 4 pieces at 11.50. Honey: 23.00 and the 2.30 charged later, still for one
  // piece.
  const topProducts = [
    { id: tea, name: 'Tea', qty: 4, revenueCents: 4600 },
    { id: honey, name: 'Honey', qty: 1, revenueCents: 2530 },
  ]
  // The two lists are taken out to be checked on their own below. The id "any" belongs to no
  // branch and is handed back as it came.
  const { recentSales, trend7d, ...overview } = await received(views.overview('any'))
  expect(overview).toEqual({
    branchId: 'any',
    businessMode: 'retail',
    // 34.50 + 23.00 + 23.00 + 2.30, and 11.50 came back
    todaySalesCents: 8280,
    returnsCents: 1150,
    todayNetCents: 7130,
    todayTransactions: 5,
    avgInvoiceCents: 1426,
    // four teas at 10.00 − 4.00, a honey at 20.00 − 10.00, and 2.00 that were charged later
    todayProfitCents: 3600,
    cashSalesCents: 2300,
    cardSalesCents: 2530,
    creditSalesCents: 2300,
    lowStockCount: 1,
    outOfStockCount: 2,
    expiringCount: 1,
    receivablesCents: 1800,
    receivablesCustomers: 1,
    zatcaPending: 2,
    zatcaRejected: 1,
    topProducts,
    cashVarianceCents: 0,
    shiftOpen: false,
  })
  expect(trend7d).toHaveLength(7)
  // The days are those of Riyadh: the sale at 20:50 UTC falls on the 4th, the ones at 21:20 UTC on
  // the 5th. The 5th has 4 orders, where the overview above counts 5 transactions.
  expect(trend7d.slice(-3)).toEqual([
    { date: '2027-03-03', label: '03-03', netSalesCents: 0, orders: 0 },
    { date: '2027-03-04', label: '03-04', netSalesCents: 4600, orders: 1 },
    { date: '2027-03-05', label: '03-05', netSalesCents: 7130, orders: 4 },
  ])
  expect(await received(views.report('any', 'week'))).toEqual({
    range: 'week',
    salesCents: 8280,
    netCents: 7130,
    profitCents: 3600,
    transactions: 5,
    avgInvoiceCents: 1426,
    topProducts,
    slowProducts: [],
    cashSalesCents: 2300,
    cardSalesCents: 2530,
    creditSalesCents: 2300,
    receivablesCents: 1800,
    inventoryValueCents: 0,
  })

  // Newest first, although the last five share one moment. Yesterday's sale is included, so this
  // list isn't limited to today.
  expect(recentSales.map(({ kind, totalCents }) => [kind, totalCents])).toEqual([
    ['debit', 230],
    ['return', 1150],
    ['sale', 2300],
    ['sale', 2300],
    ['sale', 3450],
    ['sale', 4600],
  ])
  // Two teas at 11.50 are 23.00, of which 20.00 are net and 3.00 are VAT.
  const sale = {
    id: owed.id,
    invoiceNumber: 'INV-000004',
    kind: 'sale',
    status: 'completed',
    branchId: 'default',
    cashierName: 'owner',
    customerId: noor,
    customerName: 'Noor',
    subtotalCents: 2300,
    discountCents: 0,
    taxCents: 300,
    totalCents: 2300,
    lines: [
      {
        productId: tea,
        productName: 'Tea',
        quantity: 2,
        unitPriceCents: 1150,
        discountCents: 0,
        taxCents: 300,
        lineTotalCents: 2300,
      },
    ],
    payments: [{ method: 'credit', amountCents: 2300 }],
    zatcaStatus: 'pending',
    completedAt: now,
  }
  // The third newest is the sale on account. The list and the single read must give the same
  // record.
  expect(recentSales[2]).toEqual(sale)
  expect(await received(views.sale(owed.id))).toEqual(sale)
  // The note of 50.00 that was handed over, not the 34.50 that were due.
  expect(recentSales[4]).toMatchObject({ payments: [{ method: 'cash', amountCents: 5000 }] })
  // Nobody was named at this sale, so the field has to be absent rather than null.
  expect(recentSales[4]).not.toHaveProperty('customerName')

  const products = await received(views.products('all', ''))
  // Sorted by name, without the supply and the disabled product.
  expect(products.map(({ name }) => name)).toEqual(['Cake', 'Honey', 'Milk', 'Tea'])
  expect(products[3]).toEqual({
    id: tea,
    sku: 'TEA',
    name: 'Tea',
    barcode: '6281',
    nameAr: 'شاي',
    categoryId,
    categoryName: 'Drinks',
    purchasePriceCents: 400,
    sellingPriceCents: 1150,
    taxRateBps: 1500,
    quantityOnHand: 12,
    minStock: 0,
    trackExpiry: false,
    expiredQty: 0,
    damagedQty: 0,
    stockValueCents: 4800,
    sales7dQty: 0,
    sales7dRevenueCents: 0,
    isActive: true,
  })
  // On hand are 2 + 4 + 8 = 14, worth 3.00 each. The batch that expires at this very moment is
  // damaged and counts only as that, so the nearest expiry is the one in seven days.
  expect(products[2]).toMatchObject({
    quantityOnHand: 14,
    nearestExpiry: '2027-03-11T21:20:00.000Z',
    expiredQty: 8,
    damagedQty: 4,
    stockValueCents: 4200,
  })
  expect(await received(views.product(milk))).toEqual(products[2])
  // Found by its id, although the list above leaves it out.
  expect(await views.product(napkins)).toMatchObject({ name: 'Napkins', quantityOnHand: 0 })

  const alerts = await received(views.alerts())
  // The critical ones lead, though the honey was created before the cake. Within a severity the
  // order is that of creation, and the e-invoices come last. A product without an Arabic name
  // keeps its only name in the Arabic title.
  expect(alerts.map(alert => [alert.severity, alert.title, alert.titleAr])).toEqual([
    ['critical', 'Cake out of stock', 'نفاد Cake'],
    ['critical', 'Napkins out of stock', 'نفاد Napkins'],
    ['warning', 'Honey low stock', 'مخزون منخفض Honey'],
    ['warning', 'Milk expiring soon', 'قرب انتهاء Milk'],
    ['warning', '2 invoices pending', '2 فواتير معلقة'],
  ])
  // The dates are matched loosely, since their exact wording comes from the locale data of the
  // runtime. The batch expires at 21:20 UTC on the 11th, which is 00:20 on the 12th in Riyadh.
  expect(alerts.map(alert => [alert.description, alert.descriptionAr])).toEqual([
    ['Quantity 0', 'الكمية صفر'],
    ['Quantity 0', 'الكمية صفر'],
    ['Quantity 4 ≤ min 4', 'الكمية 4'],
    [expect.stringMatching(/^Batch expires .*12 March 2027.*00:20/), expect.stringMatching(/^تنتهي .*2027/)],
    ['ZATCA queue', 'قائمة انتظار هيئة الزكاة'],
  ])
  const createdAt = now
  expect(alerts[0]).toMatchObject({
    id: `out-${cake}`,
    kind: 'out_of_stock',
    createdAt,
    entityType: 'product',
    entityId: cake,
  })
  expect(alerts[4]).toMatchObject({ id: 'zatca-pending', kind: 'zatca', createdAt, entityType: 'zatca' })

  const customer = {
    id: noor,
    name: 'Noor',
    phone: '0501234567',
    balanceCents: 1800,
    creditLimitCents: 0,
    lastTransactionAt: findRow(db, customers, noor)?.updatedAt,
    salesCount: 0,
    totalPurchasesCents: 0,
  }
  expect(await received(views.customers())).toEqual([customer])
  // The payment is the only one in the shop. Its id isn't known beforehand, so it is read back
  // from the table.
  const { id: paymentId = '' } = db.select().from(customerPayments).get() ?? {}
  // Sale and payment share one moment. The sale is counted first, giving 2300, then the payment,
  // giving 1800, and the list shows them in reverse. The payment has no reference, so the first
  // six characters of its id stand in.
  expect(await received(views.customer(noor))).toEqual({
    customer,
    statement: [
      {
        id: paymentId,
        date: now,
        kind: 'payment',
        reference: paymentId.slice(0, 6),
        amountCents: 500,
        balanceAfterCents: 1800,
      },
      {
        id: owed.id,
        date: now,
        kind: 'sale',
        reference: 'INV-000004',
        amountCents: 2300,
        balanceAfterCents: 2300,
      },
    ],
  })

  // No configuration was stored, yet the e-invoices are counted: the two submitted ones are the
  // pending ones.
  expect(await received(views.zatca())).toEqual({
    environment: 'not_configured',
    isEnabled: false,
    complianceOk: false,
    productionOk: false,
    accepted: 1,
    pending: 2,
    rejected: 1,
    failed: 0,
    recentErrors: [],
  })
})

test("a café's overview has its tables and the kitchen's orders", async () => {
  using _ = testClock()
  const shop = await openTestShop()
  const { request } = shop
  await request('settings:update-branch', { name: 'Café', code: 'C', templateLayout: 'cafe' })
  const { restaurant } = await received(liveViews(shop.db).overview('default'))
  // Without tables and sales the section is still there, and the average is 0 rather than a
  // division by zero.
  expect(restaurant).toMatchObject({ openTables: 0, occupiedTables: 0, avgOrderCents: 0, tables: [] })

  const { id: areaId } = await request('tables:save-area', { name: 'Roof' })
  const { id: roof } = await request('tables:save-table', { code: 'R1', areaId, seats: 2 })
  // Has neither an area nor seats, so the defaults "Hall" and 4 must show up below.
  const { id: hall } = await request('tables:save-table', { code: 'H1' })
  // Creates an order and leads it through the given statuses one after the other. Without a status
  // it stays pending.
  const order = async (fields: object, ...statuses: readonly string[]) => {
    const { id: orderId } = await request('restaurant-orders:create', fields)
    for (const status of statuses) await request('restaurant-orders:set-status', { orderId, status })
  }
  await order({ tableId: roof }, 'preparing')
  // A second order at the same table. The table must go on showing the older one, which is being
  // prepared.
  await order({ tableId: roof })
  // A cancelled order isn't open, so this table counts as free.
  await order({ tableId: hall }, 'cancelled')
  // Belongs to no table: it counts in the kitchen but occupies nothing.
  await order({ orderType: 'takeaway' }, 'preparing', 'ready')
  await startShift(shop)
  const coffee = await createProduct(shop, { sellingPrice: 11.5 })
  await sell(shop, [{ productId: coffee }])
  await sell(shop, [{ productId: coffee, quantity: 2 }])

  // No order was completed here, so completedToday comes from the two sales, and the average is
  // (1150 + 2300) / 2 = 1725.
  expect(await received(liveViews(shop.db).overview('default'))).toMatchObject({
    businessMode: 'restaurant',
    restaurant: {
      openTables: 2,
      occupiedTables: 1,
      pendingOrders: 1,
      preparingOrders: 1,
      readyOrders: 1,
      completedToday: 2,
      avgOrderCents: 1725,
      tables: [
        {
          id: roof,
          code: 'R1',
          areaName: 'Roof',
          seats: 2,
          occupied: true,
          orderStatus: 'preparing',
          orderLabel: 'dine-in · preparing',
        },
        { id: hall, code: 'H1', areaName: 'Hall', seats: 4, occupied: false },
      ],
    },
  })
})

test('products are found by name, SKU or barcode, and filtered by their stock', async () => {
  using _ = testClock()
  const shop = await openTestShop()
  const create = (name: string, fields: object) => createProduct(shop, { name, ...fields })
  // The percent sign and the underscore are wildcards of LIKE. The next product would match "0%"
  // and "j_" as well if they weren't taken literally.
  await create('100% juice', { sku: 'J_1', initialStock: 2, minStock: 2 })
  await create('1000 napkins', { sku: 'JX1', barcodes: [{ barcode: '62810' }] })
  const soldOut = { trackExpiry: true, initialStock: 1, expiryDate: '2027-03-02' }
  // The sale below uses up this earlier batch, so that only the one of 2028 is left.
  const yoghurt = await create('yoghurt', soldOut)
  await shop.request('inventory:receive', { productId: yoghurt, quantity: 1, expiresAt: '2028-03-02' })
  await startShift(shop)
  await sell(shop, [{ productId: yoghurt }])

  // Taken off the object, so these views must work without "this".
  const { products, product } = liveViews(shop.db)
  // Each row is a filter, a search and the names expected, none if the row ends there. "YOG" shows
  // that case doesn't matter, "281" that part of a barcode is enough, and "out" with "juice" that
  // both conditions apply. The filter "constructor" is a name that plain objects inherit: it must
  // be treated as unknown, which shows everything that the search finds.
  for (const [filter, search, ...names] of [
    ['all', '', '100% juice', '1000 napkins', 'yoghurt'],
    ['all', 'YOG', 'yoghurt'],
    ['all', '0%', '100% juice'],
    ['all', 'j_', '100% juice'],
    ['all', '281', '1000 napkins'],
    ['low', '', '100% juice'],
    ['out', '', '1000 napkins'],
    ['out', 'juice'],
    ['expiring', '', 'yoghurt'],
    ['expired', ''],
    ['damaged', ''],
    ['constructor', 'yog', 'yoghurt'],
  ] as const)
    expect((await products(filter, search)).map(({ name }) => name)).toEqual(names)
  // the batch that is sold out would have expired earlier
  expect((await product(yoghurt))?.nearestExpiry?.slice(0, 4)).toBe('2028')
})

test('sales are listed from midnight, or from the same hour seven or thirty days ago', async () => {
  inRiyadh()
  using _ = testClock('2027-03-01T09:00:00.000Z') // noon
  const shop = await openTestShop()
  await startShift(shop)
  await sell(shop, [{ productId: await createProduct(shop, { sellingPrice: 1 }) }])
  const { sales } = liveViews(shop.db)
  // Each row is a moment and the number of sales seen then for today, week and month. Midnight in
  // Riyadh is 21:00 UTC, where today's list becomes empty. A sale exactly seven days old still
  // counts for the week, and one millisecond later it doesn't. The last row does the same for
  // thirty days.
  for (const [moment, ...lengths] of [
    ['2027-03-01T20:59:59.999Z', 1, 1, 1],
    ['2027-03-01T21:00:00.000Z', 0, 1, 1],
    ['2027-03-08T09:00:00.000Z', 0, 1, 1],
    ['2027-03-08T09:00:00.001Z', 0, 0, 1],
    ['2027-03-31T09:00:00.001Z', 0, 0, 0],
  ] as const) {
    // Replaces the outer clock for this round and is disposed of at its end.
    using _ = testClock(moment)
    const lists = await Promise.all(['today', 'week', 'month'].map(range => sales('default', range)))
    expect(lists.map(({ length }) => length)).toEqual(lengths)
  }
})

test('of the first fifty alerts, the critical ones come first', async () => {
  const shop = await openTestShop()
  // Makes 49 products, each with a stock equal to its minimum and therefore low.
  for (let number = 1; number < 50; number++)
    await createProduct(shop, { name: `Low ${number}`, initialStock: 1, minStock: 1 })
  await createProduct(shop, { name: 'Out' })
  await createProduct(shop, { name: 'Out too' })
  const alerts = await liveViews(shop.db).alerts()
  // There are 51 findings. The cut comes before the sorting by severity, so "Out too", created
  // last, is dropped although it is critical, and a single critical alert leads the list.
  expect(alerts).toHaveLength(50)
  expect(alerts.slice(0, 2).map(({ title }) => title)).toEqual(['Out out of stock', 'Low 1 low stock'])
})

test('a shop that has not begun has views too, and an unknown id has none', async () => {
  const { db } = await openTestShop()
  const views = liveViews(db)
  // With no documents at all, the average must be 0 and not the result of a division by zero.
  expect(await views.overview('x')).toMatchObject({
    todayNetCents: 0,
    avgInvoiceCents: 0,
    todayProfitCents: 0,
  })
  // The quote would break the statement if the id were pasted into its text. Bound as a value, it
  // is just an id that doesn't exist.
  for (const read of [views.sale, views.product, views.customer]) expect(await read("x' OR 1=1")).toBeNull()
  // Takes away the stored profile, so that the default branch has to step in.
  db.transaction(tx => tx.delete(branchProfiles).run())
  expect(await views.branches()).toMatchObject([
    { name: 'Main Branch', code: 'MAIN', templateLayout: 'retail' },
  ])
})
