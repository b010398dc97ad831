/*
 * Runs the procurement report through the shop's request channel and compares its tables with
 * figures worked out by hand. Each test opens a shop of its own, buys and returns through real
 * requests, and then reads sections by their Arabic headings and columns by their labels. The
 * tests cover amounts and local days, the filters, documents with values missing, trading during a
 * build, and the limits on size. Where many documents are needed, they are copied in SQL instead
 * of bought.
 */
import { setImmediate } from 'node:timers/promises'
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { type Cell, tableExportInputSchema } from '#contract/table-export.ts'
import { inventoryMovements } from '#main/catalog/stock/tables.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, REGISTERED_PROFILE, returnToSupplier } from '#main/testing/test-purchase.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'
import type { LedgerEntry, ProcurementLedger } from '../ledger.ts'
import { purchaseLineItems, purchases } from '../tables.ts'
import { scriptedLedger } from '../test-ledger.ts'

const DAY_MS = 86_400_000
/** March 2027 in Riyadh. */
const MARCH = { from: '2027-02-28T21:00:00Z', to: '2027-03-31T20:59:59.999Z' }
/**
 * Wide enough to take in the documents of these tests, so a query need not name a period.
 */
const EVER = { from: '2000-01-01T00:00:00.000Z', to: '2100-01-01T00:00:00.000Z' }

/**
 * Opens a shop with two products and a registered supplier, and adds the helpers that the tests
 * share. Without a ledger the shop has no scripted entries to show.
 */
async function openShop(ledger?: ProcurementLedger) {
  const shop = await openTestShop({ ledger })
  const tea = await createProduct(shop, { sku: 'TEA', name: 'Tea' })
  const rice = await createProduct(shop, { sku: 'RICE', name: 'Rice' })
  const supplier = await createSupplier(shop, { phone: '0554001122', profile: REGISTERED_PROFILE })

  /** The service hands the table on unchecked, so it is checked here as its export would. */
  async function report(query: object = {}) {
    // The query comes last, so a period given there replaces the wide one.
    const answer = await shop.request('purchases:export-data', { ...EVER, ...query })
    // The answer carries no format, which the schema needs; a table that breaks the export's rules
    // throws here.
    const table = tableExportInputSchema.parse({ ...answer, format: 'xlsx' })
    const sectionOf = (heading: string) => table.sections.find(section => section.heading === heading)
    const rows = (heading: string) => sectionOf(heading)?.rows ?? []
    // The cells of one column, top to bottom. A wrong label gives index -1 and so undefined cells,
    // which fail a comparison with real values; a wrong heading gives an empty list.
    function column(heading: string, label: string): (Cell | undefined)[] {
      const index = sectionOf(heading)?.columns.findIndex(column => column.label === label) ?? -1
      return rows(heading).map(row => row[index])
    }
    return { ...table, rows, column, sums: column('الملخص', 'المبلغ') }
  }

  /** Copies an unpaid purchase and its lines, which is far quicker than buying so often. */
  function copy(id: string, times: number): void {
    // The new ids are kept in a temporary table because both inserts need the same ones: one for
    // the purchase, one for its lines. Copied lines have quantity 1 and no amounts, and no stock
    // movement is written. The supplier's balance rises by the full total of each copy, which is
    // right just for a purchase on which nothing was paid.
    shop.db.execute(`
      CREATE TEMP TABLE "Copy" AS
        WITH "Count"("n") AS (SELECT 1 UNION ALL SELECT "n" + 1 FROM "Count" WHERE "n" < ${times})
        SELECT new_id() AS "copy" FROM "Count";
      INSERT INTO "Purchase" ("id", "kind", "status", "requestHash", "supplierId", "actorUserId", "subtotalCents",
        "discountCents", "taxCents", "totalCents", "completedAt", "createdAt")
      SELECT "copy", "kind", "status", '', "supplierId", "actorUserId", "subtotalCents", 0, "taxCents", "totalCents",
        "completedAt", "createdAt" FROM "Copy", "Purchase" WHERE "id" = '${id}';
      INSERT INTO "PurchaseLineItem" ("id", "purchaseId", "productId", "productSku", "productName", "quantity",
        "unitPriceCents", "discountCents", "taxRateBps", "taxCents", "lineTotalCents")
      SELECT new_id(), "copy", "productId", '', '', 1, 0, 0, 0, 0, 0
      FROM "Copy", "PurchaseLineItem" WHERE "purchaseId" = '${id}';
      UPDATE "Supplier" SET "balanceCents" = "balanceCents" + ${times} * "totalCents"
      FROM "Purchase" WHERE "Purchase"."id" = '${id}' AND "Supplier"."id" = "supplierId";
      DROP TABLE "Copy"`)
  }
  return { ...shop, tea, rice, supplier, report, copy }
}

test('a purchase, its payment and its return, worked out by hand, in local days and against the books', async () => {
  // Riyadh is three hours ahead of UTC, so the clock's 22:30 on 28 February is already 01:30 on 1
  // March there. A report that took days in UTC would show the wrong date.
  inRiyadh()
  using clock = testClock('2027-02-28T22:30:00.000Z')
  const waiting: LedgerEntry[] = []
  const posted: LedgerEntry[] = []
  const shop = await openShop(
    scriptedLedger({
      // Entries become visible just after a call with `full`, so the report has to ask for full
      // posting before it reads them. `splice(0)` empties the waiting list, so a second call posts
      // nothing twice.
      postPending: async ({ full }) => full && posted.push(...waiting.splice(0)),
      entriesOf: (_, type, ids) =>
        posted.filter(({ sourceType, sourceId }) => sourceType === type && ids.includes(sourceId)),
    }),
  )
  const { tea, rice, supplier } = shop
  // Ten teas at 10 make 100 and four rice at 25, less 20, make 80. The extra cost of 18 is shared
  // by value, 10 to tea and 8 to rice. Half of the rice's 12 tax cannot be recovered and joins its
  // cost. So tea costs 110 in stock and rice 80 + 8 + 6 = 94.
  const purchase = await buy(
    shop,
    supplier,
    [
      {
        productId: tea,
        quantity: 10,
        vatRecoveryBps: 10_000,
        batchNumber: 'L-1',
        producedAt: '2027-02-20',
        expiresAt: '2028-02-19',
      },
      { productId: rice, quantity: 4, unitPrice: 25, discount: 20, vatRecoveryBps: 5000 },
    ],
    {
      supplierInvoiceNumber: 'GV-1',
      branchName: 'Olaya',
      dueAt: '2027-03-30T21:00:00.000Z',
      additionalCost: 18,
      additionalTax: 2.7,
      additionalVatRecoveryBps: 10_000,
      payments: [{ method: 'cash', amount: 100, reference: 'R-7' }],
    },
  )
  // The report must go on showing the name in the purchase's snapshot, Green Valley.
  await shop.request('suppliers:update', { supplierId: supplier, name: 'Renamed' })
  // Puts the return on the next local day, 2 March.
  await clock.advance(DAY_MS)
  const sentBack = await returnToSupplier(
    shop,
    purchase,
    { [tea]: 2 },
    { reason: 'Damp', supplierCreditNoteNumber: 'CN-1' },
  )
  const payment = purchase.payments[0]?.id ?? ''
  const line = (accountCode: string, debitCents: number, creditCents: number) => ({
    accountCode,
    accountNameAr: 'حساب',
    debitCents,
    creditCents,
    accountSystemKey: accountCode === '1300' ? 'inventory' : null,
  })
  const date = '2027-02-28T22:30:00.000Z'
  // Pushed out of order, 9 before 8, to show that the journal is sorted by number. The purchase
  // entry of 20,400 cents is 110 + 94, the cost of both lines.
  waiting.push(
    {
      number: 9,
      date,
      sourceType: 'purchase',
      sourceId: purchase.id,
      lines: [line('1300', 20_400, 0), line('2100', 0, 20_400)],
    },
    { number: 8, date, sourceType: 'supplier_payment', sourceId: payment, lines: [line('2100', 10_000, 0)] },
    {
      number: 10,
      date,
      sourceType: 'purchase_return',
      sourceId: sentBack.id,
      lines: [line('1300', 0, 2000)],
    },
  )

  const report = await shop.report(MARCH)
  expect(report).toMatchObject({
    title: 'تقرير المشتريات والموردين',
    fileName: 'procurement-report',
    direction: 'rtl',
  })
  expect(report.subtitle).toMatch(/^2027-03-01 — 2027-03-31 · المرتجعات سالبة/)
  expect(report.sections.map(({ columns }) => columns.length)).toEqual([2, 15, 18, 23, 7, 6, 7, 8])
  // the two teas leave the stock at their average cost of 11, and the supplier takes them back at 10
  expect(report.sums).toEqual([178, 26.7, 20.7, 204.7, 100, 23, 184, 104.7, 182, 184, -2])
  // Joins a row into one text, with `_` for an empty cell, so that a gap cannot pass for a value.
  const shown = (heading: string) => report.rows(heading).map(row => row.map(cell => cell ?? '_').join('|'))
  expect(shown('الفواتير')).toEqual([
    'PUR-000001|مشتريات|2027-03-01|GV-1|Green Valley|9|Olaya|_|2027-03-31|جزئي|198|29.7|227.7|100|104.7',
    'PUR-RET-000002|مرتجع|2027-03-02|_|Green Valley|10|Olaya|_|_|رصيد لنا|-20|-3|-23|0|-23',
  ])
  const unit = purchase.lines[0]?.unitName
  // Tea was bought first, yet rice is expected first. The returned teas show a cost of -20 but a
  // book value of -22.
  expect(shown('الأصناف')).toEqual([
    `PUR-000001|RICE|_|Rice|${unit}|4|25|20|15|80|12|6|92|94|94|_|_|_`,
    `PUR-000001|TEA|_|Tea|${unit}|10|10|0|15|100|15|15|115|110|110|L-1|2027-02-20|2028-02-19`,
    `PUR-RET-000002|TEA|_|Tea|${unit}|-2|10|0|15|-20|-3|-3|-23|-20|-22|_|_|_`,
  ])
  expect(shown('الموردون')[0]).toBe(
    `PUR-000001|${purchase.supplierSnapshot?.supplierNumber}|Green Valley|Green Valley Ltd|establishment|_|registered|300456789100003|SA|Riyadh|Al Sulay|Al Kharj Road|3120|14322|6654|_|0554001122|_|_|_|0|_|نسخة وقت الاعتماد`,
  )
  // The payment shows its local time as well as its day, and the number of its own ledger entry,
  // 8.
  expect(shown('المدفوعات')).toEqual([`${payment}|PUR-000001|2027-03-01 01:30|cash|100|R-7|8`])
  expect(shown('المرتجعات')).toEqual(['PUR-RET-000002|PUR-000001|Damp|CN-1|-23|10'])
  // The purchase's 6 that cannot be recovered is the rice's share; the last two figures are the
  // extra cost and its tax.
  expect(shown('الضريبة')).toEqual([
    'PUR-000001|29.7|23.7|6|18|2.7|أهلية محددة',
    'PUR-RET-000002|-3|-3|0|0|0|أهلية محددة',
  ])
  expect(shown('القيود')).toEqual([
    `8|2027-03-01|supplier_payment|${payment}|2100|حساب|100|0`,
    `9|2027-03-01|purchase|${purchase.id}|1300|حساب|204|0`,
    `9|2027-03-01|purchase|${purchase.id}|2100|حساب|0|204`,
    `10|2027-03-01|purchase_return|${sentBack.id}|1300|حساب|0|20`,
  ])
})

test('the filters choose whole documents, and a return after the period still lowers a balance in it', async () => {
  // The exact start of March in Riyadh, so the first purchase also tests the lower edge of the
  // period.
  using clock = testClock('2027-02-28T21:00:00.000Z')
  const shop = await openShop()
  const { tea, rice, supplier } = shop
  const other = await createSupplier(shop, { name: 'Farm' })
  // one who is owed nothing else: a credit would settle that first
  const creditor = await createSupplier(shop, { name: 'Mill' })
  // ten teas come to 115
  async function tenTeas(paid: number, fields = {}) {
    const payments = paid ? [{ method: 'cash', amount: paid } as const] : []
    const purchase = await buy(shop, supplier, [{ productId: tea, quantity: 10 }], { payments, ...fields })
    await clock.advance(1)
    return purchase
  }
  const bought = [await tenTeas(0), await tenTeas(92)]
  bought.push(await tenTeas(115, { branchName: 'Olaya', supplierId: creditor }))
  await tenTeas(0, { branchName: 'Olaya 2' })
  await buy(shop, other, [{ productId: tea }, { productId: rice }])
  // Brings the returns into April, outside the reported month.
  await clock.advance(40 * DAY_MS)
  const returns = []
  // Two teas come back from each of the first three purchases, 23 each. The returns draw from the
  // same run of numbers and become 6, 7 and 8.
  for (const purchase of bought) returns.push(await returnToSupplier(shop, purchase, { [tea]: 2 }))

  const march = await shop.report(MARCH)
  // Of 115 each, less the later return of 23: nothing paid leaves 92, 92 paid leaves 0, and 115
  // paid leaves -23. The fourth has no return, and the fifth is one tea and one rice at 11.5.
  expect(march.column('الفواتير', 'الرصيد بعد المرتجعات')).toEqual([92, 0, -23, 115, 23])
  // The first purchase counts as partly paid although no money was given: its return settled a
  // part.
  expect(march.column('الفواتير', 'السداد')).toEqual(['جزئي', 'مدفوع', 'رصيد لنا', 'آجل', 'آجل'])
  // The numbers are the documents expected. The branch is matched without outer spaces but as a
  // whole, so `Olaya 2` stays out, and return 8 has the branch of its purchase. Both ends of a
  // period belong to it. An id overrides the period, as return 6 is found in March, but not the
  // supplier.
  const cases: [query: object, numbers: number[]][] = [
    [{ paymentStatus: 'partial' }, [1]],
    [{ paymentStatus: 'paid' }, [2]],
    [{ paymentStatus: 'unpaid', supplierId: supplier }, [4]],
    [{ paymentStatus: 'credit' }, [3, 6, 7, 8]],
    [{ branchName: ' Olaya ' }, [3, 8]],
    [{ productId: rice }, [5]],
    [{ from: '2027-02-28T21:00:00.001Z', to: '2027-02-28T21:00:00.002Z' }, [2, 3]],
    [{ ...MARCH, purchaseId: returns[0]?.id }, [6]],
    [{ purchaseId: returns[0]?.id, supplierId: other }, []],
  ]
  for (const [query, numbers] of cases) {
    const found = (await shop.report(query)).column('الفواتير', 'رقم العملية')
    // The default sort compares as text, which suits these numbers since they have one digit.
    expect(found.map(number => Number(String(number).slice(-6))).sort(), JSON.stringify(query)).toEqual(
      numbers,
    )
  }
  // The filter is by rice, yet the tea line of the same purchase has to stay.
  expect((await shop.report({ productId: rice })).column('الأصناف', 'SKU')).toEqual(['RICE', 'TEA'])
  expect(await shop.report({ purchaseId: returns[0]?.id })).toMatchObject({
    title: 'فاتورة مشتريات — التفاصيل والمراجعة',
    subtitle: expect.stringMatching(/^المرتجعات سالبة/),
    fileName: `purchase-${returns[0]?.id}`,
  })
  const nothing = await shop.report({ branchName: 'Nowhere' })
  // With nothing found, the summary keeps its eleven rows, filled with zeros.
  expect(nothing.sums).toEqual(Array(11).fill(0))
  expect(nothing.sections.map(({ rows }) => rows.length)).toEqual([11, 0, 0, 0, 0, 0, 0, 0])
})

test('lines of one product share its book value; what an old document or a shop without books lacks is said', async () => {
  const shop = await openShop()
  const lines = [3, 1].map(quantity => ({
    productId: shop.tea,
    quantity,
    unitPrice: 2.5,
    taxCategory: 'Z' as const,
  }))
  const payments = [{ method: 'cash', amount: 1 } as const]
  const purchase = await buy(shop, shop.supplier, lines, { additionalCost: 0.01, payments })
  const bookValues = async () => (await shop.report()).column('الأصناف', 'القيمة الدفترية لحركة المخزون')
  // The product moved 1001 cents for 4 pieces. The first line takes 1001 × 3/4, rounded to 751,
  // and the second what is left up to 1001, which is 250.
  expect(await bookValues()).toEqual([7.51, 2.5])

  const old = await buy(shop, shop.supplier, [{ productId: shop.rice }])
  await returnToSupplier(shop, purchase, { [shop.tea]: 1 })
  await shop.request('suppliers:update', { supplierId: shop.supplier, name: 'Renamed' })
  // Clears values directly in the tables, since the requests used here fill them in: the
  // movement's value, the supplier snapshot and the line's recoverable tax and cost.
  shop.db.transaction(tx => {
    tx.update(inventoryMovements)
      .set({ valueCents: null })
      .where(eq(inventoryMovements.referenceId, old.id))
      .run()
    tx.update(purchases).set({ supplierSnapshotJson: null }).where(eq(purchases.id, old.id)).run()
    tx.update(purchaseLineItems)
      .set({ recoverableTaxCents: null, inventoryCostCents: null })
      .where(eq(purchaseLineItems.purchaseId, old.id))
      .run()
  })
  const ofOld = await shop.report({ purchaseId: old.id })
  // A missing book value makes its sum and the difference null rather than 0, while recoverable
  // tax and cost are still given as 1.5 and 10.
  expect(ofOld.sums).toEqual([10, 1.5, 1.5, 11.5, 0, 0, 10, 11.5, null, 0, null])
  expect(ofOld.column('الأصناف', 'القيمة الدفترية لحركة المخزون')).toEqual([null])
  // Without a snapshot the name comes from the supplier's present card, and the row says that it
  // is no historical copy.
  expect(ofOld.rows('الموردون')[0]?.filter(Boolean)).toEqual([
    'PUR-000002',
    'Renamed',
    'قديم — لا توجد نسخة تاريخية',
  ])
  expect(ofOld.column('الضريبة', 'التحقق')).toEqual(['أهلية قديمة — تحتاج مراجعة'])
  const all = await shop.report()
  // Without books a purchase and a payment are marked as not posted, while the return's cell stays
  // empty.
  expect(['الفواتير', 'المدفوعات', 'المرتجعات'].map(heading => all.column(heading, 'القيد')[0])).toEqual([
    'غير مرحل',
    'غير مرحل',
    null,
  ])
})

test('the shop trades while a report is built, and the report shows none of it', async () => {
  using clock = testClock()
  const shop = await openShop()
  // One bought and 999 copied make 1000 documents, enough for the build to pause between batches.
  // The copies share the original's time, so the clock moves on to make the next purchase the
  // latest.
  shop.copy((await buy(shop, shop.supplier, [{ productId: shop.tea }])).id, 999)
  await clock.advance(1000)
  const last = await buy(shop, shop.supplier, [{ productId: shop.tea }])
  await clock.advance(1000)

  let isBuilt = false
  const building = shop.report().finally(() => {
    isBuilt = true
  })
  // Gives the build a turn to begin before the trades are made.
  await setImmediate()
  await shop.request('purchases:record-payment', {
    supplierId: shop.supplier,
    purchaseId: last.id,
    method: 'cash',
    amount: 5,
  })
  await returnToSupplier(shop, last, { [shop.tea]: 1 })
  // Both trades were answered while the build was still going on, so it does not hold up other
  // requests.
  expect(isBuilt).toBe(false)
  const report = await building
  // 1001 purchases, with no payment and no return: what happened during the build is absent, and
  // the last purchase still owes its full 11.5.
  expect(report.sections.map(({ rows }) => rows.length)).toEqual([11, 1001, 1001, 1001, 0, 0, 1001, 0])
  expect(report.column('الفواتير', 'الرصيد بعد المرتجعات').at(-1)).toBe(11.5)
  // A new report has the return as its last row and the purchase before it. Paid 5 and returned in
  // full, that purchase stands at 0, not -5.
  expect((await shop.report()).column('الفواتير', 'الرصيد بعد المرتجعات').at(-2)).toBe(0)
})

test('a report is refused, never cut: over 5,000 documents in any state, or over 50,000 rows', async () => {
  const shop = await openShop()
  // Eleven lines to a purchase make 55,000 lines with 5000 documents, so the limit on rows is
  // passed while that on documents is just met.
  const { id } = await buy(shop, shop.supplier, Array(11).fill({ productId: shop.tea }))
  shop.copy(id, 4999)
  await expect(shop.report()).rejects.toThrow('ضيق فترة التقرير: تجاوز عدد الصفوف حد التصدير.')
  // None of them is paid, so the same 5000 documents give an empty report instead of a refusal.
  expect((await shop.report({ paymentStatus: 'paid' })).rows('الفواتير')).toEqual([])
  shop.copy(id, 1)
  // With 5001 documents even a filter that leaves nothing is refused: they are counted before the
  // payment state is looked at.
  await expect(shop.report({ paymentStatus: 'paid' })).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message: 'ضيق فترة التقرير إلى 5000 مستند أو أقل لتصدير جميع النتائج دون اقتطاع.',
  })
})
