/*
 * Checks the rules for a product's input: contradictions between fields stop a creation but not a
 * change, and a broken field is reported before any contradiction. The cases start from one valid
 * product and change only what they are about.
 */
import { expect, test } from 'vitest'
import { firstBreach } from './first-breach.ts'
import { createProductInputSchema, updateProductInputSchema } from './products.ts'

/**
 * The spaces around the SKU are there on purpose: they show below that it is trimmed.
 */
const tea = { sku: ' TEA-1 ', name: 'Tea', unitId: 'u1', purchasePrice: 1, sellingPrice: 2.5 }
const twoPrimary = [
  { barcode: '111', isPrimary: true },
  { barcode: '222', isPrimary: true },
]
const level = { key: 'vip', label: 'VIP', price: 2 }

/**
 * The first case breaks two rules at once and expects the stock message, which fixes the order of
 * the checks. The blank expiry date is trimmed to nothing and so counts as missing.
 */
const contradictions: [fields: object, refusal: string][] = [
  [
    { minStock: 5, maxStock: 4, barcodes: twoPrimary },
    'maxStock: Maximum stock must be greater than or equal to minimum stock.',
  ],
  [
    { trackExpiry: true, initialStock: 10, expiryDate: '  ' },
    'expiryDate: Expiry date is required when tracking expiry with initial stock.',
  ],
  [{ barcodes: twoPrimary }, 'barcodes: Only one barcode can be marked as primary.'],
  [
    { barcodes: [{ barcode: 'abc' }, { barcode: ' abc ' }] },
    'barcodes: Duplicate barcodes are not allowed on the same product.',
  ],
  [{ priceLevels: [level, level] }, 'priceLevels: Duplicate price level keys are not allowed.'],
]

test.each(contradictions)('a new product with %j is refused, a changed one is not', (fields, refusal) => {
  expect(firstBreach(createProductInputSchema, { ...tea, ...fields })).toBe(refusal)
  expect(firstBreach(updateProductInputSchema, { ...tea, ...fields, productId: 'p1' })).toBeUndefined()
})

// A maximum equal to the minimum is allowed, and barcodes that differ only in case count as
// different.
test.each([
  { minStock: 5, maxStock: null },
  { minStock: 5, maxStock: 5 },
  { trackExpiry: true, initialStock: 0 },
  { trackExpiry: true },
  { barcodes: [{ barcode: 'abc', isPrimary: true }, { barcode: 'ABC' }] },
  { taxExemptionCode: null },
  { taxExemptionCode: ' VATEX-SA-35 ' },
])('a new product with %j passes', fields => {
  expect(firstBreach(createProductInputSchema, { ...tea, ...fields })).toBeUndefined()
})

// A default stands in for a missing value only, so a null minimum stock is refused. An exemption
// code needs something after its last hyphen.
test.each([
  ['sku', 'TEA 1'],
  ['taxExemptionCode', ''],
  ['taxExemptionCode', 'vatex-sa-35'],
  ['taxExemptionCode', 'VATEX-SA-'],
  ['sellingPrice', '2.5'],
  ['minStock', null],
])('a broken %s (%j) is reported before the contradictions', (field, value) => {
  const input = { ...tea, barcodes: twoPrimary, [field]: value }
  expect(firstBreach(createProductInputSchema, input)).toMatch(new RegExp(`^${field}: `))
})

// The unknown `stock` is dropped and the defaults are filled in. Parsing the outcome again must
// give the same record.
test('a change is a whole record, and checking it again changes nothing', () => {
  const change = updateProductInputSchema.parse({ ...tea, productId: 'p1', stock: 3 })
  expect(change).toEqual({
    ...tea,
    productId: 'p1',
    sku: 'TEA-1',
    minStock: 0,
    trackExpiry: false,
    isActive: true,
    barcodes: [],
    priceLevels: [],
  })
  expect(updateProductInputSchema.parse(change)).toEqual(change)
})
