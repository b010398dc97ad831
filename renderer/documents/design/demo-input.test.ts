/*
 * Tests the demo invoice from typed text to finished document input. A helper types into the
 * fields of a design, builds the input and takes its QR payload apart again, so that the cases can
 * compare what the fields show, what the sale holds and what the code says. The last two tests
 * work on the edits alone: unchanged state and the rows on offer.
 */
import { expect, test } from 'vitest'
import type { DocumentCompany } from '#common/documents/document-input.ts'
import { buildDemoInput } from './demo-input.ts'
import { DESIGNS } from './designs.ts'
import { hiddenRows } from './hidden-rows.ts'
import { applyPatch, fieldText, removeLine, typeInto } from './preview-edits.ts'

const SHOP: DocumentCompany = { name: 'النخيل', legalName: 'Palm Trading', vatNumber: '300000000000003' }

/** The demo after these fields were typed into. Its QR "image" is the payload itself. */
function demo(typed: Record<string, string> = {}, profile = SHOP, design = DESIGNS.retail) {
  // Typed one after another, so each entry sees the edits left by those before it.
  const edits = Object.entries(typed).reduce(
    (edits, [key, text]) => applyPatch(edits, typeInto(edits, key, text)),
    design.defaultEdits,
  )
  const input = buildDemoInput({ design, profile, edits, direction: 'rtl' }, payload => payload)
  return {
    ...input,
    edits,
    // What the field itself shows, which may differ from the figure in the sale: a quantity of 2.7
    // stays in the field but counts as 2.
    shown: (key: string) => fieldText(edits, profile, key),
    qr: fieldsOf(input.sale.qrDataUrl),
  }
}

/**
 * Reads tag, length and value in turn until no bytes are left. The tags must count up from 1. A
 * value of four bytes ends at 2 + 4 = 6, where the next field begins. Without a payload the list
 * is empty.
 */
function fieldsOf(payload: string | null | undefined): string[] {
  const fields: string[] = []
  for (let rest = Buffer.from(payload ?? '', 'base64'); rest.length > 0; ) {
    expect(rest[0]).toBe(fields.length + 1)
    const end = 2 + rest.readUInt8(1)
    fields.push(rest.subarray(2, end).toString())
    rest = rest.subarray(end)
  }
  return fields
}

// Retail: 2 × 50 = 100 net, 15 VAT, 115 in all. Café: 2 × 80 + 20 = 180 net, 27 VAT, 207 in all.
// The times have lost their milliseconds.
test.each([
  ['retail', ['2026-09-16T20:30:00Z', '115.00', '15.00']],
  ['cafe', ['2026-09-16T20:35:00Z', '207.00', '27.00']],
] as const)('the QR code of the %s demo has its figures, and nine fields', (track, figures) => {
  const { qr } = demo({}, SHOP, DESIGNS[track])
  expect(qr.slice(0, 5)).toEqual(['Palm Trading', '300000000000003', ...figures])
  expect(qr).toHaveLength(9)
})

// Unusable quantities count as 1 and a negative price as 0. In the rounding cases, 3 × 0.145 =
// 0.435 becomes 0.44 net, plus 0.07 VAT is 0.51; 1.005 becomes 1.01, plus 0.15 is 1.16.
test.each([
  // typed quantity and price; what their fields show afterwards; the total with VAT
  ['', '10', '0', '10', 11.5],
  ['abc', '10', '', '10', 11.5],
  ['٣', '10', '', '10', 11.5],
  ['0x10', '10', '', '10', 11.5],
  ['2.7', ' 1e1 ', '2.7', '10', 23],
  ['2', '-5', '2', '-5', 0],
  ['3', '0.145', '3', '0.145', 0.51],
  ['1', '1.005', '1', '1.005', 1.16],
])('%j × %j', (quantity, price, shownQuantity, shownPrice, total) => {
  const { sale, shown } = demo({ 'line.0.qty': quantity, 'line.0.price': price })
  expect([shown('line.0.qty'), shown('line.0.price')]).toEqual([shownQuantity, shownPrice])
  expect([sale.lines[0]?.lineTotal, sale.total, sale.amountPaid]).toEqual([total, total, total])
})

// The product is about 3.9e25, far beyond the integers a number holds exactly; an error here would
// take away the field needed to correct it.
test('a barcode scanned into both numbers leaves the sheet there to correct it', () => {
  expect(() => demo({ 'line.0.qty': '6281000000017', 'line.0.price': '6281000000017' })).not.toThrow()
})

test('the firm name replaces whichever name heads the document, unless it is blank', () => {
  expect(demo({ companyName: ' Dates ' }).company).toMatchObject({ name: 'النخيل', legalName: 'Dates' })
  expect(demo({ companyName: 'Dates' }, { name: 'النخيل' }).qr[0]).toBe('Dates')
  const cleared = demo({ companyName: '' })
  expect([cleared.company.legalName, cleared.shown('companyName')]).toEqual(['Palm Trading', ''])
})

// The `…` keeps the row in the document, but the QR code passes over it: first to the tax ID, then
// to the demo's own number.
test('a blank company number keeps its row, and stays out of the QR code', () => {
  const { company, qr } = demo({ companyVat: ' ' })
  expect(company).toMatchObject({ vatNumber: '…', crNumber: '…', postalCode: '…' })
  expect(qr[1]).toBe('311111111111113')
  expect(demo({}, { name: 'Palm', taxId: ' 7001 ' }).qr[1]).toBe('7001')
})

// The last name has only 128 letters, but each takes two bytes in UTF-8: 256, one more than a
// length byte can state.
test.each([
  [
    { companyName: ' pending ' },
    'ZATCA_QR_INCOMPLETE: field "sellerName" is required for simplified invoices.',
  ],
  [{ companyVat: 'unsigned' }, 'field "vatNumber" is required'],
  [{ companyName: 'ن'.repeat(128) }, 'ZATCA_TLV_TOO_LONG: tag 1 exceeds 255 bytes'],
])('no QR code is made of %j', (typed, reason) => expect(() => demo(typed)).toThrow(reason))

// `toBe` compares identity, so an equal copy would fail. The keys cover an equal number, a line
// that isn't there, an unknown field, a choice that can't be typed and a name each object
// inherits. Removing the only line changes nothing either.
test('an edit that changes nothing gives the same state, so that nothing is rebuilt', () => {
  const edits = DESIGNS.retail.defaultEdits
  const keys = ['line.0.qty', 'line.1.qty', 'line.0.colour', 'invoiceKind', 'constructor']
  for (const patch of [...keys.map(key => typeInto(edits, key, '2.0')), removeLine(edits, 0)])
    expect(applyPatch(edits, patch)).toBe(edits)
})

// While a standard invoice lacks a proper buyer number, no rows are offered. Retail never offers a
// table, because its edits have none.
test.each([
  ['retail', { buyerName: ' ' }, ['buyerName']],
  ['retail', { invoiceKind: 'standard', buyerName: '', buyerVat: '3' }, []],
  ['retail', { invoiceKind: 'standard', buyerVat: '300000000000003', buyerCr: '1' }, ['buyerAddress']],
  ['cafe', { tableNumber: '' }, ['tableNumber']],
] as const)('%s with %j offers to add %j', (track, patch, keys) =>
  expect(hiddenRows({ ...DESIGNS[track].defaultEdits, ...patch }).map(({ key }) => key)).toEqual(keys),
)
