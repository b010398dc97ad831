/*
 * Checks the printed purchase document at two levels. The first tests call the HTML builder
 * directly with fixed purchases and compare the text a reader would see. The later ones open a
 * test shop, buy something and go through the preview and print requests, so that settings,
 * permissions, the printer call and the audit trail take part. A scripted ledger supplies the
 * accounting entry there, and a scripted printer records what it was given or fails on demand.
 */
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { auditLogs } from '#main/access/tables.ts'
import { companyProfiles, printSettings } from '#main/documents/tables.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier } from '#main/testing/test-purchase.ts'
import { signInWith } from '#main/testing/test-role.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'
import { scriptedLedger } from '../test-ledger.ts'
import { buildPurchaseReceiptHtml, type PurchaseDocumentInput } from './purchase-document.ts'
import { TEST_PURCHASE, TEST_RETURN } from './test-document.ts'

/**
 * Each test names only what differs from an A4 print of the full purchase. The roll width of 58
 * matters once a test switches the format to thermal.
 */
const build = (changes: Partial<PurchaseDocumentInput>) =>
  buildPurchaseReceiptHtml({
    company: { name: 'Palm Market', footerText: 'Since 1990' },
    purchase: TEST_PURCHASE,
    format: 'a4',
    paperWidthMm: 58,
    ...changes,
  })

/** What a reader sees, with one space between texts. */
const textOf = (html: string): string =>
  html
    .slice(html.indexOf('<body>'))
    .replace(/<\/?bdi>/g, '')
    .replace(/(<[^>]*>|\s)+/g, ' ')
    .trim()

// The texts are compared as one string, so a missing, additional or moved field fails the test.
// The sums agree with each other: 1,275 less 40, plus 80 of additional cost and 186 of tax, gives
// 1,501, and 900 paid leaves 601.
test('A4 shows the supplier as it was, local days, every price and the payments', () => {
  // The expected days depend on the time zone: 22:05 UTC on 6 March is 01:05 on 7 March in Riyadh.
  inRiyadh()
  const html = build({})
  expect(html).toContain('@page { size: A4; margin: 12mm; }')
  expect(textOf(html)).toBe(
    [
      'Palm Market فاتورة مشتريات فاتورة PUR-000042 التاريخ 07/03/2026 01:05 المورد شركة ألبان الوادي الأخضر',
      'رقم فاتورة المورد GV-20418 رقم القيد المحاسبي 318',
      'تاريخ الفاتورة 2026-03-07 تاريخ الاستلام 2026-03-07 تاريخ الاستحقاق 2026-04-06',
      'الفرع فرع العليا المستودع المستودع المبرد رقم المورد SUP-4F2A91C0',
      'الاسم القانوني شركة ألبان الوادي الأخضر المحدودة السجل التجاري 1010456789 الرقم الضريبي 300456789100003',
      'العنوان الوطني SA، الرياض، طريق الخرج، 3120، 14322',
      'التواصل ماجد القحطاني · +966 55 400 1122 · orders@valley.example',
      'شروط الدفع تحويل خلال 30 يومًا سجّله سامي الحربي',
      'الصنف الكمية سعر الوحدة الخصم الضريبة % الضريبة قبل الضريبة الإجمالي',
      'حليب كامل الدسم 1 لتر MILK-1L 6281000000010 قطعة L-2291 · 2026-03-19 240 5.00 40.00 15% 174.00 1,160.00 1,334.00',
      '7 Grain Crackers (Family Pack) CR-7 12 6.25 0.00 0% 0.00 75.00 75.00',
      'المجموع الفرعي 1,275.00 الخصم 40.00 التكاليف الإضافية قبل الضريبة 80.00 الضريبة 186.00 الإجمالي 1,501.00',
      'نقدي 500.00 تحويل 400.00 المدفوع 900.00 المبلغ المتبقي 601.00',
      'مستند مشتريات داخلي للمراجعة، يُحفظ معه أصل فاتورة المورد وإشعاراته. لا يمثل فاتورة مبيعات صادرة.',
      'التسليم صباحًا من الباب الخلفي Since 1990',
    ].join(' '),
  )
})

// The payments add up to 900.00 while 1,000.10 counts as paid, so the difference of 100.10 gets a
// row of its own before the paid total.
test('what the account of the supplier has paid stands beside the payments', () => {
  const purchase = { ...TEST_PURCHASE, amountPaid: 1000.1, balanceDue: 500.9 }
  expect(textOf(build({ purchase }))).toContain('تحويل 400.00 من حساب المورد 100.10 المدفوع 1,000.10')
})

test('a roll has three columns and no batches; an old return says what it lacks', () => {
  // The milk line is borrowed because it has a batch number: finding the quantity 240 right after
  // the unit proves that the roll leaves the batch out. The return has no snapshot, so the
  // supplier's present name is printed instead.
  const html = build({ format: 'thermal', purchase: { ...TEST_RETURN, lines: TEST_PURCHASE.lines } })
  expect(html).toContain('@page { size: 58mm auto; margin: 4mm; }')
  for (const text of [
    'Palm Market مرتجع مشتريات',
    'المورد Renamed since رقم القيد المحاسبي غير مرحل / المحاسبة غير مفعلة',
    'المبرد سبب الإرجاع عبوات مكسورة إشعار المورد الدائن CN-311 فاتورة قديمة — بيانات المورد التاريخية غير متاحة',
    'الصنف الكمية الإجمالي حليب كامل الدسم 1 لتر MILK-1L 6281000000010 قطعة 240 1,334.00',
    'الإجمالي 75.00 المدفوع 0.00 المبلغ المتبقي -75.00',
  ])
    expect(textOf(html)).toContain(text)
})

test("a return's notes are printed unless they only repeat its reason", () => {
  const withNotes = (notes: string) => textOf(build({ purchase: { ...TEST_RETURN, notes } }))
  expect(withNotes('تُسلَّم للمندوب')).toContain('تُسلَّم للمندوب')
  // The reason has its own row among the details, so a second match would mean that the footer
  // repeated it.
  expect(withNotes('عبوات مكسورة').match(/عبوات مكسورة/g)).toHaveLength(1)
})

test('no typed text becomes markup', () => {
  // Inside an attribute this text would close the quotes and open a tag; inside an element it
  // would open a tag straight away.
  const mark = '"><script>'
  // Dates must still parse, and the kind and the payment methods choose wording instead of being
  // printed as typed, so these keep their values.
  const keeps = /At$|Date$|^kind$|^method$/
  // The reviver visits nested values too, so the lines, the payments and the supplier's profile
  // are all filled with the mark.
  const purchase = JSON.parse(JSON.stringify(TEST_PURCHASE), (name, value) =>
    typeof value === 'string' && !keeps.test(name) ? mark : value,
  )
  const html = build({
    purchase,
    company: { name: mark, footerText: mark, logoMimeType: mark, logoData: mark },
  })
  // Without this check the next one would also pass on a page that had dropped the texts
  // altogether.
  expect(html).toContain('&quot;&gt;&lt;script&gt;')
  expect(html).not.toContain('<script>')
})

/**
 * Opens a shop with one purchase whose accounting entry is number 77, whatever document the ledger
 * is asked about. The audit reader returns only print records, so those written while setting up
 * the shop don't disturb the comparison.
 */
async function openShop() {
  const ledger = scriptedLedger({
    entriesOf: (_, sourceType, [sourceId = '']) => [
      { number: 77, date: '', sourceType, sourceId, lines: [] },
    ],
  })
  const shop = await openTestShop({ ledger })
  const { id } = await buy(shop, await createSupplier(shop), [{ productId: await createProduct(shop) }])
  return { ...shop, purchaseId: id, audit: () => auditTrail(shop.db, eq(auditLogs.action, 'purchase.print')) }
}

test('preview and print follow the print settings unless the request says otherwise; only a print that worked is audited', async () => {
  const { db, request, paper, purchaseId, audit } = await openShop()
  const settings = {
    a4PrinterName: 'Office',
    defaultFormat: 'a4',
    thermalPaperWidthMm: 58,
    copies: 2,
  } as const
  // The row is changed directly in the database, so the requests below must read the settings
  // afresh.
  db.transaction(tx => tx.update(printSettings).set(settings).run())

  const preview = await request('purchases:preview', { purchaseId })
  expect(preview.format).toBe('a4')
  expect(textOf(preview.html)).toContain('رقم القيد المحاسبي 77')
  // The request names neither format nor copies, so both come from the settings.
  expect(await request('purchases:print', { purchaseId })).toEqual({
    ok: true,
    printerName: 'Office',
    format: 'a4',
    copies: 2,
  })
  // The settings name only an A4 printer, so a roll print reports none. The format and copies of
  // the request win over the stored A4 and 2.
  expect(await request('purchases:print', { purchaseId, format: 'thermal', copies: 3 })).toMatchObject({
    printerName: null,
    copies: 3,
  })
  // The first print must receive exactly the HTML that the preview returned.
  expect(paper.printed).toEqual([
    { html: preview.html, printerName: 'Office', copies: 2, paper: 'a4' },
    { html: expect.stringContaining('size: 58mm auto'), copies: 3, paper: { rollWidthMm: 58 } },
  ])

  // The failure is set after two successful prints, so the audit trail must still hold just those
  // two.
  paper.script.failure = new Error('Out of paper')
  await expect(request('purchases:print', { purchaseId })).rejects.toThrow()
  expect(audit()).toEqual([
    ['purchase.print', 'Purchase', purchaseId, { format: 'a4', copies: 2 }],
    ['purchase.print', 'Purchase', purchaseId, { format: 'thermal', copies: 3 }],
  ])
})

// Removing the settings row falls back to an 80 mm roll. The company is deleted last, because the
// requests before it need the profile.
test('a document does without print settings, but not without its purchase or the company', async () => {
  const { db, request, purchaseId } = await openShop()
  db.transaction(tx => tx.delete(printSettings).run())
  expect((await request('purchases:preview', { purchaseId })).html).toContain('size: 80mm auto')
  await expect(request('purchases:print', { purchaseId: 'unknown' })).rejects.toMatchObject({
    code: 'AUTH_NOT_FOUND',
  })
  db.transaction(tx => tx.delete(companyProfiles).run())
  await expect(request('purchases:preview', { purchaseId })).rejects.toThrow(
    'Company profile is not configured.',
  )
})

// Each row grants a single permission that isn't enough for its channel: reading purchases doesn't
// allow printing them, and a printing permission alone doesn't open a purchase.
test.each([
  ['purchases:preview', 'printing.read'],
  ['purchases:print', 'printing.print'],
  ['purchases:print', 'purchases.read'],
] as const)('%s is refused to whoever has only %s', async (channel, permission) => {
  // The purchase is made before the sign-in, while the shop's first user still has the rights to
  // buy.
  const shop = await openShop()
  await signInWith(shop, permission)
  await expect(shop.request(channel, { purchaseId: shop.purchaseId })).rejects.toMatchObject({
    code: 'AUTH_FORBIDDEN',
  })
})
