/*
 * Pins down how stored amounts, texts, times and parties become invoice fields. Each case lays a
 * few fields over one plain sale of tea, so it shows just what it changes, and compares the mapped
 * result with amounts in riyals. Nothing is signed or sent; the mixed totals are also run through
 * validateInvoice.
 */
import { expect, test } from 'vitest'
import { companyProfiles } from '#main/documents/tables.ts'
import { validateInvoice } from '#main/einvoice/index.ts'
import { insertRow } from '#main/runtime/index.ts'
import { openTestDatabase } from '#main/testing/test-database.ts'
import type { SoldLine } from './invoice-lines.ts'
import { ksaIssueDateTime, mapSaleToInvoice, paymentMeansCodeFor, type SaleToMap } from './map-sale.ts'
import { buildZatcaSeller } from './parties.ts'

const VAT_NUMBER = '399999999900003'
/**
 * The line total includes VAT: 1150 less 150 leaves a net of 1000 cents, and 1500 basis points of
 * that are the 150.
 */
const TEA: SoldLine = {
  productName: 'Tea',
  quantity: 1,
  taxRateBps: 1500,
  taxCents: 150,
  lineTotalCents: 1150,
}
const UNTAXED = { ...TEA, taxRateBps: 0, taxCents: 0, lineTotalCents: 700 }

/**
 * The sale's taxCents and totalCents do not follow its lines, so a case that changes the lines and
 * looks at the totals has to pass them too.
 */
const saleWith = (fields: Partial<SaleToMap>): SaleToMap => ({
  invoiceNumber: 'INV-2',
  kind: 'sale',
  completedAt: '2027-03-01T09:00:00.000Z',
  taxCents: 150,
  totalCents: 1150,
  lines: [TEA],
  seller: buildZatcaSeller(openTestDatabase(), { vatNumber: VAT_NUMBER }),
  uuid: 'a-uuid',
  icv: 7,
  pih: '',
  ...fields,
})

// The net of 1000 cents over 3 units gives a price rounded up to 3.34; that makes 10.02, and the
// discount of 0.02 brings it back to 10. A line with 100 in total and 150 of VAT would have a net
// of -50, which is held at 0. Stored VAT of 151 is kept, being one halala from the computed 150,
// while 152 gives way to 1.5.
test.each<[string, Partial<SoldLine>, object]>([
  ['a net that divides', { quantity: 2 }, { unitPrice: 5, discount: 0, lineTotal: 10, vatAmount: 1.5 }],
  ['a net that does not', { quantity: 3 }, { unitPrice: 3.34, discount: 0.02, lineTotal: 10 }],
  ['a gift', { lineTotalCents: 0, taxCents: 0 }, { unitPrice: 0, discount: 0, lineTotal: 0 }],
  ['more VAT than total', { lineTotalCents: 100 }, { lineTotal: 0, vatAmount: 0 }],
  ['no stored rate', { taxRateBps: 0 }, { vatCategory: 'S', vatPercent: 15, vatAmount: 1.5 }],
  ['VAT one halala off', { taxCents: 151, lineTotalCents: 1151 }, { vatAmount: 1.51 }],
  ['VAT two halalas off', { taxCents: 152, lineTotalCents: 1152 }, { vatAmount: 1.5 }],
  ['control codes', { productName: '\x02شاي\x1d ☕\ud83d\r\n🍵' }, { name: 'شاي ☕\n🍵' }],
  ['nothing but control codes', { productName: '\x02\x03' }, { name: 'N/A' }],
])('a line with %s', (_, line, expected) => {
  // Exactly one line must come out, but only the fields that the case names are compared.
  expect(mapSaleToInvoice(saleWith({ lines: [{ ...TEA, ...line }] }), true).lines).toMatchObject([expected])
})

test('totals and subtotals keep the stored VAT, grouped in the order of the lines', () => {
  // The first line pairs category E with a code that belongs to exports, and the third has the
  // same code under Z, where it is kept. The fourth has none and gets the usual one for Z.
  const lines: SoldLine[] = [
    { ...UNTAXED, taxCategory: 'E', taxExemptionCode: 'VATEX-SA-32' },
    { ...TEA, taxCents: 153, lineTotalCents: 1153 },
    { ...UNTAXED, taxCategory: 'Z', taxExemptionCode: 'VATEX-SA-32' },
    { ...UNTAXED, taxCategory: 'Z' },
    TEA,
  ]
  // The nets are 7 + 10 + 7 + 7 + 10 = 41, and the stored VAT is 1.53 + 1.50 = 3.03. The two tea
  // lines share a subtotal although others stand between them; the two Z lines stay apart because
  // their codes differ.
  const invoice = mapSaleToInvoice(saleWith({ lines, taxCents: 303, totalCents: 4403 }), true)
  const untaxed = { taxableAmount: 7, taxAmount: 0, taxPercent: 0 }
  expect(invoice).toMatchObject({
    taxExclusiveAmount: 41,
    taxTotal: 3.03,
    taxInclusiveAmount: 44.03,
    payableAmount: 44.03,
    taxSubtotals: [
      { ...untaxed, taxCategory: 'E', exemptionReasonCode: 'VATEX-SA-29' },
      { taxableAmount: 20, taxAmount: 3.03, taxCategory: 'S', taxPercent: 15 },
      {
        ...untaxed,
        taxCategory: 'Z',
        exemptionReasonCode: 'VATEX-SA-32',
        exemptionReason: 'Export of goods',
      },
      { ...untaxed, taxCategory: 'Z', exemptionReasonCode: 'VATEX-SA-35' },
    ],
  })
  expect(validateInvoice(invoice)).toEqual([])
})

// The expected values are the type code, the invoice referred to, the reason and the note. A
// reason of nothing but control codes counts as not given, so the usual one is used and no note is
// written. Without an original number the document refers to its own, INV-2.
test.each<[Partial<SaleToMap>, unknown[]]>([
  [{ returnReason: 'Ignored' }, ['388', undefined, undefined, undefined]],
  [
    { kind: 'return', originalInvoiceNumber: 'INV-1', returnReason: 'Torn' },
    ['381', 'INV-1', 'Torn', 'Torn'],
  ],
  [{ kind: 'return', returnReason: '\x1d' }, ['381', 'INV-2', 'Return', undefined]],
  [{ kind: 'debit', originalInvoiceNumber: 'INV-1' }, ['383', 'INV-1', 'Price adjustment', undefined]],
])('only a note names an invoice and a reason: %j', (fields, expected) => {
  const { invoiceTypeCode, billingReference, creditDebitReason, note } = mapSaleToInvoice(
    saleWith(fields),
    true,
  )
  expect([invoiceTypeCode, billingReference?.invoiceId, creditDebitReason, note]).toEqual(expected)
})

test('only a standard invoice has a buyer and a supply date', () => {
  const sale = saleWith({
    customer: { name: 'Noor', vatNumber: VAT_NUMBER, crNumber: '10-10', city: ' Abha ' },
  })
  const standard = mapSaleToInvoice(sale, false)
  expect(standard).toMatchObject({ invoiceSubType: '0100000', actualDeliveryDate: '2027-03-01' })
  expect(standard.buyer).toEqual({
    registrationName: 'Noor',
    vatNumber: VAT_NUMBER,
    identification: { schemeId: 'CRN', value: '1010' },
    address: {
      street: 'N/A',
      buildingNumber: '0000',
      citySubdivision: 'N/A',
      city: 'Abha',
      postalCode: '00000',
      country: 'SA',
    },
  })
  // The same sale with the same customer, so it is the kind alone that leaves the buyer out.
  const { invoiceSubType, buyer, actualDeliveryDate } = mapSaleToInvoice(sale, true)
  expect([invoiceSubType, buyer, actualDeliveryDate]).toEqual(['0200000', undefined, undefined])
})

test('the seller is named by the company profile, and placed by the configuration', () => {
  const db = openTestDatabase()
  const config = {
    vatNumber: VAT_NUMBER,
    organizationName: 'Registered',
    street: 'First',
    branchName: 'Taif',
  }
  // No company profile is stored yet, so the name falls back to the configuration, and then to the
  // registration number.
  expect(buildZatcaSeller(db, config).registrationName).toBe('Registered')
  expect(buildZatcaSeller(db, { vatNumber: VAT_NUMBER, crNumber: '7' }).registrationName).toBe('Org-7')
  const company = {
    name: ' My Store ',
    legalName: ' ',
    street: 'Second',
    district: 'Olaya',
    crNumber: '10 10',
  }
  db.transaction(tx => insertRow(tx, companyProfiles, { id: 'default', ...company }))
  // The blank legal name is passed over for the trimmed trade name. The street is in both places
  // and the configuration wins; the district is only in the profile, and the branch name stands in
  // for the city.
  expect(buildZatcaSeller(db, config)).toMatchObject({
    registrationName: 'My Store',
    identification: { schemeId: 'CRN', value: '1010' },
    address: { street: 'First', citySubdivision: 'Olaya', city: 'Taif', postalCode: '00000' },
  })
})

test.each([
  [{}, '10'],
  [{ card: 50, cash: 50 }, '48'],
  [{ cash: 50, card: 50 }, '10'],
  [{ cash: 49, credit: 50 }, '30'],
  [{ Mada: 1 }, '48'],
  [{ voucher: 1 }, '1'],
])('the payments %j have the code %s', (amounts, code) => {
  // Object.entries keeps the order in which the methods are written, and that order decides
  // between card and cash at 50 each.
  const payments = Object.entries(amounts).map(([method, amountCents]) => ({ method, amountCents }))
  expect(paymentMeansCodeFor(payments)).toBe(code)
})

// Three hours are added to UTC, so 21:00 on 29 February is already 1 March. Milliseconds are cut
// off, not rounded up.
test.each([
  ['2024-03-01T20:59:59.999Z', '2024-03-01', '23:59:59'],
  ['2024-02-29T21:00:00.000Z', '2024-03-01', '00:00:00'],
])('%s is %s %s in Saudi Arabia', (instant, issueDate, issueTime) => {
  expect(ksaIssueDateTime(new Date(instant))).toEqual({ issueDate, issueTime })
})
