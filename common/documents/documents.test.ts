/*
 * Builds the retail and café documents from small test inputs and checks the finished page
 * strings. Four builders, gathered in FORMS, give each table of cases a layout by name, so one
 * test body serves them all. Most checks strip the page to its visible text with textOf and
 * compare wording and order; the later ones look at the page rule, the element structure and the
 * refusal of a standard invoice without a valid buyer VAT number. The cases state only what
 * differs from testDocument's defaults, so a change to those defaults shifts many expected texts
 * here.
 */
import { describe, expect, test } from 'vitest'
import { BuyerVatRequiredError } from '../buyer-vat.ts'
import { buildCafeInvoice } from './cafe-invoice.ts'
import { buildRetailInvoice } from './retail-invoice.ts'
import { type DocumentChanges, testDocument, testLine } from './test-documents.ts'

const receipt = (changes?: DocumentChanges) => buildRetailInvoice(testDocument(changes))
/**
 * The format stands after the spread, so it wins over a format in the changes.
 */
const invoice = (changes?: DocumentChanges) => buildRetailInvoice(testDocument({ ...changes, format: 'a4' }))
const cafe = (changes?: DocumentChanges) => buildCafeInvoice(testDocument(changes))
const cafeOnA4 = (changes?: DocumentChanges) => cafe({ ...changes, format: 'a4' })
/**
 * The keys are used twice: as the form names in the test tables and, through Object.entries, as
 * the titles of the describe blocks at the end. Renaming one means renaming it in the tables.
 */
const FORMS = { receipt, invoice, cafe, cafeOnA4 }

/** What the page says, with one blank between its elements. */
const textOf = (page: string): string =>
  page
    .slice(page.indexOf('<body>'))
    .replace(/<\/?bdi>/g, '')
    .replace(/(<[^>]*>|\s)+/g, ' ')
    .trim()

/**
 * A standard invoice needs a buyer VAT number that passes the check, so the two travel together.
 * The const assertion keeps 'standard' a literal type, as invoiceKind demands.
 */
const standard = { invoiceKind: 'standard', customerVatNumber: '300000000000003' } as const

/** A standard debit note in which every text is made by `text`. */
const filledWith = (text: (name: string) => string): DocumentChanges => {
  // Turns a list of field names into an object, so 'name phone' becomes a name and a phone whose
  // values are text('name') and text('phone').
  const texts = (names: string) => Object.fromEntries(names.split(' ').map(name => [name, text(name)]))
  // Quantities 1 and 2 cover both ways of printing a modifier: a single one shows its name alone,
  // two show "×2" after it.
  const modifiers = [1, 2].map(quantity => ({ name: text(`modifier${quantity}`), quantity }))
  const line = testLine({ ...texts('productName productSku brandName barcode'), modifiers, discount: 5 })
  return {
    ...texts('returnPolicy'),
    company: texts('name legalName address phone taxId crNumber postalCode footerText logoMimeType logoData'),
    sale: {
      ...texts('invoiceNumber cashierName branchName originalInvoiceNumber noteReason uuid tableNumber'),
      ...texts('customerName customerCrNumber customerAddress customerPhone paymentMethod qrDataUrl'),
      ...standard,
      docKind: 'debit',
      orderType: 'takeaway',
      taxRateLabel: `${text('rate')} 15%`,
      discount: 5,
      amountPaid: 1234.5,
      change: 1119.5,
      clearancePending: true,
      lines: [line],
    },
  }
}

/**
 * Compared letter for letter in all three layouts, including the long dash.
 */
const PENDING = 'Awaiting ZATCA clearance — do not hand to the buyer yet'

// The expected texts are wrapped for reading and their line breaks are collapsed to single blanks
// before comparing. Entities stay encoded, because textOf removes tags only; hence "&amp;" in the
// invoice's date caption.
test.each([
  [
    'receipt',
    `legalName name VAT Number: taxId Commercial Registration: crNumber address phone Debit Note Debit Note
    Invoice No. invoiceNumber Date 07/03/2026 08:05:09 Branch branchName Cashier cashierName
    Original invoice originalInvoiceNumber Reason noteReason
    Buyer: customerName VAT Number 300000000000003 Commercial Registration customerCrNumber customerAddress
    productName brandName · modifier1 · modifier2 ×2 2 × 50.00 (Discount 5.00 ) 115.00
    Discount 5.00 Total excl. VAT 100.00 VAT 15% 15.00 Total 115.00 SAR
    Payment PAYMENTMETHOD Paid 1,234.50 Change 1,119.50 ${PENDING} uuid Return policy: returnPolicy footerText`,
  ],
  [
    'invoice',
    `legalName name VAT Number: taxId Commercial Registration: crNumber Postal Code: postalCode address | phone
    VAT Number: taxId Invoice No.: invoiceNumber UUID: uuid ${PENDING} DEBIT NOTE Debit Note
    Original invoice: originalInvoiceNumber · Reason: noteReason
    IRN / Invoice No. invoiceNumber UUID uuid Issue date &amp; time 07/03/2026 08:05:09 Branch branchName
    Buyer details customerName VAT Number 300000000000003 Commercial Registration customerCrNumber
    Address customerAddress Items Item / Description SKU Qty Unit price Discount VAT % Total
    productName brandName • modifier1 • modifier2 ×2 • barcode productSku 2 50.00 SAR 5.00 SAR 15.0% 115.00 SAR
    Taxable amount (excl. VAT) 100.00 SAR rate 15% — VAT amount 15.00 SAR Total Including VAT 115.00 SAR
    Payment — PAYMENTMETHOD / Paid / Change 1,234.50 SAR / 1,119.50 SAR Return policy: returnPolicy footerText`,
  ],
  [
    'cafe',
    `legalName name VAT Number: taxId Commercial Registration: crNumber address | phone Debit Note DEBIT NOTE
    Original invoice originalInvoiceNumber Reason noteReason #invoiceNumber 07/03/2026 08:05
    Table tableNumber Order type Takeaway Buyer details customerName VAT Number 300000000000003
    Commercial Registration customerCrNumber customerAddress customerPhone Item Unit price Qty Total
    productName modifier1 + modifier2 ×2 Discount: 5.00 SAR 50.00 SAR ×2 115.00 SAR
    Subtotal 100.00 SAR Discount 5.00 SAR Taxable Amount 100.00 SAR rate 15% 15.00 SAR
    Total Including VAT 115.00 SAR Paid / Change 1,234.50 SAR / 1,119.50 SAR ${PENDING} footerText`,
  ],
] as const)('the %s shows what it is given, in this order', (form, expected) => {
  // Each field holds its own name, so a value printed in the wrong place is seen at once. The
  // whole text must be equal: a field that a layout leaves out, such as the postal code on the
  // receipt, fails the test if it turns up.
  expect(textOf(FORMS[form](filledWith(name => name)))).toBe(expected.replace(/\s+/g, ' '))
})

// The sparse counterpart of the test above: rows without a value must vanish or show a dash, and
// no label may be left standing alone.
test.each([
  [
    'receipt',
    `Corner Shop فاتورة ضريبية مبسطة Simplified Tax Invoice رقم الفاتورة — التاريخ 07/03/2026 08:05:09
    Tea 2 × 50.00 115.00 الإجمالي قبل الضريبة 100.00 ضريبة القيمة المضافة 15.00 الإجمالي 115.00 ر.س
    رمز QR غير متوفر شكرًا لزيارتكم`,
  ],
  [
    'invoice',
    `Corner Shop رمز QR غير متوفر SIMPLIFIED TAX INVOICE فاتورة ضريبية مبسطة رقم الفاتورة — UUID —
    تاريخ ووقت الإصدار 07/03/2026 08:05:09 الفرع — البنود
    الصنف / الوصف رمز الصنف الكمية سعر الوحدة الخصم نسبة الضريبة الإجمالي Tea — 2 50.00 ر.س — 15.0% 115.00 ر.س
    الإجمالي الخاضع للضريبة (غير شامل) 100.00 ر.س الضريبة — إجمالي مبلغ الضريبة 15.00 ر.س
    الإجمالي شامل الضريبة 115.00 ر.س نشكركم على زيارتنا`,
  ],
  [
    'cafe',
    `Corner Shop فاتورة ضريبية مبسطة SIMPLIFIED TAX INVOICE #— 07/03/2026 08:05
    المنتج سعر الوحدة الكمية الإجمالي Tea 50.00 ر.س ×2 115.00 ر.س
    المجموع الفرعي 100.00 ر.س الخصم 0.00 ر.س المبلغ الخاضع للضريبة 100.00 ر.س الضريبة 15.00 ر.س
    الإجمالي شامل الضريبة 115.00 ر.س رمز QR غير متوفر شكراً لتسوقكم معنا.`,
  ],
] as const)('the Arabic %s leaves out what is absent', (form, expected) => {
  // The sale is no credit or debit note, so its reason must not be printed. The logo data comes
  // without a MIME type, so no image may be written for it.
  const sale = { invoiceNumber: null, noteReason: 'not a note' }
  const page = FORMS[form]({ direction: 'rtl', company: { logoData: 'no type' }, sale })
  expect(textOf(page)).toBe(expected.replace(/\s+/g, ' '))
  // The s flag lets the dot cross line breaks, since the title stands several lines below the html
  // element.
  expect(page).toMatch(/<html lang="ar" dir="rtl">.*<title>إيصال</s)
  expect(page).not.toContain('<img')
})

/**
 * A sale of 115 put wholly on the customer's account: nothing is received and nothing handed back.
 */
const ON_ACCOUNT = { paymentMethod: 'credit', amountPaid: 0, onAccount: 115, change: 0 }
/** What a new shop has stored. */
const OUR_WORDS = {
  company: { footerText: 'Thank you for shopping with us.' },
  sale: { branchName: 'Main Branch' },
}
/**
 * Rates are in hundredths of a percent: 550 is 5.5%, which the receipt rounds to "VAT 6%". A rate
 * of 0 is a real rate and must be printed, not treated as absent.
 */
const atRate = (taxRateBps: number) => ({ sale: { lines: [testLine({ taxRateBps })] } })

// A string needs to occur somewhere in the text, while a pattern can also tie it to the start or
// end. The neighbouring words matter: "Customer Huda Items" proves that no address is printed
// between the name and the items, and "Paid 0.00 QR missing" that a change of zero gets no row on
// the receipt.
test.each([
  ['receipt', atRate(0), '50.00 VAT 0% 115.00'],
  ['receipt', atRate(550), '50.00 VAT 6% 115.00'],
  ['invoice', atRate(0), '— 0.0% 115.00'],
  ['receipt', { sale: { taxRateLabel: 'Tax 5.5%' } }, 'VAT 5.5% 15.00'],
  ['receipt', { sale: { amountPaid: 0, change: 0 } }, 'SAR Paid 0.00 QR missing'],
  ['invoice', { sale: { paymentMethod: 'CARD' } }, 'Payment — Card / Paid / Change — / —'],
  ['cafe', { sale: { change: 0 } }, 'Paid / Change — / 0.00 SAR'],
  ['receipt', { company: { legalName: 'Corner Shop' } }, /^Corner Shop Simplified/],
  ['invoice', { company: { legalName: 'Corner Shop' } }, /^Corner Shop Corner Shop QR/],
  ['receipt', { company: { vatNumber: '311', taxId: '7' } }, 'VAT Number: 311 '],
  ['receipt', { sale: standard }, /Shop Tax Invoice Tax Invoice .* Buyer: N\/A/],
  ['receipt', { sale: { customerName: 'Huda' } }, 'Customer Huda Tea'],
  ['invoice', { sale: { customerName: 'Huda', customerAddress: 'Abha' } }, 'Customer Huda Items'],
  ['cafe', { sale: { customerPhone: '0551' } }, 'Cash Customer 0551 Item'],
  ['cafe', { sale: { docKind: 'debit', noteReason: 'Short' } }, 'DEBIT NOTE Reason Short #'],
  ['receipt', { sale: ON_ACCOUNT }, '115.00 SAR Payment Credit Paid 0.00 On account 115.00 QR'],
  [
    'invoice',
    { sale: { ...ON_ACCOUNT, docKind: 'return' } },
    'VAT 115.00 SAR Taken off the account 115.00 SAR Thank',
  ],
  ['receipt', OUR_WORDS, /Branch Main Branch .* Thank you for shopping with us\.$/],
  ['receipt', { ...OUR_WORDS, direction: 'rtl' }, /الفرع الفرع الرئيسي .* شكراً لتسوقكم معنا\.$/],
] as const)('the %s given %j says %s', (form, changes, expected) => {
  expect(textOf(FORMS[form](changes))).toMatch(expected)
})

// The widths 69 and 70 stand on both sides of the receipt's step from 10.5px to 12px type. On A4
// the retail invoice ignores the roll's width, whereas the café sheet stays 58 mm wide on the
// larger page.
test.each([
  ['receipt', 69, 'size: 69mm auto; margin: 0mm', 'font-size: 10.5px; line-height'],
  ['receipt', 70, 'size: 70mm auto; margin: 0mm', 'font-size: 12px; line-height'],
  ['invoice', 58, 'size: A4; margin: 12mm', 'max-width: 190mm'],
  ['cafe', 69, 'size: 69mm auto; margin: 3mm', '.cf-firm { font-size: 16px'],
  ['cafeOnA4', 58, 'size: A4; margin: 10mm', '.cf-sheet { width: 58mm'],
] as const)('the %s for %i mm paper has the page "%s"', (form, paperWidthMm, pageRule, size) => {
  const page = FORMS[form]({ paperWidthMm })
  // Also pins the shape that documentPage promises: a style element without attributes whose first
  // rule is the page rule.
  expect(page).toContain(`<style>\n@page { ${pageRule}; }`)
  expect(page).toContain(size)
})

describe.each(Object.entries(FORMS))('the %s', (_, build) => {
  test('keeps its elements and its style, whatever its texts are', () => {
    // Reduces a page to its tags and its whole style block. The values of src and alt are blanked
    // first, because they carry input texts and would differ between the two builds.
    const skeleton = (page: string) =>
      page.replace(/(src|alt)="[^"]*"/g, '').match(/<style>.*<\/style>|<[^>]*>/gs)
    // Every text tries to end an attribute, end the style element and open a script. Its "&lt;"
    // must come out as "&amp;lt;", which shows that text already looking escaped is escaped again
    // and so prints as typed.
    const hostile = build(filledWith(name => `${name}"></style><script>&lt;`))
    expect(skeleton(hostile)).toEqual(skeleton(build(filledWith(name => name))))
    expect(hostile).toContain('&quot;&gt;&lt;/style&gt;&lt;script&gt;&amp;lt;')
  })

  test('is refused as a standard invoice without a valid buyer VAT number', () => {
    // Returns a function instead of building at once, because expect must make the call itself to
    // catch the error.
    const withVat = (customerVatNumber: string | null) => () =>
      build({ sale: { ...standard, customerVatNumber } })
    expect(withVat(null)).toThrow(BuyerVatRequiredError)
    // Differs from the accepted number in its last digit alone, so a check of length or of digits
    // would not be enough. The accepted one below has blanks around it, which are tolerated.
    expect(withVat('300000000000004')).toThrow(/^STANDARD_REQUIRES_BUYER_VAT: /)
    expect(withVat(' 300000000000003 ')).not.toThrow()
  })
})
