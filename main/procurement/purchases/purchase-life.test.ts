/*
 * Takes one purchase of three products through receipt, a later payment and two partial returns,
 * and compares every place where it leaves a trace: the documents, the receipt text, batches,
 * stock values, the supplier's statement, the report, the audit trail and the stock events. The
 * steps build on each other, so a changed amount near the top shifts the figures further down.
 * Helpers at the end reduce lines, stock values and events to short rows.
 */
import { eq, sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import type { SafePurchaseSummary } from '#contract/purchases.ts'
import { auditLogs } from '#main/access/tables.ts'
import { productBatches } from '#main/catalog/stock/tables.ts'
import type { Reader } from '#main/runtime/index.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { createSupplier, REGISTERED_PROFILE, returnToSupplier } from '#main/testing/test-purchase.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

// Every figure here was worked out by hand.
test('a purchase is received, paid and returned in parts, and every halala is accounted for', async () => {
  // The clock is moved on before each later document, which gives every step its own time.
  using clock = testClock('2027-03-01T09:00:00.000Z')
  const shop = await openTestShop()
  const { db, request } = shop
  // The primary barcode is neither the first nor the lowest, so finding 628 on the line proves
  // that the flag decides.
  const barcodes = [{ barcode: '111' }, { barcode: '628', isPrimary: true }]
  const tea = await createProduct(shop, { name: 'Tea', sku: 'TEA', barcodes })
  const rice = await createProduct(shop, { name: 'Rice' })
  // The dates carry no VAT, so their line needs no recovery rate, but they track expiry and so
  // bring a date.
  const dates = await createProduct(shop, { name: 'Dates', taxCategory: 'Z', trackExpiry: true })
  const [unit] = await request('units:list', {})
  // The 30 days run from the invoice date, not from receipt: 27 February gives 29 March.
  const supplierId = await createSupplier(shop, { profile: { ...REGISTERED_PROFILE, dueDays: 30 } })
  const requestKey = crypto.randomUUID()

  // The rice shows the whole path: 7 x 4.35 = 30.45, less 1.53 is 28.92, and 15% VAT of 4.34 makes
  // 33.26. Half the VAT, 2.17, is recoverable, and 3.30 of additional cost is added, so the goods
  // cost 33.26 - 2.17 + 3.30 = 34.39.
  const { purchase, receiptText } = await request('purchases:complete', {
    requestKey,
    supplierId,
    supplierInvoiceNumber: ' GV-1 ',
    invoiceDate: '2027-02-27T09:00Z',
    branchName: 'Olaya',
    warehouseName: ' ',
    lines: [
      { productId: tea, quantity: 3, unitPrice: 10, discount: 1, vatRecoveryBps: 10_000 },
      { productId: rice, quantity: 7, unitPrice: 4.35, vatRecoveryBps: 5000 },
      { productId: dates, quantity: 2, unitPrice: 20, expiresAt: '2027-09-30', batchNumber: 'L-7' },
    ],
    // over the nets 29.00, 30.45 and 40.00: 1.46, 1.53 and 2.01
    purchaseDiscount: 5,
    // 10.75 over the nets 27.54, 28.92 and 37.99: 3.13, 3.30 and 4.32
    additionalCost: 10,
    additionalTax: 1.5,
    additionalVatRecoveryBps: 5000,
    payments: [
      { method: 'cash', amount: 30 },
      { method: 'card', amount: 10.42, reference: 'POS-9' },
    ],
  })
  // name, quantity, price, discount, VAT, total, recoverable VAT, cost
  expect(linesOf(purchase)).toEqual([
    ['Dates', 2, 20, 2.01, 0, 37.99, 0, 42.31],
    ['Rice', 7, 4.35, 1.53, 4.34, 33.26, 2.17, 34.39],
    ['Tea', 3, 10, 2.46, 4.13, 31.67, 4.13, 30.67],
  ])
  // Months count from 0, so 8 is September. The goods last to the final millisecond of that day in
  // local time.
  const expiresAt = new Date(2027, 8, 30, 23, 59, 59, 999).toISOString()
  // The subtotal is before any discount: 30.00 + 30.45 + 40.00. The discount joins the tea's own 1
  // with the 5 on the purchase. The blank warehouse name is stored as null, and the invoice number
  // is trimmed.
  expect(purchase).toMatchObject({
    subtotal: 100.45,
    discount: 6,
    tax: 9.97,
    total: 114.42,
    amountPaid: 40.42,
    balanceDue: 74,
    additionalCost: 10,
    additionalTax: 1.5,
    additionalRecoverableTax: 0.75,
    supplierInvoiceNumber: 'GV-1',
    invoiceDate: '2027-02-27T09:00:00.000Z',
    receivedAt: '2027-03-01T09:00:00.000Z',
    dueAt: '2027-03-29T09:00:00.000Z',
    warehouseName: null,
    supplierSnapshot: { id: supplierId, balance: 0, profile: REGISTERED_PROFILE },
    payments: [{ reference: null }, { reference: 'POS-9' }],
    lines: [
      { taxRate: 0, expiresAt, batchNumber: 'L-7' },
      { taxRate: 15, vatRecoveryBps: 5000, productBarcode: null },
      { productSku: 'TEA', productBarcode: '628', unitName: unit?.name },
    ],
  })
  const rule = '-'.repeat(32)
  expect(receiptText.split('\n')).toEqual([
    ...['PURCHASE INVOICE', 'PUR-000001', '2027-03-01T09:00:00.000Z'],
    ...['Supplier: Green Valley', 'Recorded by: owner', rule],
    ...['Dates x2 37.99', 'Rice x7 33.26', 'Tea x3 31.67', rule],
    ...['Subtotal 100.45', 'Discount 6.00', 'Tax 9.97', 'Total 114.42'],
    ...['CASH 30.00', 'CARD 10.42', 'Paid 40.42', 'Balance due 74.00'],
  ])
  // 107.37 in stock and 7.05 of recoverable VAT are the 114.42; the rounded unit costs would make 107.35
  expect(stockValues(db)).toEqual({ Tea: 3067, Rice: 3439, Dates: 4231 })
  // Unit costs are rounded to the cent: 3067 / 3 is 1022, 3439 / 7 is 491 and 4231 / 2 is 2116.
  // The stock values above keep the exact sums.
  expect(db.select().from(productBatches).orderBy(productBatches.seq).all()).toMatchObject([
    { productId: tea, quantityOnHand: 3, unitCostCents: 1022 },
    { productId: rice, quantityOnHand: 7, unitCostCents: 491 },
    { productId: dates, quantityOnHand: 2, unitCostCents: 2116, expiresAt, batchNumber: 'L-7' },
  ])

  await clock.advance(1000)
  const purchaseId = purchase.id
  await request('purchases:record-payment', { supplierId, purchaseId, method: 'transfer', amount: 20 })

  await clock.advance(1000)
  const note = { reason: 'Damp', notes: 'With the driver', supplierCreditNoteNumber: 'CN-1' }
  // A return takes its share of each line's amounts. Two of seven rice have 1.53 x 2/7 = 0.44 of
  // discount and 4.34 x 2/7 = 1.24 of VAT, so 8.70 - 0.44 + 1.24 = 9.50.
  const first = await returnToSupplier(shop, purchase, { [tea]: 1, [rice]: 2 }, note)
  expect(linesOf(first)).toEqual([
    ['Rice', 2, 4.35, 0.44, 1.24, 9.5, 0.62, 8.88],
    ['Tea', 1, 10, 0.82, 1.38, 10.56, 1.38, 9.18],
  ])
  // A return shares the counter of purchases, hence 000002. Its balance is negative because it
  // lowers what is owed, and it credits none of the additional cost.
  expect(first).toMatchObject({
    kind: 'return',
    invoiceNumber: 'PUR-RET-000002',
    originalPurchaseId: purchaseId,
    subtotal: 18.7,
    discount: 1.26,
    tax: 2.62,
    total: 20.06,
    amountPaid: 0,
    balanceDue: -20.06,
    returnReason: 'Damp',
    notes: 'With the driver',
    supplierCreditNoteNumber: 'CN-1',
    branchName: 'Olaya',
    additionalCost: 0,
    supplierSnapshot: purchase.supplierSnapshot,
  })
  // The payment on account counts here as well: 114.42 - 60.42 - 20.06 = 33.94.
  expect(await request('purchases:get', purchaseId)).toMatchObject({
    amountPaid: 60.42,
    balanceDue: 33.94,
    accountingEntryNumber: null,
    lines: [{ returnableQuantity: 2 }, { returnableQuantity: 5 }, { returnableQuantity: 2 }],
  })

  await clock.advance(1000)
  // The last return gets what the first one left, so rounding loses nothing: the rice's VAT is
  // 4.34 - 1.24 = 3.10 and its total 33.26 - 9.50 = 23.76. Without a reason, the notes serve as
  // one.
  const second = await returnToSupplier(shop, purchase, { [tea]: 2, [rice]: 5 }, { notes: 'All damp' })
  expect(linesOf(second)).toEqual([
    ['Rice', 5, 4.35, 1.09, 3.1, 23.76, 1.55, 22.21],
    ['Tea', 2, 10, 1.64, 2.75, 21.11, 2.75, 18.36],
  ])
  expect(second).toMatchObject({ total: 44.87, returnReason: 'All damp' })
  // The value of the tea and rice falls to exactly 0, although the returns credit less than the
  // goods cost. The tea came in at 30.67 and went back at 9.18 + 18.36 = 27.54; the other 3.13 was
  // its share of the additional cost.
  expect(stockValues(db)).toEqual({ Tea: 0, Rice: 0, Dates: 4231 })
  // the dates' 37.99 and the additional 11.50 stay owed, and 60.42 were paid
  expect((await request('purchases:get', purchaseId)).balanceDue).toBe(-10.93)

  // Each payment made with the purchase is an entry of its own. Debits raise what the shop owes,
  // while payments and returns lower it.
  const statement = await request('suppliers:statement', supplierId)
  expect(statement.entries.map(({ kind, debit, credit, balance }) => [kind, debit, credit, balance])).toEqual(
    [
      ['purchase', 114.42, 0, 114.42],
      ['payment', 0, 30, 84.42],
      ['payment', 0, 10.42, 74],
      ['payment', 0, 20, 54],
      ['return', 0, 20.06, 33.94],
      ['return', 0, 44.87, -10.93],
    ],
  )
  expect(statement.closingBalance).toBe(-10.93)
  // Returns are 20.06 + 44.87 = 64.93, and purchases stay at their full 114.42. An overpaid
  // supplier shows as a negative outstanding amount instead of 0.
  expect(await request('purchases:report')).toEqual({
    purchaseCount: 1,
    returnCount: 2,
    totalPurchases: 114.42,
    totalReturns: 64.93,
    totalPaid: 60.42,
    totalOutstanding: -10.93,
  })

  // The audit trail holds cents, unlike the answers to requests.
  const completion = { invoiceNumber: 'PUR-000001', totalCents: 11_442, supplierId, requestKey }
  expect(auditTrail(db, eq(auditLogs.entity, 'Purchase'))).toEqual([
    ['purchase.complete', 'Purchase', purchaseId, completion],
    ['purchase.return', 'Purchase', first.id, { originalPurchaseId: purchaseId, totalCents: 2006 }],
    ['purchase.return', 'Purchase', second.id, { originalPurchaseId: purchaseId, totalCents: 4487 }],
  ])
  // Each line leaves one event with the change and the quantity after it, in the order the lines
  // were sent. The tea goes 3, 2, 0.
  expect(stockEvents(db)).toEqual([
    ['received', 'purchase_receive', tea, 3, 3, 'Purchase', purchaseId],
    ['received', 'purchase_receive', rice, 7, 7, 'Purchase', purchaseId],
    ['received', 'purchase_receive', dates, 2, 2, 'Purchase', purchaseId],
    ['issued', 'purchase_return', tea, -1, 2, 'Purchase', first.id],
    ['issued', 'purchase_return', rice, -2, 5, 'Purchase', first.id],
    ['issued', 'purchase_return', tea, -2, 0, 'Purchase', second.id],
    ['issued', 'purchase_return', rice, -5, 0, 'Purchase', second.id],
  ])
})

/**
 * The order of these columns is the one named above the first expected rows.
 */
const linesOf = ({ lines }: SafePurchaseSummary) =>
  lines.map(line => [
    ...[line.productName, line.quantity, line.unitPrice, line.discount],
    ...[line.tax, line.lineTotal, line.recoverableTax, line.inventoryCost],
  ])

/**
 * Keyed by product name, so products that share a name would overwrite each other here.
 */
const stockValues = (db: Reader) =>
  Object.fromEntries(
    db
      .all<{ name: string; valueCents: number }>(
        sql`SELECT "name", "valueCents" FROM "ProductCostState" JOIN "Product" ON "Product"."id" = "productId"`,
      )
      .map(({ name, valueCents }) => [name, valueCents]),
  )

/**
 * Sorting by seq gives the order of writing, which the expected events rely on.
 */
const stockEvents = (db: Reader) =>
  db
    .all<{ operation: string; payloadJson: string }>(
      sql`SELECT "operation", "payloadJson" FROM "SyncEvent" WHERE "entityType" = 'stock' ORDER BY "seq"`,
    )
    .map(({ operation, payloadJson }) => {
      const { type, productId, quantityDelta, quantityOnHand, referenceType, referenceId } =
        JSON.parse(payloadJson)
      return [operation, type, productId, quantityDelta, quantityOnHand, referenceType, referenceId]
    })
