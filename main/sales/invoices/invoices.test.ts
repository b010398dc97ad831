/*
 * Tests the invoice list, the e-invoice states, the export and the ids for printing, mostly
 * through requests to a test register. Paging is also tested on `findInvoicePage` directly,
 * because only there can the period size be chosen. Bulk documents are inserted with set times
 * where a test needs many of them or equal completion times.
 */
import { read, utils } from '@e965/xlsx'
import { eq, sql } from 'drizzle-orm'
import { expect, test, vi } from 'vitest'
import { type SaleInvoiceListQuery, saleInvoiceListQuerySchema } from '#contract/sales.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { insertDevice, insertEInvoice } from '#main/testing/test-e-invoice.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'
import { sales } from '../tables.ts'
import { insertDocuments, minute } from '../test-documents.ts'
import { addCustomer, insertTicket, openTestRegister } from '../test-register.ts'
import { findInvoicePage } from './find-invoices.ts'

test('the list holds the completed documents that match, newest first', async () => {
  inRiyadh()
  // In Riyadh, three hours ahead of UTC, this is the last millisecond of 28 February, so the first
  // sale lies just before a day's edge.
  using clock = testClock('2027-02-28T20:59:59.999Z')
  const shop = await openTestRegister()
  const { request, tea } = shop
  const cart = [{ productId: tea }]
  const first = await sell(shop, cart, { customerId: await addCustomer(shop, { name: 'مؤسسة 100%' }) })
  await clock.advance(1) // 1 March begins
  await returnGoods(shop, first, { [tea]: 1 })
  // One day less a millisecond leads to 23:59:59.999 on 1 March, the last moment that `dateTo` of
  // that day must include.
  await clock.advance(86_400_000 - 1)
  // Another cashier makes the third sale, so that a search for `AMI` can find it alone.
  await shop.signIn('sami')
  await startShift(shop)
  const third = await sell(shop, cart)
  await clock.advance(1) // 2 March begins
  await shop.signIn('owner')
  await writeDebitNote(shop, third, { [tea]: 1 })
  // Neither ticket is completed, so no case below may list or count them.
  insertTicket(shop)
  insertTicket(shop, { status: 'cancelled' })

  // Documents are named by the number that ends their invoice number. `inv-0000` misses 2 and 4,
  // whose numbers start with `INV-RET-` and `INV-DN-`. Unreadable dates set no bound, `%` is
  // searched for as a plain character, and the Arabic search finds the name despite its different
  // spelling.
  const cases: [query: object, numbers: number[]][] = [
    [{ search: '  ' }, [4, 3, 2, 1]],
    [{ kind: 'sale' }, [3, 1]],
    [{ kind: 'debit' }, [4]],
    [{ dateFrom: '2027-03-01', dateTo: '2027-03-01' }, [3, 2]],
    [{ dateFrom: '2027-03-05', dateTo: '2027-03-01' }, []],
    [{ dateFrom: '2027-03-01T23:59:59.999+03:00' }, [4, 3]],
    [{ dateTo: '2027-02-28T21:00:00Z' }, [2, 1]],
    [{ dateFrom: 'abc', dateTo: '2026-13-01' }, [4, 3, 2, 1]],
    [{ search: 'inv-0000' }, [3, 1]],
    [{ search: 'AMI' }, [3]],
    [{ search: 'موسسه', kind: 'return' }, [2]],
    [{ search: '0%' }, [2, 1]],
  ]
  for (const [query, numbers] of cases) {
    const { items, total } = await request('sales:list-invoices', query)
    const found = items.map(item => Number(item.invoiceNumber?.slice(-6)))
    expect({ found, total }, JSON.stringify(query)).toEqual({ found: numbers, total: numbers.length })
  }
  // Page 2 of size 3 skips three of the four documents and leaves the oldest.
  expect(await request('sales:list-invoices', { page: 2, pageSize: 3 })).toEqual({
    items: [first],
    total: 4,
    page: 2,
    pageSize: 3,
  })
})

test('pages neither repeat nor lose a document, wherever the periods of a search end', async () => {
  const shop = await openTestRegister()
  // three to a minute, and the clock was set back after the thirtieth
  const documents = Array.from({ length: 45 }, (_, index) => ({
    completedAt: minute(Math.floor((index % 30) / 3)),
    kind: index % 4 === 0 ? ('return' as const) : ('sale' as const),
  }))
  const ids = insertDocuments(shop, documents.length, index => documents[index] ?? {})
  // The sort is stable, so reversing it puts the later inserted of equal times first. Minute 0
  // holds the indexes 0 to 2 and 30 to 32, which come out as 32, 31, 30, 2, 1, 0.
  const newestFirst = documents
    .map((document, index) => ({ ...document, id: ids[index] }))
    .toSorted((a, b) => a.completedAt.localeCompare(b.completedAt))
    .toReversed()
  // Both bounds are inclusive: minutes 2 to 7 hold 18 documents from before the clock was set back
  // and 9 from after it.
  const [from, to] = [minute(2), minute(7)]
  const filters = [
    [{}, newestFirst],
    [{ condition: eq(sales.kind, 'return') }, newestFirst.filter(({ kind }) => kind === 'return')],
    [{ from, to }, newestFirst.filter(({ completedAt }) => completedAt >= from && completedAt <= to)],
  ] as const
  // Size 1 ends a period at every document, 4 and 7 can end one among documents of the same
  // minute, and 100 puts all 45 in one. Offsets run past the last match, where the page is empty
  // but the total must stay the same.
  for (const [filter, matches] of filters)
    for (const periodSize of [1, 4, 7, 100])
      for (let offset = 0; offset <= 50; offset += 5)
        expect(await findInvoicePage(shop.db, filter, { limit: 5, offset }, periodSize)).toEqual({
          ids: matches.slice(offset, offset + 5).map(({ id }) => id),
          total: matches.length,
        })
})

test('a search finds all that it compares in its index', async () => {
  const shop = await openTestRegister()
  // Customer and cashier both match `owner`, so the search compares both columns.
  await sell(shop, [{ productId: shop.tea }], { customerId: await addCustomer(shop, { name: 'Owner' }) })
  // Spying starts after the setup, so the sale's own reads aren't recorded.
  const get = vi.spyOn(shop.db, 'get')
  const [dateFrom, dateTo] = ['2020-01-01', '2090-01-01']
  // of an earlier page, the documents are only counted
  const everyFilter: SaleInvoiceListQuery = {
    search: 'owner',
    kind: 'sale',
    dateFrom,
    dateTo,
    page: 2,
    pageSize: 1,
  }
  expect(await shop.request('sales:list-invoices', everyFilter)).toMatchObject({ total: 1 })

  // Each recorded query is run again as `EXPLAIN QUERY PLAN`, which tells how SQLite would read
  // the tables without running it.
  const plans = get.mock.calls.flatMap(([query]) =>
    shop.db.all<{ detail: string }>(sql`EXPLAIN QUERY PLAN ${query}`).map(({ detail }) => detail),
  )
  // `COVERING` means that the index alone answers the query. A column compared in the filter but
  // absent from the index would break this.
  expect(plans.filter(step => / Sale /.test(step))).toEqual([
    expect.stringMatching('^SEARCH Sale USING COVERING INDEX Sale_status_completedAt_idx'),
  ])
})

/**
 * `cellNF` keeps the number formats, which a later test checks as `z`.
 */
const open = (dataBase64: string) => read(dataBase64, { type: 'base64', cellNF: true })
/**
 * `header: 1` gives each row as an array, with the header row first.
 */
const rowsOf = (dataBase64: string): unknown[][][] =>
  Object.values(open(dataBase64).Sheets).map(sheet => utils.sheet_to_json(sheet, { header: 1 }))

test('a document has its own e-invoice state, however many came after it', async () => {
  const shop = await openTestRegister()
  const sold = []
  for (let count = 0; count < 52; count++) sold.push((await sell(shop, [{ productId: shop.tea }])).id)
  // The oldest sale and 50 newer ones get an e-invoice; the second stays without one and must be
  // missing from the answer.
  const [oldest = '', local = '', ...newer] = sold
  const deviceId = insertDevice(shop.db)
  insertEInvoice(shop.db, { saleId: oldest, deviceId, status: 'rejected' })
  for (const [index, saleId] of newer.entries()) insertEInvoice(shop.db, { saleId, deviceId, icv: index + 2 })

  expect(await shop.request('sales:e-invoice-states', [local, oldest])).toEqual([
    { saleId: oldest, status: 'rejected', invoiceType: '388' },
  ])
})

test('the workbook holds documents and lines as numbers and texts, never as formulas', async () => {
  inRiyadh()
  // This is already 2 March in Riyadh, yet the file name expected below has 1 March, the day in
  // UTC.
  const at = '2027-03-01T21:30:00.000Z'
  using _clock = testClock(at)
  const shop = await openTestRegister()
  const { tea } = shop
  // The SKU would lose its zeros as a number, and the Arabic name would be calculated if it were
  // written as a formula.
  const dates = await createProduct(shop, {
    sku: '007',
    name: 'Dates',
    nameAr: '=1+1',
    sellingPrice: 4,
    taxCategory: 'Z',
  })
  const customerId = await addCustomer(shop, { name: '=HYPERLINK("x")' })
  // Two teas at 11.5 and the dates at 4 less 1 make 26, all of it put on account.
  const sale = await sell(
    shop,
    [
      { productId: tea, quantity: 2 },
      { productId: dates, discount: 1 },
    ],
    onAccount(customerId, 26),
  )
  const note = await returnGoods(shop, sale, { [tea]: 1 })
  const deviceId = insertDevice(shop.db)
  insertEInvoice(shop.db, { saleId: sale.id, deviceId })
  insertEInvoice(shop.db, { saleId: note.id, deviceId, status: 'failed', invoiceType: '' })
  await writeDebitNote(
    shop,
    await sell(shop, [{ productId: tea }], { payments: [{ method: 'cash', amount: 20 }] }),
    { [tea]: 2.3 },
  )

  // The query names a page far past the end, but the export ignores it and holds all four
  // documents.
  const file = await shop.request('sales:export-invoices', { page: 9, pageSize: 1 })
  expect(file).toMatchObject({ fileName: 'invoices-2027-03-01.xlsx', rowCount: 4 })
  const { SheetNames, Sheets } = open(file.dataBase64)
  expect(SheetNames).toEqual(['الفواتير', 'البنود'])
  // Row 1 is the header and rows 2 to 4 are the lines of the three newer documents, so B5 is the
  // name on the first sale's first line.
  expect(Sheets.البنود?.B5).toMatchObject({ t: 's', v: '=1+1', z: 'General' })
  expect(Sheets.البنود?.B5).not.toHaveProperty('f')
  const local = 'محلية فقط'
  expect(rowsOf(file.dataBase64)).toEqual([
    [
      'رقم الفاتورة|التاريخ|النوع|نقدي/آجل|العميل|الكاشير|المجموع الفرعي|الخصم|الضريبة|الإجمالي|المدفوع|على الحساب|الباقي|حالة ZATCA'.split(
        '|',
      ),
      ['INV-DN-000004', at, 'إشعار مدين', 'نقدي', '', 'owner', 2.3, 0, 0.3, 2.3, 2.3, 0, 0, local],
      ['INV-000003', at, 'بيع', 'نقدي', '', 'owner', 11.5, 0, 1.5, 11.5, 20, 0, 8.5, local],
      [
        'INV-RET-000002',
        at,
        'مرتجع',
        'آجل',
        '=HYPERLINK("x")',
        'owner',
        11.5,
        0,
        1.5,
        11.5,
        11.5,
        0,
        0,
        'failed',
      ],
      ['INV-000001', at, 'بيع', 'آجل', '=HYPERLINK("x")', 'owner', 27, 1, 3, 26, 0, 26, 0, 'accepted (388)'],
    ],
    [
      ['رقم الفاتورة', 'الصنف', 'الرمز', 'الكمية', 'سعر الوحدة', 'نسبة الضريبة %', 'إجمالي السطر'],
      ['INV-DN-000004', 'Tea', 'TEA', 1, 2.3, 15, 2.3],
      ['INV-000003', 'Tea', 'TEA', 1, 11.5, 15, 11.5],
      ['INV-RET-000002', 'Tea', 'TEA', 1, 11.5, 15, 11.5],
      ['INV-000001', '=1+1', '007', 1, 4, 0, 3],
      ['INV-000001', 'Tea', 'TEA', 2, 11.5, 15, 23],
    ],
  ])

  // Without a match, both sheets still have their header row.
  const empty = await shop.request('sales:export-invoices', { search: 'nobody' })
  expect([empty.rowCount, ...rowsOf(empty.dataBase64).map(rows => rows.length)]).toEqual([0, 1, 1])
})

test('the workbook stops at the newest 5000 documents, the ids for a PDF do not', async () => {
  const shop = await openTestRegister()
  // two to a minute, of which the earlier has the greater id
  const idOf = (index: number) => `${index % 2 === 0 ? 'b' : 'a'}${index}`
  insertDocuments(shop, 6000, index => ({ id: idOf(index), completedAt: minute(Math.floor(index / 2)) }))

  const { rowCount, dataBase64 } = await shop.request('sales:export-invoices', {})
  const numbers = rowsOf(dataBase64)[0]
    ?.slice(1)
    .map(([number]) => number)
  expect(rowCount).toBe(5000)
  expect(numbers).toEqual(Array.from({ length: 5000 }, (_, index) => `OLD-${5999 - index}`))
  // Indexes 5998 and 5999 share a minute. By id, `b5998` comes before `a5999`, whereas the
  // workbook above has 5999 first.
  expect(await shop.sales.invoices.listInvoiceExportIds(saleInvoiceListQuerySchema.parse({}))).toEqual(
    Array.from({ length: 3000 }, (_, pair) => [idOf(5998 - 2 * pair), idOf(5999 - 2 * pair)]).flat(),
  )
})
