/*
 * Checks the documents that a test shop previews, prints and exports, by the text left of their
 * HTML and by the QR code decoded from its image. Each test opens a counter of its own, which
 * already holds one completed sale, then changes settings or rows and asks for the document again.
 * Some rows are written straight to the database, to set up states without going through a
 * request. The tests of waiting run on a test clock, where a preview that waits stays pending
 * until the clock is advanced.
 */
import { eq } from 'drizzle-orm'
import jsQR from 'jsqr'
import { PNG } from 'pngjs'
import { expect, test } from 'vitest'
import { encodeQrFields } from '#common/documents/phase1-qr.ts'
import { productBarcodes } from '#main/catalog/tables.ts'
import { zatcaConfigurations, zatcaDevices } from '#main/einvoicing/tables.ts'
import { getDiagnostics, insertRow } from '#main/runtime/index.ts'
import { payments, saleLineItems } from '#main/sales/tables.ts'
import { branchProfiles } from '#main/settings/tables.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { insertDevice, insertEInvoice } from '#main/testing/test-e-invoice.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { onAccount, returnGoods, sell, writeDebitNote } from '#main/testing/test-sale.ts'
import { BUYER_VAT_NUMBER, openTestCounter, type TestCounter } from '../test-counter.ts'

const A4 = { format: 'a4' }
const WARNING = 'Awaiting ZATCA clearance'

/**
 * Tags are removed without leaving a space, so neighbouring cells run together; expected texts
 * such as "DatesOasis" rely on this. The s flag lets the first pattern cross line breaks, or the
 * head and its styles would stay.
 */
const textOf = (html: string): string => html.replace(/^.*<body>/s, '').replace(/<[^>]*>/g, '')

/** What a scanner reads from the document's code. */
function scanned(html: string): string | undefined {
  const image = /<img src="data:image\/png;base64,([^"]*)" alt="ZATCA QR"/.exec(html)?.[1] ?? ''
  const { data, width, height } = PNG.sync.read(Buffer.from(image, 'base64'))
  // Pins the pixel width of the printed code, which decoding alone wouldn't notice.
  expect(width).toBe(480)
  // jsQR wants the RGBA bytes as a clamped array. It gives null when it finds no code, which
  // becomes undefined here.
  return jsQR.default(new Uint8ClampedArray(data), width, height)?.data
}

/**
 * The expected fields are seller, VAT number, time, total and VAT: one tea at 11.50 holds 1.50 of
 * VAT at 15% (10.00 + 1.50). The time comes from the counter's first sale, so this fits no other
 * sale. The defaults are what an untouched company profile yields.
 */
const phase1 = ({ sale }: TestCounter, seller = 'My Store', vatNumber = '-'): string =>
  encodeQrFields([seller, vatNumber, sale.completedAt ?? '', '11.50', '1.50'])

// The rows show the precedence: the shop's track wins over the layout kept with the sale, and the
// branch decides when both are absent. In the first two rows the lower sources disagree with the
// winner, so a wrong order would show.
test.each([
  ['cafe', 'retail', 'retail', 'cf-'],
  [undefined, 'retail', 'cafe', 'rl-'],
  [undefined, null, 'retail', 'rl-'],
  [undefined, null, 'cafe', 'cf-'],
] as const)('track %s, sale %s and branch %s give the layout %s', async (track, ofSale, ofBranch, prefix) => {
  const shop = await openTestCounter({ getBusinessTrack: () => track })
  shop.alterSale(shop.sale.id, { templateLayout: ofSale })
  shop.db.transaction(tx => tx.update(branchProfiles).set({ templateLayout: ofBranch }).run())
  expect(await shop.preview(shop.sale.id, A4)).toContain(`class="${prefix}`)
})

test('a café document takes table and order type from the kitchen order, and prints nothing of the notes', async () => {
  const shop = await openTestCounter({ getBusinessTrack: () => 'cafe' })
  const { id: tableId } = await shop.request('tables:save-table', { code: 'T-9' })
  async function printed(order?: object): Promise<string> {
    // The notes carry a table and an order type that differ from the order's, so anything read
    // from them would show up in the text.
    const { id: saleId } = await shop.sellTea({ notes: '[delivery][T-4]\nA regular' })
    if (order) {
      const { id: orderId } = await shop.request('restaurant-orders:create', order)
      await shop.request('restaurant-orders:link-sale', { orderId, saleId })
    }
    return textOf(await shop.preview(saleId, { direction: 'ltr' }))
  }
  expect(await printed()).not.toMatch(/Table|T-4|Order type|delivery|A regular/)
  expect(await printed({ tableId })).toMatch(/Table\s*T-9\s*Order type\s*Dine-in/)
  const takeaway = await printed({ orderType: 'takeaway' })
  expect(takeaway).toMatch(/Order type\s*Takeaway/)
  expect(takeaway).not.toContain('Table')

  // Renaming the table makes queries on it fail; the receipt must still be built without the
  // order's details.
  shop.db.execute('ALTER TABLE "RestaurantOrder" RENAME TO "LostOrder"')
  expect(await printed()).toContain('Tea')
})

test('a retail invoice shows the sale with its branch, and the brand and main barcode of its products', async () => {
  const shop = await openTestCounter()
  const branch = { name: 'Olaya', code: 'OL', returnPolicy: 'Seven days' }
  shop.db.transaction(tx => tx.update(branchProfiles).set(branch).run())
  const { id: brandId } = await shop.request('brands:create', { name: 'Oasis' })
  const dates = await createProduct(shop, {
    sku: 'DATES',
    name: 'Dates',
    sellingPrice: 4,
    taxCategory: 'Z',
    brandId,
  })
  // The main barcode is inserted second, so a lookup that merely took the first row would print
  // 1111.
  shop.db.transaction(tx => {
    insertRow(tx, productBarcodes, { productId: dates, barcode: '1111' })
    insertRow(tx, productBarcodes, { productId: dates, barcode: '2222', isPrimary: true })
  })
  // Tea is 2 × 11.50 = 23.00, and the dates are 4.00 - 1.00 = 3.00 at zero VAT. The total is
  // 26.00, so 30 in cash leaves 4.00 change.
  const cart = [
    { productId: shop.tea, quantity: 2 },
    { productId: dates, discount: 1 },
  ]
  const sale = await sell(shop, cart, { payments: [{ method: 'cash', amount: 30 }] })

  const text = textOf(await shop.preview(sale.id, A4)).replace(/\s+/g, ' ')
  // Dates are printed before tea although the cart has them the other way round. A line without a
  // discount shows a dash.
  expect(text).toMatch(
    /DatesOasis • 2222 DATES 1 4.00 SAR 1.00 SAR 0.0% 3.00 SAR Tea TEA 2 11.50 SAR — 15.0% 23.00 SAR/,
  )
  // The 23.00 before VAT is 20.00 for the tea plus 3.00 for the dates, not the tea's line total;
  // the 3.00 of VAT is the tea's alone.
  expect(text).toMatch(
    /excl. VAT\)23.00 SARTax 15% — VAT amount3.00 SAR.*26.00 SAR.*Cash.*30.00 SAR \/ 4.00 SAR/,
  )
  expect(text).toMatch(/INV-000002.*Olaya.*Seven days/)

  const note = await returnGoods(shop, sale, { [dates]: 1 })
  const noteText = textOf(await shop.preview(note.id, A4))
  expect(noteText).toMatch(/Credit Note.*Original invoice: INV-000002 · Reason: Not needed/s)
  // The note holds nothing but zero-rated dates, so it must have no line for a tax rate.
  expect(noteText).not.toMatch(/Tax \d/)
})

test.each([
  [
    'retail',
    'thermal',
    'الدفعنقديالمدفوع20.00على الحساب50.45',
    'الدفعنقديأُعيد للعميل20.00خُصم من الحساب50.45',
  ],
  [
    'retail',
    'a4',
    'الدفع — نقدي / المدفوع20.00على الحساب50.45',
    'الدفع — نقدي / أُعيد للعميل20.00خُصم من الحساب50.45',
  ],
  ['cafe', 'thermal', 'المدفوع20.00على الحساب50.45', 'أُعيد للعميل20.00خُصم من الحساب50.45'],
] as const)(
  'the %s %s paper says what was received or handed back, and what the account took',
  async (track, format, ofSale, ofReturn) => {
    const shop = await openTestCounter({ getBusinessTrack: () => track })
    const { id: customerId } = await shop.request('customers:create', { name: 'Noor' })
    const cart = [{ productId: shop.tea, unitPrice: 70.45 }]
    /** From the total to the closing line. */
    const settled = async ({ id }: { readonly id: string }) =>
      textOf(await shop.preview(id, { format, direction: 'rtl' }))
        .replaceAll(' ر.س', '')
        .replaceAll('\n', '')
        .match(/الإجمالي(?: شامل الضريبة)?70\.45(.*?)شكر/)?.[1]

    // 50.45 goes on the account and 20.00 is received, together the price of 70.45.
    const sale = await sell(shop, cart, onAccount(customerId, 50.45, 20))
    expect(await settled(sale)).toBe(ofSale)
    // Nothing was received for this sale, so its return comes wholly off the account and the note
    // has no line for money handed back.
    const unpaid = await sell(shop, cart, onAccount(customerId, 70.45))
    const note = await returnGoods(shop, unpaid, { [shop.tea]: 1 }, { refundMethod: 'credit' })
    expect(await settled(note)).toBe('خُصم من الحساب70.45')
    // Splits the note's refund by hand into 50.45 off the account and 20.00 in cash, still 70.45
    // in all, so that both lines must appear.
    shop.db.transaction(tx => {
      tx.update(payments).set({ amountCents: 5045 }).where(eq(payments.saleId, note.id)).run()
      insertRow(tx, payments, { saleId: note.id, method: 'cash', amountCents: 2000 })
    })
    expect(await settled(note)).toBe(ofReturn)
  },
)

test.each(['retail', 'cafe'] as const)(
  '%s paper names goods in its language, as they were sold',
  async track => {
    const shop = await openTestCounter({ getBusinessTrack: () => track })
    const product = { sku: 'CAKE', name: 'Cake', unitId: (await shop.request('units:list', {}))[0]?.id ?? '' }
    const cake = await createProduct(shop, { ...product, nameAr: 'كيك', sellingPrice: 5 })
    // an older product has its Arabic name in its description
    const bun = await createProduct(shop, { name: 'Bun', description: 'AR: خبز', sellingPrice: 1 })
    const options = [{ name: 'Cream', nameAr: 'قشطة', price: 1 }]
    const group = await shop.request('modifiers:save-group', { name: 'Extras', options })
    const modifiers = [{ optionId: group.options[0]?.id ?? '', quantity: 2 }]
    const cart = [
      { productId: cake, modifiers, manualAddition: 'Warm' },
      { productId: bun },
      { productId: shop.tea },
    ]
    // The 20 covers 19.50: cake 5 with two creams at 1, bun 1 and tea 11.50.
    const sale = await sell(shop, cart, { payments: [{ method: 'cash', amount: 20 }] })
    const older = await sell(shop, [{ productId: cake }])
    // Clearing the Arabic name on the sold lines gives this sale the state of one made before the
    // names were kept.
    shop.db.transaction(tx =>
      tx.update(saleLineItems).set({ productNameAr: null }).where(eq(saleLineItems.saleId, older.id)).run(),
    )
    // The product gets new names after both sales, so a document that read them from the product
    // would print Tart.
    const renamed = {
      ...product,
      productId: cake,
      name: 'Tart',
      nameAr: 'تارت',
      purchasePrice: 0,
      sellingPrice: 5,
    }
    await shop.request('products:update', renamed)

    // The pattern also finds the new names and those of the other language, so a wrong name breaks
    // the comparison instead of going unseen.
    const namesOn = async ({ id }: { readonly id: string }, direction: string) =>
      textOf(await shop.preview(id, { direction })).match(/Bun|خبز|Cake|كيك|Tart|تارت|Cream|قشطة|Warm|Tea/g)
    // Tea has no Arabic name and keeps its own; the typed addition is printed as entered in both
    // directions.
    expect(await namesOn(sale, 'rtl')).toEqual(['خبز', 'كيك', 'قشطة', 'Warm', 'Tea'])
    expect(await namesOn(sale, 'ltr')).toEqual(['Bun', 'Cake', 'Cream', 'Warm', 'Tea'])
    expect(await namesOn(await returnGoods(shop, sale, { [cake]: 1 }), 'rtl')).toEqual([
      'كيك',
      'قشطة',
      'Warm',
    ])
    // Unlike the credit note, the debit note names the cake without its option and addition.
    expect(await namesOn(await writeDebitNote(shop, sale, { [cake]: 1 }), 'rtl')).toEqual(['كيك'])
    // what was sold before the Arabic names were kept is printed as it was then
    expect(await namesOn(older, 'rtl')).toEqual(['Cake'])
  },
)

test('a standard invoice shows the buyer as they are now, and is refused once their VAT number is gone', async () => {
  const shop = await openTestCounter()
  const buyer = { name: 'Noor', vatNumber: BUYER_VAT_NUMBER, buildingNumber: '1234', street: 'King Road' }
  const { id: customerId } = await shop.request('customers:create', buyer)
  const sale = await shop.sellTea({ customerId })
  // With no kind kept on the sale, the buyer's present VAT number decides: the invoice turns into
  // a simplified one below, once the number is removed.
  shop.alterSale(sale.id, { invoiceKind: null })
  // City and postal code are added after the sale, yet they must be on the invoice.
  await shop.request('customers:update', { customerId, city: 'Riyadh', postalCode: '12345' })
  const text = textOf(await shop.preview(sale.id, A4))
  expect(text).toMatch(/Buyer details.*Noor.*300000000000003.*1234 King Road، Riyadh 12345/s)

  await shop.request('customers:update', { customerId, vatNumber: null })
  expect(await shop.preview(sale.id)).toContain('Simplified Tax Invoice')
  // A sale kept as standard can't fall back to the simplified form, so the missing number is an
  // error here.
  shop.alterSale(sale.id, { invoiceKind: 'standard' })
  await expect(shop.preview(sale.id)).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message: expect.stringContaining('INV-000002 needs a valid VAT number'),
  })
})

test('only a completed sale of a configured shop has a document', async () => {
  const shop = await openTestCounter()
  await expect(shop.preview('none')).rejects.toMatchObject({ code: 'AUTH_NOT_FOUND' })
  shop.alterSale(shop.sale.id, { status: 'suspended' })
  await expect(shop.preview()).rejects.toThrow('Only completed sales can be printed.')
  // The sale is still suspended, but the missing settings are reported first. In the same way, the
  // missing company profile comes before both below.
  shop.db.execute('DELETE FROM "PrintSettings"')
  await expect(shop.preview()).rejects.toThrow('Print settings are not configured.')
  shop.db.execute('DELETE FROM "CompanyProfile"')
  await expect(shop.preview()).rejects.toThrow('Company profile is not configured.')
})

test('what the profile lacks comes from the newest active device, but not on a test page', async () => {
  const shop = await openTestCounter()
  await shop.request('printing:update-company', {
    name: 'Rose',
    legalName: '',
    taxId: BUYER_VAT_NUMBER,
    crNumber: '1010',
  })
  // No device exists yet, so name and VAT number are the profile's.
  expect(scanned(await shop.preview())).toBe(phase1(shop, 'Rose', BUYER_VAT_NUMBER))

  // The production device must be picked: the sandbox one is older, and the simulation one is
  // newer but inactive.
  insertDevice(shop.db, { environment: 'sandbox', createdAt: '2026-01-01' })
  insertDevice(shop.db, { environment: 'production', createdAt: '2026-02-01' })
  insertDevice(shop.db, { environment: 'simulation', createdAt: '2026-03-01', isActive: false })
  const register = (id: string, organizationName: string) => {
    const seller = { vatNumber: '311111111111113', crNumber: '2020', invoiceTypes: '1100', isEnabled: true }
    shop.db.transaction(tx =>
      insertRow(tx, zatcaConfigurations, { ...seller, id, environment: '', organizationName }),
    )
  }
  // The row "default" serves while it is alone; once "default-production" exists, that one wins
  // for the production device.
  register('default', 'Older Rose')
  expect(await shop.preview()).toContain('Older Rose')
  register('default-production', 'Rose Trading')
  const html = await shop.preview()
  // The code now has the registered VAT number although the profile has one too, while the
  // registration number 1010 stays the profile's.
  expect(scanned(html)).toBe(phase1(shop, 'Rose Trading', '311111111111113'))
  expect(textOf(html)).toContain('Commercial Registration: 1010')

  await shop.request('printing:test-print')
  expect(shop.paper.printed[0]?.html).not.toContain('Rose Trading')
})

// The warning needs both a subtype that begins with 01 and a status other than accepted; a
// rejected invoice still warns.
test.each([
  ['0100000', 'submitted', true],
  ['0100000', 'rejected', true],
  ['0100000', 'accepted', false],
  ['0200000', 'submitted', false],
] as const)('an e-invoice of subtype %s that is %s warns: %s', async (invoiceSubtype, status, warns) => {
  const { db, sale, preview } = await openTestCounter()
  insertEInvoice(db, { saleId: sale.id, deviceId: insertDevice(db), invoiceSubtype, status })
  expect((await preview()).includes(WARNING)).toBe(warns)
})

/** A shop whose second sale has an e-invoice; its first has none. */
async function openSigningCounter(qrBase64 = 'ZWFybGllcg==') {
  const shop = await openTestCounter()
  const deviceId = insertDevice(shop.db)
  // This signed invoice of another sale is what makes a preview of the first sale wait for its
  // own. With "pending" as the code, nothing counts as signed and nothing waits.
  insertEInvoice(shop.db, { saleId: (await shop.sellTea()).id, deviceId, qrBase64 })
  return { ...shop, deviceId }
}

test('a receipt waits for its signed code, which comes with the UUID and the clearance warning', async () => {
  using clock = testClock()
  const { db, sale, deviceId, preview } = await openSigningCounter()
  // Not awaited here, since the preview can't finish until the clock moves.
  const document = preview()
  await clock.advance(1000)
  const signed = { uuid: 'late-uuid', qrBase64: 'bGF0ZQ==', invoiceSubtype: '0100000' }
  insertEInvoice(db, { ...signed, saleId: sale.id, deviceId, status: 'submitted' })
  // The invoice is looked up repeatedly, so 250 ms after the insert are enough to find it.
  await clock.advance(250)
  const html = await document
  expect(scanned(html)).toBe('bGF0ZQ==')
  expect(html).toContain('class="signed-qr"')
  expect(html).toContain('late-uuid')
  expect(html).toContain(WARNING)
})

test('after four seconds a receipt takes the phase-1 code', async () => {
  using clock = testClock()
  const shop = await openSigningCounter()
  let html: string | undefined
  // Keeping the answer in a variable shows whether the preview is still pending: undefined at
  // 3,999 ms, there at 4,000.
  const document = shop.preview().then(answer => (html = answer))
  await clock.advance(3999)
  expect(html).toBeUndefined()
  await clock.advance(1)
  expect(scanned(await document)).toBe(phase1(shop))
})

test('the wait ends when the signing fails, and a later preview does not wait again', async () => {
  using clock = testClock()
  const shop = await openSigningCounter()
  const document = shop.preview()
  await clock.advance(500)
  // The failed row ends the wait after 750 ms instead of four seconds, and its "pending" must not
  // be printed as a code.
  insertEInvoice(shop.db, {
    saleId: shop.sale.id,
    deviceId: shop.deviceId,
    status: 'failed',
    qrBase64: 'pending',
  })
  await clock.advance(250)
  // The second preview is awaited while the clock stands still, so it would hang if it waited.
  expect([await document, await shop.preview()].map(scanned)).toEqual([phase1(shop), phase1(shop)])
})

// the clock stands still here, so any wait would never end
test('nothing waits where no invoice was ever signed, for an old sale, in a bundle, or after unlinking', async () => {
  using clock = testClock()
  const old = await openSigningCounter()
  // The sale is now just over a minute old, too old to wait for a signature.
  await clock.advance(60_001)
  expect(scanned(await old.preview())).toBe(phase1(old))

  const failed = await openSigningCounter('pending')
  expect(scanned(await failed.preview())).toBe(phase1(failed))

  const shop = await openSigningCounter()
  // The first sale has no invoice, so the export would hang if it waited for one. The first code
  // in the output is the one stored for the second sale.
  await shop.request('printing:export-invoices-pdf', {})
  expect(scanned(shop.paper.rendered[0]?.html ?? '')).toBe('ZWFybGllcg==')
  // The signed invoice stays in place; without an active device its presence no longer causes a
  // wait.
  shop.db.transaction(tx => tx.update(zatcaDevices).set({ isActive: false }).run())
  expect(scanned(await shop.preview())).toBe(phase1(shop))
})

test('what a document can do without is logged when it fails, and the document is built', async () => {
  const shop = await openTestCounter()
  // Each of the 128 letters takes two bytes in UTF-8. That makes 256, one more than the single
  // length byte of a QR field can hold, so the encoding fails.
  await shop.request('printing:update-company', { name: 'Rose', legalName: 'و'.repeat(128) })
  // The queries for branch, e-invoice, seller and product barcodes each lose their table, so each
  // has to fail on its own without stopping the document.
  for (const table of ['BranchProfile', 'ZatcaInvoice', 'ZatcaDevice', 'ProductBarcode'])
    shop.db.execute(`ALTER TABLE "${table}" RENAME TO "Lost${table}"`)
  expect(textOf(await shop.preview())).toMatch(/INV-000001.*Tea.*QR missing/s)
  const failures = ['branch', 'e-invoice', 'seller', 'products', 'qr'].map(subject => `documents.${subject}`)
  // Other diagnostics may be present, and the order doesn't matter.
  expect(getDiagnostics().map(({ scope }) => scope)).toEqual(expect.arrayContaining(failures))
})
